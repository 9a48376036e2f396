#pragma once
#include <bit>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Serialisation for compiled content: little-endian numbers and trivially copyable records, without padding.
static_assert(std::endian::native == std::endian::little);

class ByteWriter {
 public:
  template <class T>
    requires std::is_trivially_copyable_v<T>
  void Add(const T& value) {
    m_bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
  }
  void AddText(std::string_view text) {
    Add(uint32_t(text.size()));
    m_bytes.append(text);
  }
  template <class T>
    requires std::is_trivially_copyable_v<T>
  void AddList(const std::vector<T>& list) {
    Add(uint32_t(list.size()));
    if (!list.empty()) m_bytes.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(T));
  }

  std::string Take() { return std::move(m_bytes); }

 private:
  std::string m_bytes;
};

// Reads ByteWriter's output. Reading past the end puts the reader into a failed state in which all reads return empty
// values, so callers need to check only once, at the end.
class ByteReader {
 public:
  explicit ByteReader(std::string_view bytes) : m_bytes(bytes) {}

  template <class T>
    requires std::is_trivially_copyable_v<T>
  T Read() {
    T value{};
    if (const char* from = Skip(1, sizeof(T))) std::memcpy(&value, from, sizeof(T));
    return value;
  }
  std::string ReadText() { return std::string(ViewText()); }
  // Like ReadText without the copy. The view points into the input.
  std::string_view ViewText() {
    const uint32_t size = Read<uint32_t>();
    const char* from = Skip(size, 1);
    return from ? std::string_view(from, size) : std::string_view();
  }
  template <class T>
    requires std::is_trivially_copyable_v<T>
  std::vector<T> ReadList() {
    const uint32_t count = Read<uint32_t>();
    const char* from = Skip(count, sizeof(T));
    std::vector<T> list(from ? count : 0);
    if (!list.empty()) std::memcpy(list.data(), from, count * sizeof(T));
    return list;
  }

  bool IsGood() const { return m_good; }
  // True if no read failed and all input was consumed.
  bool IsWhole() const { return m_good && m_bytes.empty(); }

 private:
  const char* Skip(size_t count, size_t size) {
    if (!m_good || count > m_bytes.size() / size) {
      m_good = false;
      return nullptr;
    }
    const char* from = m_bytes.data();
    m_bytes.remove_prefix(count * size);
    return from;
  }

  std::string_view m_bytes;
  bool m_good = true;
};
