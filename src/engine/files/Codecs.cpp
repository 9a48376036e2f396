/*
 * Stateless conversions between byte strings and other forms: MD5 in hex, gzip, base 64, and UTF-8
 * to and from UTF-16. The decoders for gzip and base 64 return an empty optional for bad input,
 * while the text functions carry on and put U+FFFD in place of what they can't decode. utf8Length
 * is the shared judge of valid UTF-8, used for both decoding and counting characters.
 */
#include "engine/files/Codecs.h"

#include <algorithm>
#include <array>
#include <clocale>
#include <cstdint>
#include <cstring>
#include <cwctype>
#include <functional>
#include <memory>
#include <numeric>
#include <openssl/evp.h>
#include <zlib.h>

// ---- hashes ----

std::string md5Hex(std::string_view bytes, std::string_view suffix) {
  uint8_t digest[EVP_MAX_MD_SIZE];
  unsigned length = 0;
  const std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  EVP_DigestInit_ex(context.get(), EVP_md5(), nullptr);
  // Hashes the two parts as one stream with no separator, so "ab" + "c" and "a" + "bc" give the
  // same digest.
  for (const std::string_view part : {bytes, suffix}) EVP_DigestUpdate(context.get(), part.data(), part.size());
  EVP_DigestFinal_ex(context.get(), digest, &length);
  std::string hex;
  // High half first: byte 0xA7 becomes "a7".
  for (unsigned i = 0; i < length; i++) hex += {"0123456789abcdef"[digest[i] >> 4], "0123456789abcdef"[digest[i] & 15]};
  return hex;
}

// ---- compression ----

constexpr int kGzip = 15 + 16;  // zlib's window bits: the largest window, plus 16 for the gzip format

std::string gzip(std::string_view bytes) {
  z_stream stream{};
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kGzip, 8, Z_DEFAULT_STRATEGY) != Z_OK) return {};
  // deflateBound gives the worst-case size, so the single deflate call with Z_FINISH has room to
  // complete.
  std::string packed(deflateBound(&stream, uLong(bytes.size())), '\0');
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
  // zlib counts input in 32 bits, so the input must be smaller than 4 GiB.
  stream.avail_in = uInt(bytes.size());
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = uInt(packed.size());
  deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}

// Unpacks in chunks because the unpacked size isn't known beforehand. maxSize limits the memory a
// small input can expand to.
std::optional<std::string> gunzip(std::string_view packed, size_t maxSize) {
  z_stream stream{};
  if (inflateInit2(&stream, kGzip) != Z_OK) return {};
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
  stream.avail_in = uInt(packed.size());
  std::string bytes;
  std::array<char, 1 << 15> chunk;
  int result = Z_OK;
  // Stops on the end of the stream, on an error or past the limit, which is exceeded by one chunk
  // at most. Truncated input ends it too, since inflate reports Z_BUF_ERROR once it can't
  // progress.
  while (result == Z_OK && bytes.size() <= maxSize) {
    stream.next_out = reinterpret_cast<Bytef*>(chunk.data());
    stream.avail_out = uInt(chunk.size());
    result = inflate(&stream, Z_NO_FLUSH);
    // avail_out is what remains unused, so the difference is what this round produced.
    bytes.append(chunk.data(), chunk.size() - stream.avail_out);
  }
  inflateEnd(&stream);
  if (result != Z_STREAM_END || bytes.size() > maxSize) return {};
  return bytes;
}

// ---- base 64 ----

std::string toBase64(std::string_view bytes) {
  // Three bytes become four characters, rounded up: 4 bytes need 8. OpenSSL also writes a
  // terminating zero, which lands on the string's own terminator.
  std::string text((bytes.size() + 2) / 3 * 4, '\0');
  EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), reinterpret_cast<const uint8_t*>(bytes.data()),
                  int(bytes.size()));
  return text;
}

std::optional<std::string> fromBase64(std::string_view text) {
  if (text.find('-') != text.npos) return {};  // OpenSSL would end the text there
  // Room for three bytes per four characters, plus one more group for a remainder; the surplus is
  // trimmed at the end.
  std::string bytes(text.size() / 4 * 3 + 3, '\0');
  auto* out = reinterpret_cast<uint8_t*>(bytes.data());
  int size = 0, rest = 0;
  const std::unique_ptr<EVP_ENCODE_CTX, void (*)(EVP_ENCODE_CTX*)> context(EVP_ENCODE_CTX_new(), EVP_ENCODE_CTX_free);
  EVP_DecodeInit(context.get());
  const auto* in = reinterpret_cast<const uint8_t*>(text.data());
  if (EVP_DecodeUpdate(context.get(), out, &size, in, int(text.size())) < 0) return {};
  if (EVP_DecodeFinal(context.get(), out + size, &rest) < 0) return {};  // the text ends within a group
  bytes.resize(size_t(size));
  return bytes;
}

// ---- text ----

constexpr char32_t kReplacement = 0xFFFD;

// Returns the byte count of the character at the start, or 0 if the text is empty or doesn't start
// with valid UTF-8. Callers must turn that 0 into a step of one byte, or they would never advance.
size_t utf8Length(std::string_view utf8) {
  if (utf8.empty()) return 0;
  const auto first = uint8_t(utf8[0]);
  if (first < 0x80) return 1;
  // 0xC0 and 0xC1 are left out because they could only begin overlong forms, and 0xF5 upwards
  // would exceed U+10FFFF.
  const size_t length = first >= 0xC2 && first < 0xE0   ? 2
                        : (first & 0xF0) == 0xE0        ? 3
                        : first >= 0xF0 && first < 0xF5 ? 4
                                                        : 0;
  if (!length || utf8.size() < length) return 0;
  for (size_t i = 1; i < length; i++)
    if ((uint8_t(utf8[i]) & 0xC0) != 0x80) return 0;
  // Rejects overlong encodings, surrogates and values beyond the last code point.
  const auto second = uint8_t(utf8[1]);
  // For example, ED A0 80 would decode to the surrogate U+D800.
  if ((first == 0xE0 && second < 0xA0) || (first == 0xED && second >= 0xA0)) return 0;
  if ((first == 0xF0 && second < 0x90) || (first == 0xF4 && second >= 0x90)) return 0;
  return length;
}

// Widens each byte to a 16-bit unit, in vectorized blocks. Returns false when any byte is not ASCII.
static bool widen(std::string_view bytes, std::u16string& out) {
  constexpr size_t kBlock = 16;
  out.resize(bytes.size());
  // Gathers the OR of the bytes per position, so the loop needs no branch and a single test at the
  // end suffices.
  uint8_t all[kBlock] = {};
  const auto widenBlock = [&](size_t at) {
    uint8_t block[kBlock];
    std::memcpy(block, bytes.data() + at, kBlock);
    char16_t* const to = out.data() + at;
    for (size_t i = 0; i < kBlock; i++) to[i] = block[i], all[i] |= block[i];
  };
  if (bytes.size() < kBlock) {
    for (size_t i = 0; i < bytes.size(); i++) out[i] = all[i] = uint8_t(bytes[i]);
  } else {
    // The last block is moved back to end with the text. For 20 bytes the blocks start at 0 and 4,
    // and the overlap just writes the same values twice.
    for (size_t at = 0; at < bytes.size(); at += kBlock) widenBlock(std::min(at, bytes.size() - kBlock));
  }
  return std::reduce(std::begin(all), std::end(all), uint8_t(0), std::bit_or<uint8_t>()) < 0x80;
}

// Checks eight bytes at a time, since saves and string tables are large.
bool isAscii(std::string_view text) {
  uint64_t bits = 0, word;
  for (; text.size() >= sizeof word; text.remove_prefix(sizeof word)) {
    // memcpy allows reading a word from an unaligned address.
    std::memcpy(&word, text.data(), sizeof word);
    bits |= word;
  }
  for (const char c : text) bits |= uint8_t(c);
  // The mask picks the top bit of each of the eight bytes, which ASCII leaves clear. Empty text
  // counts as ASCII.
  return (bits & 0x8080808080808080) == 0;
}

std::u16string toUtf16(std::string_view utf8) {
  std::u16string out;
  toUtf16(utf8, out);
  return out;
}

void toUtf16(std::string_view utf8, std::u16string& out) {
  if (widen(utf8, out)) return;
  // The failed attempt has already filled out with widened bytes.
  out.clear();
  while (!utf8.empty()) {
    const size_t length = utf8Length(utf8);
    // The mask strips the length marker from the first byte, leaving 5, 4 or 3 bits for lengths 2,
    // 3 and 4. E2 82 AC starts as 2, then grows to 0x82 and 0x20AC.
    char32_t c = length ? uint8_t(utf8[0]) & (length == 1 ? 0x7F : 0xFF >> (length + 1)) : kReplacement;
    for (size_t i = 1; i < length; i++) c = c << 6 | (uint8_t(utf8[i]) & 0x3F);
    if (c >= 0x10000) {
      // Splits the 20 bits above 0x10000 into two halves: U+1F600 becomes D83D DE00.
      out += char16_t(0xD800 + ((c - 0x10000) >> 10));
      out += char16_t(0xDC00 + ((c - 0x10000) & 0x3FF));
    } else {
      out += char16_t(c);
    }
    // After an invalid byte, decoding resumes at the very next one, so a valid character behind it
    // isn't lost.
    utf8.remove_prefix(length ? length : 1);
  }
}

std::string toUtf8(std::u16string_view utf16) {
  std::string out;
  out.reserve(utf16.size());
  for (size_t i = 0; i < utf16.size(); i++) {
    char32_t c = utf16[i];
    if (c >= 0xD800 && c < 0xE000) {
      // At the end of the text next is 0, which makes a trailing high surrogate unpaired.
      const char32_t next = i + 1 < utf16.size() ? utf16[i + 1] : 0;
      const bool isPair = c < 0xDC00 && next >= 0xDC00 && next < 0xE000;
      c = isPair ? 0x10000 + ((c - 0xD800) << 10) + (next - 0xDC00) : kReplacement;
      // Skips the low surrogate that was just consumed.
      i += isPair;
    }
    if (c < 0x80) {
      out += char(c);
      continue;
    }
    const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    // The shift builds the length marker: with two more bytes it gives 0xE0, so U+20AC starts with
    // 0xE2.
    out += char((0xFF00 >> (more + 1) & 0xFF) | (c >> (6 * more)));
    for (int k = more - 1; k >= 0; k--) out += char(0x80 | (c >> (6 * k) & 0x3F));
  }
  return out;
}

// Counts code points and cuts between them, with an invalid byte counting as one. Two characters
// of "aé€" take three bytes.
std::string firstCharacters(std::string_view utf8, size_t count) {
  size_t end = 0;
  for (; count && end < utf8.size(); count--) end += std::max<size_t>(utf8Length(utf8.substr(end)), 1);
  return std::string(utf8.substr(0, end));
}

std::string toUpperCase(std::string_view utf8, bool isTurkish) {
  // Made once and kept, so that case mapping doesn't depend on the process locale. If it can't be
  // created, std::towupper with the current locale takes over.
  static const locale_t s_Unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  std::u16string text;
  for (const char16_t unit : toUtf16(utf8)) {
    // Handled separately because towupper maps one character to one and can't produce two letters.
    if (unit == u'ß')
      text += u"SS";
    else if (unit == u'i' && isTurkish)
      text += u'İ';
    else
      text += char16_t(s_Unicode ? towupper_l(unit, s_Unicode) : std::towupper(unit));
  }
  return toUtf8(text);
}
