#include "engine/walking/WalkFile.h"

#include <algorithm>
#include <cstring>
#include <recastnavigation/DetourTileCacheBuilder.h>

#include "engine/base/Bytes.h"

constexpr uint32_t kMark = 0x314b4c57;  // "WLK1": the first bytes of the file

std::string WalkFile::Write() const {
  ByteWriter out;
  out.Add(kMark);
  out.Add(corner);
  out.Add(columns);
  out.Add(rows);
  out.AddList(landCorners);
  out.AddList(landIndices);
  out.Add(uint32_t(layers.size()));
  for (const std::string& layer : layers) out.AddText(layer);
  return out.Take();
}

// The tile cache trusts what its layers say about themselves.
static bool isWholeLayer(const std::string& layer) {
  dtTileCacheLayerHeader header;
  constexpr size_t size = (sizeof header + 3) & ~size_t(3);
  if (layer.size() < size) return false;
  std::memcpy(&header, layer.data(), sizeof header);
  return header.magic == DT_TILECACHE_MAGIC && header.version == DT_TILECACHE_VERSION &&
         header.width == WalkFile::kTileCells && header.height == WalkFile::kTileCells && header.minx <= header.maxx &&
         header.maxx < header.width && header.miny <= header.maxy && header.maxy < header.height &&
         layer.size() == size + size_t(header.width) * header.height * 3;
}

bool WalkFile::Read(const std::string& bytes) {
  ByteReader in(bytes);
  if (in.Read<uint32_t>() != kMark) return false;
  corner = in.Read<Vector3>();
  columns = in.Read<int>();
  rows = in.Read<int>();
  landCorners = in.ReadList<Vector3>();
  landIndices = in.ReadList<uint32_t>();
  layers.clear();
  for (uint32_t left = in.Read<uint32_t>(); left && in.IsGood(); left--) layers.push_back(in.ReadText());
  constexpr int most = 1000;  // tiles a side
  return in.IsWhole() && columns > 0 && rows > 0 && columns <= most && rows <= most && landIndices.size() % 3 == 0 &&
         std::all_of(landIndices.begin(), landIndices.end(), [&](uint32_t i) { return i < landCorners.size(); }) &&
         std::all_of(layers.begin(), layers.end(), isWholeLayer);
}
