/*
 * Packs text with gzip and then Base64; Decode undoes the two steps in reverse order.
 */
#include "core/framework/data/CompressedString.h"

#include "core/framework/PlatformUtils.h"
#include "core/framework/debug/Debug.h"
#include "engine/files/Codecs.h"

namespace Kiv {

std::string CompressedString::Encode(std::string_view text) {
  const double begin = PlatformUtils::GetDebugTime();
  std::string encoded = toBase64(gzip(text));
  // Avoids a division by zero for empty text. Short texts can exceed 100%, since Base64 adds about
  // a third.
  const size_t percent = text.empty() ? 0 : encoded.size() * 100 / text.size();
  Debug::Log("Compressed string from ", text.size(), " bytes to ", encoded.size(), " bytes (", percent, "%)");
  Debug::Log("CompressedString.Encode took ", (PlatformUtils::GetDebugTime() - begin) * 1000, " ms");
  return encoded;
}

std::optional<std::string> CompressedString::Decode(std::string_view text) {
  const auto packed = fromBase64(text);
  // Text that is not Base64 ends here, before gunzip is tried.
  return packed ? gunzip(*packed) : std::nullopt;
}

}  // namespace Kiv
