/*
 * Serialises a screen into one string of bytes. Writer walks the entity tree and then the
 * sequences, and fills a buffer for each table, while Strings turns names and texts into offsets.
 * File can lay out the header only after that, since it lists the positions and sizes of the
 * finished buffers. Tracks refer to what they move by its index in the result of bindingsOf.
 */
#include "SceneFile.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <map>

#include "engine/files/Codecs.h"

namespace screens {
namespace {

constexpr int kVersion = 257, kSceneFormat = 2;
// These sizes must match what is put, because File divides by them to count records: a layer is
// two ints, a frame is eight floats and a tint, 8 * 4 + 4 = 36.
constexpr size_t kHeaderSize = 128, kLayerSize = 8, kFrameSize = 36;
// The record kinds stay below 8, so kind, flags and alignment fit into one int without touching
// each other. A text with across 1 and down 2 becomes 3 + 256 + 2048 = 2307. Across has two bits
// before it reaches those of down.
constexpr int kHidden = 8, kAnchor = 16, kAcrossShift = 8, kDownShift = 10, kHitBox = 12288, kClipBox = 16384;
enum RecordKind { kGroup = 1, kImage, kText, kRectangle, kPanel };

// Players of buttons mark what they move as number 0; a first binding that nothing uses keeps them apart from the
// screen's own.
const char* const kUnusedBinding = "(unused)";

// The general Put copies a value as it lies in memory, so the type of the argument decides how
// many bytes are written. That is why callers cast sizes to int: a wider type would shift the
// fields behind it.
struct Bytes {
  std::string data;
  template <class T>
  void Put(T value) {
    data.append(reinterpret_cast<const char*>(&value), sizeof value);
  }
  void Put(Tint tint) { data += {char(tint.r), char(tint.g), char(tint.b), char(tint.a)}; }
  void Put(std::initializer_list<float> values) {
    for (float value : values) Put(value);
  }
  void PutZeros(size_t count) { data.append(count, '\0'); }
};

// Zero-ended strings, one byte a letter. Offset 0 is the empty string, so that an unset field does no harm.
class Strings {
 public:
  // Returns an offset, and for a repeated string the one it already has. If "Top" is the first new
  // string it gets 1, and the next one gets 5. Only the low byte of a letter is stored, so texts
  // must keep to the first 256 characters.
  int Add(const std::string& utf8) {
    auto [entry, fresh] = m_known.try_emplace(utf8, int(m_data.size()));
    if (fresh) {
      for (char16_t letter : toUtf16(utf8)) m_data += char(letter);
      m_data += '\0';
    }
    return entry->second;
  }
  const std::string& Data() const { return m_data; }
  int Count() const { return int(m_known.size()); }

 private:
  std::string m_data = std::string(1, '\0');
  std::map<std::string, int> m_known{{"", 0}};
};

class Writer {
 public:
  explicit Writer(const Screen& screen) : m_screen(screen) {}

  // Appends to the buffers of the Writer, so it may be called only once for each.
  std::string File() {
    for (auto& entity : m_screen.entities) PutEntity(entity);
    if (!m_screen.sequences.empty()) PutAnimation();
    struct Table {
      int count;
      const std::string& data;
    };
    const std::string none;
    const Table tables[] = {{m_strings.Count(), m_strings.Data()},
                            {0, none},
                            {int(m_layers.data.size() / kLayerSize), m_layers.data},
                            {int(m_screen.sequences.size()), m_sequences.data},
                            {int(m_frames.data.size() / kFrameSize), m_frames.data},
                            {m_entityCount, m_entities.data}};
    Bytes head, body;
    head.data = "AEBX";
    head.Put(kVersion), head.Put(kSceneFormat), head.Put(kFramesPerSecond);
    head.Put(kCanvasWidth), head.Put(kCanvasHeight), head.Put(0);
    // Offsets count from the start of the file, and sizes leave out the padding. A first table of
    // 10 bytes is listed at 128 with size 10 and gets two zeros, so the next one starts at 140.
    // The outer % 4 adds nothing to a table that already ends on a multiple of 4.
    for (auto& table : tables) {
      head.Put(table.count), head.Put(int(kHeaderSize + body.data.size())), head.Put(int(table.data.size()));
      body.data += table.data;
      body.PutZeros((4 - table.data.size() % 4) % 4);
    }
    // The offsets above already count on a header of this size, so the rest of it must be filled.
    head.PutZeros(kHeaderSize - head.data.size());
    return head.data + body.data;
  }

 private:
  static int KindBits(const Entity& entity) {
    switch (entity.kind) {
      case Kind::Group:
        return kGroup;
      case Kind::Image:
        return kImage;
      case Kind::Panel:
        return kPanel;
      case Kind::Text:
        return kText | entity.across << kAcrossShift | entity.down << kDownShift;
      case Kind::Hit:
        return kRectangle | kHitBox;
      case Kind::Clip:
        return kRectangle | kClipBox;
    }
    return 0;
  }

  void PutRecord(const Entity& entity, int bits, size_t children) {
    m_entityCount++;
    Bytes& out = m_entities;
    out.Put(m_strings.Add(entity.name));
    out.Put(bits | (entity.hidden ? kHidden : 0));
    out.Put(int(children));
    // 0 - w / 2 gives a plain zero for a width of 0, where a minus sign would store a negative
    // zero, which has other bytes.
    out.Put({entity.w, entity.h, entity.x, entity.y, 0 - entity.w / 2, 0 - entity.h / 2, entity.sx, entity.sy,
             entity.turn});
    out.Put(entity.tint);
    if (entity.kind == Kind::Text) {
      out.Put(entity.size);
      out.Put(m_strings.Add(entity.font));
      out.Put(m_strings.Add(entity.words));
      out.Put(entity.outline);
    } else {
      out.Put(m_strings.Add(entity.picture));
      // Stands in for the further fields of a text, so that records of all kinds have the same
      // length.
      out.PutZeros(12);
    }
  }

  // The content of a group hangs under an inner group, where the game counts a group's parts.
  void PutEntity(const Entity& entity) {
    if (entity.kind != Kind::Group) {
      PutRecord(entity, KindBits(entity), entity.children.size());
    } else {
      PutRecord(entity, kGroup, 1);
      Entity inner;
      inner.name = "Anchor";
      PutRecord(inner, kGroup | kAnchor, entity.children.size());
    }
    // A parent comes before its children, and the counts describe the tree: a group of three is a
    // record with 1 child, an anchor with 3, then the three.
    for (auto& child : entity.children) PutEntity(child);
  }

  void PutAnimation() {
    const std::vector<std::string> bindings = bindingsOf(m_screen);
    for (size_t i = 0; i < bindings.size(); i++) m_layers.Put(int(i)), m_layers.Put(m_strings.Add(bindings[i]));
    // The frame number runs on through all tracks: if the first two have 3 and 2 keys, they start
    // at 0 and 3, and the next at 5. It is put before the keys advance it.
    int number = 0, frame = 0;
    for (auto& sequence : m_screen.sequences) {
      m_sequences.Put(number++);
      m_sequences.Put(m_strings.Add(sequence.name));
      m_sequences.Put(int(sequence.tracks.size()));
      m_sequences.Put(sequence.length);
      for (auto& track : sequence.tracks) {
        // The search succeeds for each track, because bindingsOf adds the targets that no entity
        // has.
        m_sequences.Put(int(std::find(bindings.begin(), bindings.end(), track.target) - bindings.begin()));
        m_sequences.Put(int(track.keys.size()));
        m_sequences.Put(frame);
        for (auto& key : track.keys) PutKey(key), frame++;
      }
    }
  }

  void PutKey(const Key& key) {
    m_frames.Put({key.time, key.x, key.y, 0, 0, key.sx, key.sy, key.turn});
    // Clamped before the conversion, so that the byte cannot wrap around. An alpha of .5 gives
    // 127.5 and is rounded to 128.
    m_frames.Put(Tint{255, 255, 255, uint8_t(std::lround(std::clamp(key.alpha, 0.f, 1.f) * 255))});
  }

  const Screen& m_screen;
  Strings m_strings;
  Bytes m_entities, m_layers, m_frames, m_sequences;
  int m_entityCount = 0;
};

bool isMoved(const Screen& screen, const std::string& name) {
  return std::any_of(screen.sequences.begin(), screen.sequences.end(), [&](const Sequence& sequence) {
    return std::any_of(sequence.tracks.begin(), sequence.tracks.end(),
                       [&](const Track& track) { return track.target == name; });
  });
}

void addNew(std::vector<std::string>& names, const std::string& name) {
  if (std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
}

// If several entities share a name, the first one decides its place in the list.
void addMoved(const Screen& screen, const std::vector<Entity>& entities, std::vector<std::string>& names) {
  for (auto& entity : entities) {
    if (isMoved(screen, entity.name)) addNew(names, entity.name);
    addMoved(screen, entity.children, names);
  }
}

}  // namespace

std::string writeScene(const Screen& screen) { return Writer(screen).File(); }

std::vector<std::string> bindingsOf(const Screen& screen) {
  std::vector<std::string> names{kUnusedBinding};
  addMoved(screen, screen.entities, names);
  for (auto& sequence : screen.sequences)  // of a file without entities, such as that of all buttons
    for (auto& track : sequence.tracks) addNew(names, track.target);
  return names;
}

}  // namespace screens
