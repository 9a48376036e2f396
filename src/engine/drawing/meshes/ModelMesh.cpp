/*
 * Converts models to and from their compressed binary form. Write puts the fields into a plain
 * byte string and compresses it behind a short header; Read undoes this in the same order, so a
 * change to one side needs the same change to the other. Read builds a separate mesh and checks
 * its bones, vertices, indices and parts before it replaces this one, so that later code can use
 * the indices as array positions. LoadModel caches the results.
 */
#include "engine/drawing/meshes/ModelMesh.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Bytes.h"
#include "engine/base/Compression.h"
#include "engine/files/Files.h"
#include "engine/files/ResourceCache.h"
#include "engine/files/Resources.h"

// File layout: magic number, uncompressed size, compressed payload.
namespace {

constexpr uint32_t kModelMagic = 0x314c444d;  // "MDL1"
constexpr uint32_t kMaxSize = 64 << 20;       // bytes, far above any model
constexpr size_t kMaxBones = 256;             // a vertex stores its bone index in one byte
// The values are stored in model files, so they must keep their bits.
enum Flag : uint8_t { eCastsShadow = 1, eTwoSided = 2, eGrounded = 4 };

void writeDetail(ByteWriter& out, const ModelMesh::Detail& detail) {
  out.AddList(detail.vertices);
  out.AddList(detail.indices);
  out.Add(uint32_t(detail.parts.size()));
  for (auto& part : detail.parts) {
    out.AddText(part.name);
    out.Add(part.firstIndex);
    out.Add(part.indexCount);
  }
}

ModelMesh::Detail readDetail(ByteReader& in) {
  ModelMesh::Detail detail;
  detail.vertices = in.ReadList<ModelVertex>();
  detail.indices = in.ReadList<uint32_t>();
  // The count comes from the file. The IsGood test ends the loop once the data runs out, however
  // large the count claims to be.
  for (uint32_t left = in.Read<uint32_t>(); left && in.IsGood(); left--) {
    ModelPart& part = detail.parts.emplace_back();
    part.name = in.ReadText();
    part.firstIndex = in.Read<uint32_t>();
    part.indexCount = in.Read<uint32_t>();
  }
  return detail;
}

bool isWhole(const ModelMesh::Detail& detail, size_t boneCount) {
  const auto isVertex = [&](const ModelVertex& vertex) {
    return vertex.bone < boneCount &&
           std::all_of(vertex.position, vertex.position + 3, [](float v) { return std::isfinite(v); });
  };
  const auto isPart = [&](const ModelPart& part) {
    // Subtracting avoids a 32-bit overflow: with 9 indices, firstIndex 6 and indexCount
    // 4294967292, the sum would wrap to 2 and pass, while 9 - 6 = 3 rejects it.
    return part.firstIndex <= detail.indices.size() && part.indexCount <= detail.indices.size() - part.firstIndex &&
           part.indexCount % 3 == 0;
  };
  return std::all_of(detail.vertices.begin(), detail.vertices.end(), isVertex) &&
         std::all_of(detail.indices.begin(), detail.indices.end(),
                     [&](uint32_t i) { return i < detail.vertices.size(); }) &&
         std::all_of(detail.parts.begin(), detail.parts.end(), isPart);
}

// Parents must precede their children, so that a pose is computed in one pass.
bool areBones(const std::vector<ModelBone>& bones) {
  // -1 marks a root. Bone 0 can have no other parent, and bone 3 may have -1 to 2.
  for (size_t i = 0; i < bones.size(); i++)
    if (bones[i].parent < -1 || bones[i].parent >= int(i)) return false;
  return !bones.empty() && bones.size() <= kMaxBones;
}

}  // namespace

std::string ModelMesh::Write() const {
  ByteWriter out;
  // A model that casts a shadow and is grounded, but isn't two-sided, gives 1 + 4 = 5.
  out.Add(uint8_t(castsShadow * eCastsShadow | twoSided * eTwoSided | grounded * eGrounded));
  out.Add(low);
  out.Add(high);
  out.Add(footprintX);
  out.Add(footprintZ);
  out.Add(uint32_t(bones.size()));
  for (auto& bone : bones) {
    out.AddText(bone.name);
    out.Add(bone.parent);
    out.Add(bone.position);
  }
  out.Add(uint32_t(anchors.size()));
  for (auto& [name, positions] : anchors) {
    out.AddText(name);
    out.AddList(positions);
  }
  writeDetail(out, near);
  writeDetail(out, far);

  const std::string plain = out.Take();
  ByteWriter file;
  file.Add(kModelMagic);
  file.Add(uint32_t(plain.size()));
  return file.Take() + compressBest(plain);
}

// A failed read leaves the model empty, because it is reset first and replaced only after the last
// check.
bool ModelMesh::Read(const std::string& bytes) {
  *this = {};
  ByteReader head(bytes);
  const uint32_t magic = head.Read<uint32_t>(), size = head.Read<uint32_t>();
  if (!head.IsGood() || magic != kModelMagic || size > kMaxSize || bytes.size() > kMaxSize) return false;
  // The payload starts after the two 32-bit header numbers, 8 bytes in.
  const std::string_view packed = std::string_view(bytes).substr(8);
  // This comes before the allocation, so a small file can't claim a huge size and have that memory
  // reserved.
  if (size > maxDecompressedSize(packed.size())) return false;
  std::string plain(size, '\0');
  if (decompress(packed, plain.data(), size) != size) return false;

  ByteReader in(plain);
  ModelMesh mesh;
  const uint8_t flags = in.Read<uint8_t>();
  mesh.castsShadow = flags & eCastsShadow;
  mesh.twoSided = flags & eTwoSided;
  mesh.grounded = flags & eGrounded;
  mesh.low = in.Read<Vector3>();
  mesh.high = in.Read<Vector3>();
  mesh.footprintX = in.Read<float>();
  mesh.footprintZ = in.Read<float>();
  for (uint32_t left = in.Read<uint32_t>(); left && in.IsGood(); left--) {
    ModelBone& bone = mesh.bones.emplace_back();
    bone.name = in.ReadText();
    bone.parent = in.Read<int>();
    bone.position = in.Read<Vector3>();
  }
  for (uint32_t left = in.Read<uint32_t>(); left && in.IsGood(); left--) {
    // The name needs a statement of its own: in a single assignment C++ would evaluate the right
    // side first and read the list before the name.
    const std::string name = in.ReadText();
    mesh.anchors[name] = in.ReadList<Vector3>();
  }
  mesh.near = readDetail(in);
  mesh.far = readDetail(in);
  if (!in.IsWhole() || !areBones(mesh.bones)) return false;
  if (!isWhole(mesh.near, mesh.bones.size()) || !isWhole(mesh.far, mesh.bones.size())) return false;
  *this = std::move(mesh);
  return true;
}

std::shared_ptr<const ModelMesh> Resources::LoadModel(const std::string& path) {
  static ResourceCache<const ModelMesh> cache({".model"}, cache.eUntilReleased);
  return cache.Get(path, [](const std::string& file) -> std::shared_ptr<const ModelMesh> {
    const auto mesh = std::make_shared<ModelMesh>();
    // An unreadable file counts as empty, fails the header check and gives null.
    return mesh->Read(files::read(file).value_or("")) ? mesh : nullptr;
  });
}

// The name must contain "Bone", spelt with this capital, plus at least one more character:
// "HandBone" and "Bone1" qualify, "Bone" alone doesn't.
bool isPropBone(const std::string& bone) { return bone.size() > 4 && bone.find("Bone") != std::string::npos; }
