/*
 * Scene tests get two tools here: a renderer that keeps submitted quads in memory, and a builder
 * for binary scene files. SceneTest creates the recorder, which registers itself with SVGHost, so
 * what a scene draws ends up in m_Corners and m_Clips. SceneBytes collects records in one byte
 * string per table, and File() puts a header in front that says where each table lies. Texts,
 * layers and frames are referred to by offset or index, so the order of the calls matters.
 */
#pragma once
#include <cstring>
#include <fstream>
#include <string>
#include <vector>

#include "DataFolder.h"
#include "Kiv/SVG/SVGHost.h"
#include "Kiv/SVG/formats/Aeb.h"
#include "Kiv/SVG/sprites/TRWSpriteRenderer.h"
#include "engine/drawing/Drawing.h"

// A renderer that records all submitted quads.
class SpriteRecorder : public TRWSpriteRenderer {
 public:
  void OnCreate() override { SVGHost::Get().renderer = this; }
  // Growing the vector can move it, so the free range is set after the resize and pointers from
  // earlier calls are no longer valid. With 12 corners present, two more quads make 20, and the
  // range is 12 to 20.
  void Reserve(const std::shared_ptr<Texture>& texture, bool isMask, size_t quads) override {
    // Only the new quads get the current clip rectangle; those recorded earlier keep theirs.
    m_Clips.resize(m_Clips.size() + quads, m_Clip);
    m_Corners.resize(m_Corners.size() + quads * 4);
    SpriteVertex* end = m_Corners.data() + m_Corners.size();
    m_free = {end - quads * 4, end, texture.get(), isMask};
  }
  // Queued quads are recorded at once like submitted ones, so they need no flush to be seen.
  SpriteVertex* Queue(const std::shared_ptr<Material>& material, bool isMask, size_t quads) override {
    return Submit(material, isMask, quads);
  }
  void FlushQueuedSprites() override { m_Flushes++; }
  void ClearSprites() override { m_Corners.clear(), m_Clips.clear(); }
  void ApplyClip(const Vector4& clip) override { m_Clip = clip; }

  std::vector<SpriteVertex> m_Corners;  // four per quad
  std::vector<Vector4> m_Clips;         // the clip rectangle of each quad
  Vector4 m_Clip{-2, -2, 2, 2};
  int m_Flushes = 0;
};

// Tests with a recording renderer and a temporary data folder.
class SceneTest : public DataFolderTest {
 protected:
  // Created before the constructor body of a derived fixture runs, so scenes made there find a
  // renderer.
  SpriteRecorder& m_renderer = Scenes::CreateObject("Renderer").AddComponent<SpriteRecorder>();
};

// Builds a binary scene record by record.
struct SceneBytes {
  // The string table starts with a zero byte, so offset 0, the value of an unset field, is an
  // empty text. The first added text gets offset 1.
  std::string strings = std::string(1, '\0'), entities, layers, frames, sequences, markers;
  int sequenceCount = 0;

  int Text(const std::string& text) {
    const int offset = int(strings.size());
    strings += text + '\0';
    return offset;
  }
  template <class Record>
  static void Put(std::string& table, const Record& record) {
    // Records are packed without padding between them, so they may lie unaligned in the file.
    table.append(reinterpret_cast<const char*>(&record), sizeof record);
  }
  // Children follow their parent directly, depth first. The reference points into the table and is
  // valid only until the next Entity() call, so fields must be set before that. Text() may be
  // called meanwhile, as it grows another string.
  Aeb::AebEntity& Entity(int attributes, const std::string& name, int children = 0) {
    Aeb::AebEntity record{};
    record.name = Text(name), record.attributes = attributes, record.children = children;
    record.sx = record.sy = 1;
    record.c = 0xFFFFFFFF;
    Put(entities, record);
    return *reinterpret_cast<Aeb::AebEntity*>(&entities[entities.size() - sizeof record]);
  }
  void Layer(const std::string& name) { Put(layers, Aeb::AebLayer{0, Text(name)}); }
  void Frame(float t, float x) { Put(frames, Aeb::AebFrame{t, x, 0, 0, 0, 1, 1, 0, 0xFFFFFFFF}); }
  void Sequence(const std::string& name, float duration, const std::vector<Aeb::AebTrack>& tracks) {
    // The tracks lie in the same table right behind their sequence, so its size does not tell how
    // many sequences there are. That is why they are counted.
    Put(sequences, Aeb::AebSequence{0, Text(name), int(tracks.size()), duration});
    for (const Aeb::AebTrack& track : tracks) Put(sequences, track);
    sequenceCount++;
  }

  std::string File() const {
    Aeb::AebHeader header{};
    std::memcpy(header.magic, Aeb::kMagic, 4);
    header.version = Aeb::AEB_VERSION, header.format = Aeb::AEB_SVG, header.framerate = 10;
    header.width = 200, header.height = 100;
    std::string body;
    // The offset follows from what the body already holds: the first table starts right behind the
    // header, the next one where the first ends.
    const auto add = [&](Aeb::Table& table, const std::string& bytes, int count) {
      table = {count, int(sizeof header + body.size()), int(bytes.size())};
      body += bytes;
    };
    add(header.stringtable, strings, 0);
    add(header.markertable, markers, 0);
    add(header.layertable, layers, 0);
    add(header.sequencetable, sequences, sequenceCount);
    add(header.frametable, frames, 0);
    add(header.entitytable, entities, 0);
    return std::string(reinterpret_cast<const char*>(&header), sizeof header) + body;
  }
};
