#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace Kiv {

// Text compressed with gzip and encoded as Base64, so that it fits into one line of a table or message.
struct CompressedString {
  static std::string Encode(std::string_view text);
  static std::optional<std::string> Decode(std::string_view text);  // nullopt for damaged input
};

}  // namespace Kiv
