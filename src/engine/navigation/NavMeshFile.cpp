/*
 * Turns the navigation data into bytes and back. Write gathers the fields in one part and the
 * tiles in another, and stores each with the size and checksum of its unpacked bytes. Read
 * verifies both parts before it parses the first, and must take the values in the order in which
 * Write adds them.
 */
#include "engine/navigation/NavMeshFile.h"

#include <zlib.h>

#include "engine/base/Bytes.h"
#include "engine/base/Compression.h"

constexpr uint32_t kNavMeshMagic = 0x324b4c57;  // "WLK2": the first bytes of the file

static uint32_t sumOf(const std::string& bytes) {
  return uint32_t(crc32(0, reinterpret_cast<const Bytef*>(bytes.data()), uInt(bytes.size())));
}

// The file holds a magic number, then the sizes, checksums and compressed bytes of two parts; the second is the tiles.
std::string NavMeshFile::Write() const {
  ByteWriter out;
  out.Add(corner);
  out.Add(columns);
  out.Add(rows);
  out.AddList(landCorners);
  out.AddList(landIndices);
  out.Add(uint32_t(layers.size()));
  for (const std::string& layer : layers) out.AddText(layer);
  out.AddList(tileSizes);

  ByteWriter file;
  file.Add(kNavMeshMagic);
  for (const std::string& part : {out.Take(), tiles}) {
    file.Add(uint32_t(part.size()));
    file.Add(sumOf(part));
    file.AddText(compressBest(part));
  }
  return file.Take();
}

static bool readPart(ByteReader& file, std::string& part) {
  const uint32_t size = file.Read<uint32_t>(), sum = file.Read<uint32_t>();
  const std::string_view packed = file.ViewText();
  // Tests the size against what the packed bytes can yield before resizing, so that a damaged size
  // cannot demand a huge allocation.
  if (!file.IsGood() || size > maxDecompressedSize(packed.size())) return false;
  part.resize(size);
  return decompress(packed, part.data(), size) == size && sumOf(part) == sum;
}

bool NavMeshFile::Read(const std::string& bytes) {
  ByteReader file(bytes);
  std::string plain;
  // The order matters, since each call reads on from where the previous one ended. On failure,
  // `tiles` may already be overwritten.
  if (file.Read<uint32_t>() != kNavMeshMagic || !readPart(file, plain) || !readPart(file, tiles) || !file.IsWhole())
    return false;
  ByteReader in(plain);
  corner = in.Read<Vector3>();
  columns = in.Read<int>();
  rows = in.Read<int>();
  landCorners = in.ReadList<Vector3>();
  landIndices = in.ReadList<uint32_t>();
  layers.clear();
  // IsGood ends the loop early when the count is larger than the data.
  for (uint32_t left = in.Read<uint32_t>(); left && in.IsGood(); left--) layers.push_back(in.ReadText());
  tileSizes = in.ReadList<uint32_t>();
  return in.IsWhole();
}
