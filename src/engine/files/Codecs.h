#pragma once
#include <optional>
#include <string>
#include <string_view>

// Hashes, compression and text encodings. Decompression returns nothing for damaged input or for output over `most`
// bytes.
std::string md5Hex(std::string_view bytes);  // lower case
std::string gzip(std::string_view bytes);
std::optional<std::string> gunzip(std::string_view packed, size_t most = 64u << 20);
std::string toBase64(std::string_view bytes);
std::optional<std::string> fromBase64(std::string_view text);  // white space is ignored

bool isAscii(std::string_view text);
// Text is UTF-8 in files and 16-bit units in the text layout. Bytes that are no UTF-8 become U+FFFD.
std::u16string toUtf16(std::string_view utf8);
void toUtf16(std::string_view utf8, std::u16string& out);  // reuses the caller's buffer
std::string toUtf8(std::u16string_view utf16);
// How many bytes the first character of a text takes; 0 when they are no UTF-8, and for an empty text.
size_t utf8Length(std::string_view utf8);
// At most `count` characters from the start, never half of one.
std::string firstCharacters(std::string_view utf8, size_t count);
// Converts each character of any alphabet, independently of the process locale.
std::string toUpperCase(std::string_view utf8);
