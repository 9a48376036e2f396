#pragma once
#include <array>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A JSON document or a piece of one. Objects keep the order of their members, which is part of the save format.
//
// Reading never fails: what is missing, or of another kind, returns the caller's default. Numbers, texts
// that hold a number, and booleans convert to each other when no information is lost.
//
// Copies are cheap: they share their members until one of them is changed. So an owner can keep a piece, hand it to a
// document that is written frames later, and go on changing its own.
class Json {
 public:
  enum Kind : uint8_t { eMissing, eNull, eBool, eInteger, eNumber, eText, eArray, eObject };
  using Member = std::pair<std::string, Json>;

  Json() = default;  // missing
  Json(std::nullptr_t) : m_kind(eNull) {}
  template <std::same_as<bool> T>  // only a real bool, so that no pointer converts by accident
  Json(T value) : m_kind(eBool) {
    Keep(int64_t(value));
  }
  template <std::integral T>
  requires(!std::same_as<T, bool>) Json(T value) : m_kind(eInteger) { Keep(int64_t(value)); }
  Json(float value);   // written as briefly as the float allows
  Json(double value);  // "not a number" and the infinities become 0
  Json(const char* value) : Json(std::string_view(value)) {}
  Json(const std::string& value) : Json(std::string_view(value)) {}
  Json(std::string_view value);
  static Json Array();
  static Json Object();

  // Reads a whole text. On an error, or when it nests deeper than any of our files, the result is missing and `error`,
  // if given, says what is wrong and where.
  static Json Parse(std::string_view text, std::string* error = nullptr);
  // Compact text. Bytes that are no UTF-8 are replaced, never refused.
  std::string Write() const;
  void WriteTo(std::string& text) const;  // appends
  std::string WriteIndented() const;

  Kind GetKind() const { return m_kind; }
  bool IsMissing() const { return m_kind == eMissing; }
  bool IsNull() const { return m_kind == eNull; }
  bool IsText() const { return m_kind == eText; }
  bool IsArray() const { return m_kind == eArray; }
  bool IsObject() const { return m_kind == eObject; }
  bool IsNumber() const { return m_kind == eInteger || m_kind == eNumber; }

  int AsInt(int otherwise = 0) const;  // truncated towards zero and clamped to the range of int
  int64_t AsInt64(int64_t otherwise = 0) const;
  float AsFloat(float otherwise = 0) const;
  double AsDouble(double otherwise = 0) const;
  bool AsBool(bool otherwise = false) const;
  std::string AsText(std::string_view otherwise = {}) const;  // also converts numbers and booleans

  // Members of an object or elements of an array; missing for anything that is not there.
  const Json& operator[](std::string_view key) const;
  const Json& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
  const Json& operator[](size_t index) const;
  const Json& operator[](int index) const { return (*this)[size_t(index)]; }
  bool Has(std::string_view key) const { return !(*this)[key].IsMissing(); }
  size_t Size() const;
  // For loops; empty for every other kind. Elements of an array come as members without a name.
  const std::vector<Member>& Members() const;

  // A missing value becomes an object or an array. Setting an existing member keeps its position.
  Json& Set(std::string_view key, Json value);
  Json& Add(Json value);
  void Remove(std::string_view key);

  // Caches the serialized text until the value changes; copies share the cache. Use it for values that are saved often
  // and seldom change, such as buildings.
  void KeepText() const;

  bool operator==(const Json& other) const;

 private:
  struct Node {
    std::vector<Member> members;
    mutable std::string text;   // a long string value, or the cache of KeepText
    mutable uint32_t next = 0;  // where the next search starts, since members are mostly read in order
    size_t Find(std::string_view key) const;
  };
  struct Builder;
  class Writer;
  Node& Own(Kind kind);  // unshares the node for writing (copy on write)
  void Append(Writer& writer, int indent) const;
  void AppendMembers(Writer& writer, int indent) const;

  // Numbers, booleans and most strings are stored inline, without an allocation.
  template <class Number>
  void Keep(Number value) {
    std::memcpy(m_value.data(), &value, sizeof value);
  }
  template <class Number>
  Number Kept() const {
    Number value;
    std::memcpy(&value, m_value.data(), sizeof value);
    return value;
  }
  std::string_view Text() const {
    return m_node ? std::string_view(m_node->text) : std::string_view(m_value.data(), m_length);
  }

  alignas(8) std::array<char, 14> m_value{};
  Kind m_kind = eMissing;
  union {
    uint8_t m_length = 0;  // of a text without a node
    bool m_isSingle;       // the number came from a float
  };
  std::shared_ptr<Node> m_node;
};
