/*
 * Builds a scene file from the record types of Aeb.h. Writer turns the entities and then the
 * sequences into tables of raw records, in which names and texts are offsets into Strings. File
 * places the tables behind the header and notes their positions in it, so the header is written
 * last although it comes first. Tracks name their entity by its index in the result of bindingsOf;
 * checkBindings calls the same function, so the check and the file agree on the order.
 */
#include "SceneWriter.h"

#include <algorithm>
#include <bit>
#include <iterator>
#include <map>

#include "Kiv/SVG/formats/Aeb.h"
#include "engine/files/Codecs.h"

namespace screens {
namespace {

// The animation players of buttons bind their entities to index 0. This unused first binding keeps the screen's own
// sequences from animating those.
const char* const kUnusedBinding = "(unused)";

// Copies the memory of the record, so it suits only plain structs that are laid out as in the file
// and hold no pointers.
template <class Record>
void append(std::string& bytes, const Record& record) {
  bytes.append(reinterpret_cast<const char*>(&record), sizeof record);
}

// A table of zero-terminated Latin-1 strings. Offset 0 is the empty string, so that unset fields are valid.
class Strings {
 public:
  // A known string returns its old offset, and a new one goes to the end: "Title" as the first
  // gets 1 and, with its zero, moves the next to 7. Letters above 255 would lose their high byte.
  int Add(const std::string& utf8) {
    auto [entry, fresh] = m_known.try_emplace(utf8, int(m_data.size()));
    if (fresh) {
      for (char16_t letter : toUtf16(utf8)) m_data += char(letter);
      m_data += '\0';
    }
    return entry->second;
  }
  const std::string& Data() const { return m_data; }
  // The empty string is counted too, since it is in m_known from the start.
  int Count() const { return int(m_known.size()); }

 private:
  std::string m_data = std::string(1, '\0');
  std::map<std::string, int> m_known{{"", 0}};
};

class Writer {
 public:
  explicit Writer(const Screen& screen) : m_screen(screen) {}

  std::string File() {
    // Both steps append to the tables, so a Writer is good for one file. They must be finished
    // before the first table is placed, because both add strings.
    for (auto& entity : m_screen.entities) PutEntity(entity);
    if (!m_screen.sequences.empty()) PutAnimation();

    Aeb::AebHeader header{};
    std::copy(std::begin(Aeb::kMagic), std::end(Aeb::kMagic), header.magic);
    header.version = Aeb::AEB_VERSION, header.format = Aeb::AEB_SVG;
    header.framerate = kFramesPerSecond, header.width = kCanvasWidth, header.height = kCanvasHeight;
    std::string body;
    // Notes the position before the table is added, and the size without padding. A string table
    // of 10 bytes makes the body 12 bytes long, since (10 + 3) / 4 * 4 = 12, and the next table
    // starts there.
    auto place = [&body](const std::string& table, int count) {
      const Aeb::Table where{count, int(sizeof header + body.size()), int(table.size())};
      body += table;
      body.resize((body.size() + 3) / 4 * 4);
      return where;
    };
    header.stringtable = place(m_strings.Data(), m_strings.Count());
    header.markertable = place("", 0);
    header.layertable = place(m_layers, int(m_layers.size() / sizeof(Aeb::AebLayer)));
    // This table mixes sequences with their tracks, so the count cannot be derived from its size
    // as for layers, frames and entities.
    header.sequencetable = place(m_sequences, int(m_screen.sequences.size()));
    header.frametable = place(m_frames, int(m_frames.size() / sizeof(Aeb::AebFrame)));
    header.entitytable = place(m_entities, int(m_entities.size() / sizeof(Aeb::AebEntity)));
    std::string file;
    append(file, header);
    return file + body;
  }

 private:
  static int AttributesOf(const Entity& entity) {
    const int hidden = entity.hidden ? Aeb::AebEntityFlag_Hidden : 0;
    switch (entity.kind) {
      case Kind::Group:
        return hidden | Aeb::AebEntityType_Group;
      case Kind::Image:
        return hidden | Aeb::AebEntityType_Image;
      case Kind::Panel:
        return hidden | Aeb::AebEntityType_Panel;
      case Kind::Text:
        // The shifts bind tighter than |, so both alignments are in place before they are joined
        // with the type.
        return hidden | Aeb::AebEntityType_Text | entity.alignX << Aeb::AebEntityAlignHorz_Shift |
               entity.alignY << Aeb::AebEntityAlignVert_Shift;
      case Kind::Hit:
        return hidden | Aeb::AebEntityType_Rect | Aeb::AebEntityRectType_HitBox;
      case Kind::Clip:
        return hidden | Aeb::AebEntityType_Rect | Aeb::AebEntityRectType_ClipBox;
    }
    return 0;
  }

  void PutRecord(const Entity& entity, int attributes, size_t children) {
    // Starts out zeroed, so the text fields of an image and the source of a text stay unset.
    Aeb::AebEntity record{};
    record.name = m_strings.Add(entity.name), record.attributes = attributes, record.children = int(children);
    record.w = entity.w, record.h = entity.h, record.px = entity.x, record.py = entity.y;
    // Subtracting from 0 avoids the negative zero that a minus sign would give for an entity
    // without width or height.
    record.ax = 0 - entity.w / 2, record.ay = 0 - entity.h / 2;
    record.sx = entity.sx, record.sy = entity.sy, record.r = entity.rotation;
    // Keeps the bytes of the colour in their order in memory, and does not compile if the type has
    // another size than the field.
    record.c = std::bit_cast<uint32_t>(entity.tint);
    if (entity.kind == Kind::Text) {
      record.fontfamily = m_strings.Add(entity.font), record.fontsize = entity.size;
      record.fonttext = m_strings.Add(entity.text), record.stroke = std::bit_cast<uint32_t>(entity.outline);
    } else {
      record.source = m_strings.Add(entity.image);
    }
    append(m_entities, record);
  }

  // The game expects the content of a group below an inner anchor entity.
  void PutEntity(const Entity& entity) {
    if (entity.kind != Kind::Group) {
      PutRecord(entity, AttributesOf(entity), entity.children.size());
    } else {
      // The outer record carries the position, the scale and the hidden flag, the anchor the real
      // number of children. An empty group also gets its anchor, with 0.
      PutRecord(entity, AttributesOf(entity), 1);
      Entity inner;
      inner.name = "Anchor";
      PutRecord(inner, Aeb::AebEntityType_Group | Aeb::AebEntityFlag_Anchor, entity.children.size());
    }
    for (auto& child : entity.children) PutEntity(child);
  }

  void PutAnimation() {
    const std::vector<std::string> bindings = bindingsOf(m_screen);
    // Index 0 goes to the unused name, so the first real target has index 1.
    for (size_t i = 0; i < bindings.size(); i++) append(m_layers, Aeb::AebLayer{int(i), m_strings.Add(bindings[i])});
    int number = 0, frame = 0;
    for (auto& sequence : m_screen.sequences) {
      append(m_sequences,
             Aeb::AebSequence{number++, m_strings.Add(sequence.name), int(sequence.tracks.size()), sequence.length});
      for (auto& track : sequence.tracks) {
        const auto binding = std::find(bindings.begin(), bindings.end(), track.target) - bindings.begin();
        // The last field is the index of the track's first key in m_frames, which holds the keys
        // of all tracks in a row. If a track of 4 keys starts at 0, the next starts at 4.
        append(m_sequences, Aeb::AebTrack{int(binding), int(track.keys.size()), frame});
        for (auto& key : track.keys) PutKey(key), frame++;
      }
    }
  }

  void PutKey(const Key& key) {
    // A key has an alpha but no colour, so the other channels stay at their full value.
    const ColourBytes tint(Colour{1, 1, 1, key.alpha});
    append(m_frames,
           Aeb::AebFrame{key.time, key.x, key.y, 0, 0, key.sx, key.sy, key.rotation, std::bit_cast<uint32_t>(tint)});
  }

  const Screen& m_screen;
  Strings m_strings;
  std::string m_entities, m_layers, m_frames, m_sequences;  // tables of records
};

// Compares names only, so each entity with that name counts as moved.
bool isMoved(const Screen& screen, const std::string& name) {
  return std::any_of(screen.sequences.begin(), screen.sequences.end(), [&](const Sequence& sequence) {
    return std::any_of(sequence.tracks.begin(), sequence.tracks.end(),
                       [&](const Track& track) { return track.target == name; });
  });
}

void addNew(std::vector<std::string>& names, const std::string& name) {
  if (std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
}

// Visits a parent before its children and keeps a name at its first place. The order matters,
// because the game continues its search behind the last match.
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
  for (auto& sequence : screen.sequences)  // for screens without entities, such as the sequences of all buttons
    for (auto& track : sequence.tracks) addNew(names, track.target);
  return names;
}

}  // namespace screens
