#pragma once
#include <optional>
#include <string>
#include <string_view>

// Digests, packing and text codings. Unpacking gives nothing for damaged input and for more than `most` bytes.
std::string md5Hex(std::string_view bytes);  // lower case
std::string gzip(std::string_view bytes);
std::optional<std::string> gunzip(std::string_view packed, size_t most = 64u << 20);
std::string toBase64(std::string_view bytes);
std::optional<std::string> fromBase64(std::string_view text);  // white space is ignored

// Text is UTF-8 in files and 16-bit units in the text layout. Bytes that are no UTF-8 become U+FFFD.
std::u16string toUtf16(std::string_view utf8);
void toUtf16(std::string_view utf8, std::u16string& out);  // for those who keep the memory
std::string toUtf8(std::u16string_view utf16);
// How many bytes the first character of a text takes; 0 when they are no UTF-8, and for an empty text.
size_t utf8Length(std::string_view utf8);
// At most `count` characters from the start, never half of one.
std::string firstCharacters(std::string_view utf8, size_t count);
// In every alphabet, letter for letter, whatever the locale of the process is.
std::string toUpperCase(std::string_view utf8);
