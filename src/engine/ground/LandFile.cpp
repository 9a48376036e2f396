/*
 * Stores the terrain in a compressed binary file and reads it back. The main part has no field
 * tags, so Write and ReadParts must handle the same fields in the same order. Read checks the
 * header, decompresses both parts and passes the main one to ReadParts, which also checks indices
 * and ranges. When reading fails, the object may be partly filled and must not be used.
 */
#include "engine/ground/LandFile.h"

#include <algorithm>

#include "engine/base/Bytes.h"
#include "engine/base/Compression.h"

constexpr uint32_t kLandMagic = 0x33444e4c;  // "LND3": the first bytes of the file

// Returns the first area of that name, or null. The pointer goes into lockedAreas, so it is
// invalid once that list is changed.
const LandFile::LockedArea* LandFile::FindLockedArea(std::string_view name) const {
  const auto found =
      std::find_if(lockedAreas.begin(), lockedAreas.end(), [&](auto& part) { return part.name == name; });
  return found == lockedAreas.end() ? nullptr : &*found;
}

// The file holds a magic number, the uncompressed size of the main part, that part compressed, and the ground map,
// which is compressed separately so that it can be decompressed straight into its final buffer.
std::string LandFile::Write() const {
  ByteWriter out;
  out.AddList(vertices);
  out.AddList(indices);
  out.AddList(buildable);
  out.AddList(landPatches);
  out.Add(uint32_t(lockedAreas.size()));
  for (const LockedArea& part : lockedAreas) {
    out.AddText(part.name);
    out.Add(part.level);
    out.AddList(part.outline);
    out.Add(part.height);
    out.AddList(part.surface);
    out.AddList(part.domes);
  }
  out.Add(uint32_t(models.size()));
  for (const std::string& model : models) out.AddText(model);
  out.AddList(scenery);
  const std::string plain = out.Take();

  ByteWriter file;
  file.Add(kLandMagic);
  // The reader needs this size to allocate its buffer before decompressing.
  file.Add(uint32_t(plain.size()));
  file.AddText(compressBest(plain));
  file.AddText(compressBest({reinterpret_cast<const char*>(map.m_texels.data()), map.m_texels.size()}));
  return file.Take();
}

// Checks that the indices form whole triangles and refer to existing corners. An empty list
// passes.
static bool areBelow(const std::vector<uint32_t>& indices, size_t count) {
  return indices.size() % 3 == 0 && std::all_of(indices.begin(), indices.end(), [&](uint32_t i) { return i < count; });
}

static bool areWithin(const std::vector<LandFile::Patch>& patches, size_t count) {
  // Compares with the room left after `first`, since adding first and count could overflow. Of 12
  // indices, a range of 6 from 6 fits, but 6 from 9 does not, as only 3 are left.
  for (const auto& patch : patches)
    for (const LandFile::Range& range : patch.parts)
      if (range.first > count || range.count > count - range.first || range.count % 3) return false;
  return true;
}

bool LandFile::Read(const std::string& bytes) {
  ByteReader file(bytes);
  const uint32_t magic = file.Read<uint32_t>(), size = file.Read<uint32_t>();
  const std::string_view packed = file.ViewText(), packedMap = file.ViewText();
  // The size comes from the file, so it is checked against what the packed data could yield before
  // that much memory is allocated.
  if (!file.IsWhole() || magic != kLandMagic || size > maxDecompressedSize(packed.size())) return false;
  // The map's size is fixed by GroundMap and not stored; a file with a different amount of map
  // data is rejected below.
  map.m_texels.resize(size_t(GroundMap::kTexels) * GroundMap::kTexels * GroundMap::eChannels);
  const auto plain = std::make_unique_for_overwrite<char[]>(size);
  // The order matters: ReadParts may only run once the buffer has been filled completely.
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
  // Areas are appended one by one, so those of an earlier read must go first. The lists above are
  // simply replaced.
  lockedAreas.clear();
  // Checking IsGood stops the loop soon after the data runs out, even if a damaged count asks for
  // billions of areas.
  for (uint32_t left = in.Read<uint32_t>(); left && in.IsGood(); left--) {
    LockedArea& part = lockedAreas.emplace_back();
    part.name = in.ReadText();
    part.level = in.Read<int>();
    part.outline = in.ReadList<Vector2>();
    part.height = in.Read<float>();
    part.surface = in.ReadList<uint32_t>();
    part.domes = in.ReadList<Dome>();
    // A surface indexes its own area's outline, not the terrain's vertices.
    if (!areBelow(part.surface, part.outline.size())) return false;
  }
  models.clear();
  for (uint32_t left = in.Read<uint32_t>(); left && in.IsGood(); left--) models.push_back(in.ReadText());
  scenery = in.ReadList<SceneryItem>();
  const auto isKnown = [&](const SceneryItem& item) {
    return item.model < models.size() && item.lockedArea < int(lockedAreas.size());
  };
  // There is one buildable flag per triangle, so 4 flags need 12 indices. Code that looks up a
  // flag by triangle number relies on this.
  return in.IsWhole() && std::all_of(scenery.begin(), scenery.end(), isKnown) && areBelow(indices, vertices.size()) &&
         buildable.size() * 3 == indices.size() && areWithin(landPatches, indices.size());
}
