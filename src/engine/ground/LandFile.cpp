#include "engine/ground/LandFile.h"

#include <algorithm>

#include "engine/base/Bytes.h"
#include "engine/base/Compression.h"

constexpr uint32_t kMark = 0x33444e4c;  // "LND3": the first bytes of the file

const LandFile::Closed* LandFile::FindClosed(std::string_view name) const {
  const auto found = std::find_if(closed.begin(), closed.end(), [&](auto& part) { return part.name == name; });
  return found == closed.end() ? nullptr : &*found;
}

// The file holds a magic number, the uncompressed size of the main part, that part compressed, and the ground map,
// which is compressed separately so that it can be decompressed straight into its final buffer.
std::string LandFile::Write() const {
  ByteWriter out;
  out.AddList(vertices);
  out.AddList(indices);
  out.AddList(buildable);
  out.AddList(landPatches);
  out.Add(uint32_t(closed.size()));
  for (const Closed& part : closed) {
    out.AddText(part.name);
    out.Add(part.level);
    out.AddList(part.outline);
    out.Add(part.height);
    out.AddList(part.lid);
    out.AddList(part.domes);
  }
  out.Add(uint32_t(models.size()));
  for (const std::string& model : models) out.AddText(model);
  out.AddList(things);
  const std::string plain = out.Take();

  ByteWriter file;
  file.Add(kMark);
  file.Add(uint32_t(plain.size()));
  file.AddText(compressBest(plain));
  file.AddText(compressBest({reinterpret_cast<const char*>(map.m_texels.data()), map.m_texels.size()}));
  return file.Take();
}

static bool areBelow(const std::vector<uint32_t>& indices, size_t count) {
  return indices.size() % 3 == 0 && std::all_of(indices.begin(), indices.end(), [&](uint32_t i) { return i < count; });
}

static bool areWithin(const std::vector<LandFile::Patch>& patches, size_t count) {
  for (const auto& patch : patches)
    for (const LandFile::Range& range : patch.parts)
      if (range.first > count || range.count > count - range.first || range.count % 3) return false;
  return true;
}

bool LandFile::Read(const std::string& bytes) {
  ByteReader file(bytes);
  const uint32_t mark = file.Read<uint32_t>(), size = file.Read<uint32_t>();
  const std::string_view packed = file.ViewText(), packedMap = file.ViewText();
  if (!file.IsWhole() || mark != kMark || size > maxDecompressedSize(packed.size())) return false;
  map.m_texels.resize(size_t(GroundMap::kTexels) * GroundMap::kTexels * GroundMap::eChannels);
  const auto plain = std::make_unique_for_overwrite<char[]>(size);
  return decompress(packed, plain.get(), size) == size &&
         decompress(packedMap, map.m_texels.data(), map.m_texels.size()) == map.m_texels.size() &&
         ReadParts({plain.get(), size});
}

bool LandFile::ReadParts(std::string_view plain) {
  ByteReader in(plain);
  vertices = in.ReadList<Vertex>();
  indices = in.ReadList<uint32_t>();
  buildable = in.ReadList<uint8_t>();
  landPatches = in.ReadList<Patch>();
  closed.clear();
  for (uint32_t left = in.Read<uint32_t>(); left && in.IsGood(); left--) {
    Closed& part = closed.emplace_back();
    part.name = in.ReadText();
    part.level = in.Read<int>();
    part.outline = in.ReadList<Vector2>();
    part.height = in.Read<float>();
    part.lid = in.ReadList<uint32_t>();
    part.domes = in.ReadList<Dome>();
    if (!areBelow(part.lid, part.outline.size())) return false;
  }
  models.clear();
  for (uint32_t left = in.Read<uint32_t>(); left && in.IsGood(); left--) models.push_back(in.ReadText());
  things = in.ReadList<Thing>();
  const auto isKnown = [&](const Thing& thing) {
    return thing.model < models.size() && thing.below < int(closed.size());
  };
  return in.IsWhole() && std::all_of(things.begin(), things.end(), isKnown) && areBelow(indices, vertices.size()) &&
         buildable.size() * 3 == indices.size() && areWithin(landPatches, indices.size());
}
