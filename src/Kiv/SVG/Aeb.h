#pragma once
#include <array>
#include <bit>
#include <cstdint>
#include <cstring>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Maths.h"

// The compact form of interface scenes and their animations: a header, a table of strings and tables of records without
// gaps, little-endian. These records are the bytes of the file.
//
// A text is told by where it begins in the string table and ends with a zero byte; a negative place is "".
namespace aeb {

constexpr char kMagic[4] = {'A', 'E', 'B', 'X'};
constexpr int32_t AEB_VERSION = 257, AEB_ANIMATION = 1, AEB_SVG = 2;

struct Table {
  int32_t count = 0, offset = 0, size = 0;  // offset and size in bytes
};

struct AebHeader {
  char magic[4];
  int32_t version, format;
  float framerate;  // of all times, but for markers
  int32_t width, height, fill;
  Table stringtable, markertable, layertable, sequencetable, frametable, entitytable;
  int32_t reserved[7];
};
static_assert(sizeof(AebHeader) == 128);

enum AebEntityType {
  AebEntityType_Default,
  AebEntityType_Group,
  AebEntityType_Image,
  AebEntityType_Text,
  AebEntityType_Rect,
  AebEntityType_Panel
};
enum AebEntityAttributes {
  AebEntityType_Mask = 7,
  AebEntityFlag_Hidden = 8,
  AebEntityFlag_Anchor = 16,  // a group that stands for the anchor of the group round it
  AebEntityFlag_Shadow = 32,
  AebEntityAlignHorz_Shift = 8,  // two bits each
  AebEntityAlignVert_Shift = 10,
  AebEntityRectType_Mask = 28672,
  AebEntityRectType_TextWrap = 4096,
  AebEntityRectType_TextFit = 8192,
  AebEntityRectType_HitBox = 12288,
  AebEntityRectType_ClipBox = 16384
};

// An entity is followed by everything below it.
struct AebEntity {
  int32_t name, attributes, children;
  float w, h, px, py, ax, ay, sx, sy, r;
  uint32_t c;
  std::array<uint32_t, 4> block;  // means something else for every kind

  int32_t Source() const { return int32_t(block[0]); }  // of images and panels
  float FontSize() const { return std::bit_cast<float>(block[0]); }
  int32_t FontFamily() const { return int32_t(block[1]); }
  int32_t FontText() const { return int32_t(block[2]); }
  uint32_t Stroke() const { return block[3]; }
};
static_assert(sizeof(AebEntity) == 68);

struct AebFrame {
  float t, px, py, ax, ay, sx, sy, r;
  uint32_t c;
};
struct AebLayer {
  int32_t id, name;
};
struct AebMarker {
  int32_t id, name, flags;
  float time;  // seconds
};
// Followed by its tracks.
struct AebSequence {
  int32_t id, name, numTracks;
  float duration;
};
struct AebTrack {
  int32_t layerId, numFrames, frameId;
};

inline Colour toColour(uint32_t bytes) {
  const auto part = [bytes](int shift) { return float(bytes >> shift & 255) / 255; };
  return {part(0), part(8), part(16), part(24)};
}

// Reads a file. What does not lie within it is empty.
class Reader {
 public:
  explicit Reader(std::string_view bytes);
  bool IsGood() const { return m_good; }  // the header is there and all tables lie within the file
  const AebHeader& GetHeader() const { return m_header; }
  std::string_view GetText(int32_t place) const;
  std::string_view GetTable(const Table& table) const;

  // The records of a table, by its size; a broken one at the end is left out.
  template <class Record>
  size_t Count(const Table& table) const {
    return GetTable(table).size() / sizeof(Record);
  }
  template <class Record>
  Record Get(const Table& table, size_t index) const {
    Record record;
    std::memcpy(&record, GetTable(table).data() + index * sizeof record, sizeof record);
    return record;
  }

 private:
  std::string_view m_bytes;
  AebHeader m_header{};
  bool m_good = false;
};

// Takes records of several kinds one after the other; nothing when the bytes run out.
template <class Record>
std::optional<Record> take(std::string_view& bytes) {
  if (bytes.size() < sizeof(Record)) return std::nullopt;
  Record record;
  std::memcpy(&record, bytes.data(), sizeof record);
  bytes.remove_prefix(sizeof record);
  return record;
}

}  // namespace aeb
