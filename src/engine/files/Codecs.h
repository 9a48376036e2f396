#pragma once
#include <optional>
#include <string>
#include <string_view>

// Hashes, compression and text encodings. Decompression returns nothing for damaged input or for output over `maxSize`
// bytes.
std::string md5Hex(std::string_view bytes, std::string_view suffix = {});  // of both together, in lower case
std::string gzip(std::string_view bytes);
std::optional<std::string> gunzip(std::string_view packed, size_t maxSize = 64u << 20);
std::string toBase64(std::string_view bytes);
std::optional<std::string> fromBase64(std::string_view text);  // white space is ignored

bool isAscii(std::string_view text);
// Files hold UTF-8, and text layout uses UTF-16. Invalid sequences become U+FFFD.
std::u16string toUtf16(std::string_view utf8);
void toUtf16(std::string_view utf8, std::u16string& out);  // reuses the caller's buffer
std::string toUtf8(std::u16string_view utf16);
// The number of bytes in the first character, or 0 if the text is empty or does not begin with valid UTF-8.
size_t utf8Length(std::string_view utf8);
// The first `count` characters, or the whole text if it is shorter.
std::string firstCharacters(std::string_view utf8, size_t count);
// Converts the letters of all alphabets, independently of the process locale. In Turkish, "i" keeps its dot.
std::string toUpperCase(std::string_view utf8, bool isTurkish = false);
