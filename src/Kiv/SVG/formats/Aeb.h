#pragma once
#include <bit>
#include <cstdint>
#include <cstring>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/ColourBytes.h"

// The binary file format of interface scenes and their animations: a header, a string table and tables of unpadded
// little-endian records. The structs below have exactly the layout of the file.
//
// A string reference is an offset in the string table, where the string ends with a zero byte; a negative offset means
// "". Each Read function removes one record from the front of `reader`, or returns nothing when too few bytes are left.
namespace Aeb {

constexpr char kMagic[4] = {'A', 'E', 'B', 'X'};
constexpr int32_t AEB_VERSION = 257, AEB_ANIMATION = 1, AEB_SVG = 2;

template <class Record>
std::optional<Record> readRecord(std::string_view& reader) {
  if (reader.size() < sizeof(Record)) return std::nullopt;
  Record record;
  std::memcpy(&record, reader.data(), sizeof record);
  reader.remove_prefix(sizeof record);
  return record;
}

// Red is the lowest byte and alpha the highest.
inline std::optional<uint32_t> ReadAebColour(std::string_view& reader) { return readRecord<uint32_t>(reader); }
inline Colour toColour(uint32_t bytes) { return std::bit_cast<ColourBytes>(bytes).ToColour(); }

struct Table {
  int32_t count = 0, offset = 0, size = 0;  // offset and size in bytes
};

struct AebHeader {
  char magic[4];
  int32_t version, format;
  float framerate;  // frames per second, for all times except those of markers
  int32_t width, height, fill;
  Table stringtable, markertable, layertable, sequencetable, frametable, entitytable;
  int32_t reserved[7];
};
static_assert(sizeof(AebHeader) == 128);

enum AebEntityAttributes {
  AebEntityType_Mask = 7,
  AebEntityType_Shift = 0,
  AebEntityType_Default = 0,
  AebEntityType_Group = 1,
  AebEntityType_Image = 2,
  AebEntityType_Text = 3,
  AebEntityType_Rect = 4,
  AebEntityType_Panel = 5,

  AebEntityFlag_Hidden = 8,
  AebEntityFlag_Anchor = 16,  // a group that acts as the anchor of its parent group
  AebEntityFlag_Mask = AebEntityFlag_Hidden | AebEntityFlag_Anchor,
  AebEntityFlag_Shadow = 32,

  AebEntityAlignHorz_Shift = 8,
  AebEntityAlignHorz_Mask = 3 << AebEntityAlignHorz_Shift,
  AebEntityAlignHorz_Left = 0 << AebEntityAlignHorz_Shift,
  AebEntityAlignHorz_Centre = 1 << AebEntityAlignHorz_Shift,
  AebEntityAlignHorz_Right = 2 << AebEntityAlignHorz_Shift,

  AebEntityAlignVert_Shift = 10,
  AebEntityAlignVert_Mask = 3 << AebEntityAlignVert_Shift,
  AebEntityAlignVert_Top = 0 << AebEntityAlignVert_Shift,
  AebEntityAlignVert_Middle = 1 << AebEntityAlignVert_Shift,
  AebEntityAlignVert_Bottom = 2 << AebEntityAlignVert_Shift,

  AebEntityRectType_Shift = 12,
  AebEntityRectType_Mask = 7 << AebEntityRectType_Shift,
  AebEntityRectType_Default = 0 << AebEntityRectType_Shift,
  AebEntityRectType_TextWrap = 1 << AebEntityRectType_Shift,
  AebEntityRectType_TextFit = 2 << AebEntityRectType_Shift,
  AebEntityRectType_HitBox = 3 << AebEntityRectType_Shift,
  AebEntityRectType_ClipBox = 4 << AebEntityRectType_Shift,

  AebEntityTextType_Shift = 15,
  AebEntityTextType_Gradient = 1 << AebEntityTextType_Shift
};

// An entity's record is followed by those of all its descendants.
struct AebEntity {
  int32_t name, attributes, children;
  float w, h, px, py, ax, ay, sx, sy, r;
  uint32_t c;
  // The last four words have different meanings for images, for texts and for groups with a shadow.
  union {
    int32_t source;
    float fontsize, shadowopacity;
  };
  union {
    int32_t fontfamily;
    float shadowdistance;
  };
  union {
    int32_t fonttext;
    float shadowangle;
  };
  uint32_t stroke;

  static std::optional<AebEntity> ReadEntity(std::string_view& reader) { return readRecord<AebEntity>(reader); }
};
static_assert(sizeof(AebEntity) == 68);

struct AebFrame {
  float t, px, py, ax, ay, sx, sy, r;
  uint32_t c;

  static std::optional<AebFrame> ReadFrame(std::string_view& reader) { return readRecord<AebFrame>(reader); }
};

struct AebLayer {
  int32_t id, name;

  static std::optional<AebLayer> ReadLayer(std::string_view& reader) { return readRecord<AebLayer>(reader); }
};

enum AebMarkerFlags { AebMarkerType_Default, AebMarkerType_Solo, AebMarkerType_Clamp };

struct AebMarker {
  int32_t id, name, flags;
  float time;  // seconds

  static std::optional<AebMarker> ReadMarker(std::string_view& reader) { return readRecord<AebMarker>(reader); }
};

// A sequence's record is followed by those of its tracks.
struct AebSequence {
  int32_t id, name, numTracks;
  float duration;

  static std::optional<AebSequence> ReadSequence(std::string_view& reader) { return readRecord<AebSequence>(reader); }
};

struct AebTrack {
  int32_t layerId, numFrames, frameId;

  static std::optional<AebTrack> ReadTrack(std::string_view& reader) { return readRecord<AebTrack>(reader); }
};

// Gives access to the tables of a file, whose bytes must outlive the reader. All tables of an invalid file are empty.
class Reader {
 public:
  explicit Reader(std::string_view bytes);
  bool IsGood() const { return m_good; }  // the header is complete and all tables lie within the file
  const AebHeader& GetHeader() const { return m_header; }
  std::string_view GetTable(const Table& table) const;

 private:
  std::string_view m_bytes;
  AebHeader m_header{};
  bool m_good = false;
};

// A copy of a file's string table.
class StringTable {
 public:
  explicit StringTable(const Reader& file);
  // Returns UTF-8, although the file has one byte per character. The view is valid for the lifetime of the table.
  std::string_view Get(int32_t startIndex) const;

 private:
  std::string m_bytes;
  bool m_isAscii;  // then the bytes are valid UTF-8 as they are
  mutable std::map<int32_t, std::string> m_converted;
};

}  // namespace Aeb
