/*
 * Builds one small mesh in code, writes it to a string and reads that back, first whole and then
 * damaged. Reading must restore what was written, and must refuse data whose indices would point
 * outside its arrays. The damaged cases all start from the same valid mesh, so a refusal can only
 * come from the change made to it.
 */
#include <gtest/gtest.h>

#include "engine/drawing/meshes/ModelMesh.h"

namespace {

ModelMesh makeMesh() {
  ModelMesh mesh;
  for (float x : {0.f, 1.f, 2.f})
    mesh.near.vertices.push_back({{x, x * x, 0}, {0, 127, 0}, 0, 3, 255, 128, 255, 1, {}});
  mesh.near.indices = {0, 1, 2, 2, 1, 0};
  mesh.near.parts = {{"", 0, 3}, {"AxeBone", 3, 3}};
  mesh.far.parts = {{"", 0, 0}};
  mesh.bones = {{"root"}, {"AxeBone", 0, {1, 2, 3}}};
  mesh.anchors["visit"] = {{0, 0, -2}, {1, 0, -2}};
  mesh.high = {2, 4, 0};
  mesh.footprintX = 3;
  mesh.castsShadow = false;
  mesh.grounded = true;
  return mesh;
}

TEST(ModelMeshTest, ReadsWhatItHasWritten) {
  const std::string file = makeMesh().Write();
  ModelMesh mesh;
  ASSERT_TRUE(mesh.Read(file));
  // Comparing the second output with the first covers all written data at once; the values below
  // would also reveal a field that is never written.
  EXPECT_EQ(mesh.Write(), file);
  EXPECT_EQ(mesh.near.parts[1].name, "AxeBone");
  EXPECT_EQ(mesh.near.vertices[2].position[1], 4);
  EXPECT_EQ(mesh.bones[1].position, Vector3(1, 2, 3));
  EXPECT_EQ(mesh.anchors["visit"].size(), 2u);
  EXPECT_TRUE(mesh.grounded && !mesh.castsShadow && !mesh.twoSided);
}

TEST(ModelMeshTest, RejectsTruncatedAndInconsistentFiles) {
  ModelMesh mesh;
  const std::string file = makeMesh().Write();
  for (size_t size = 0; size < file.size(); size++) EXPECT_FALSE(mesh.Read(file.substr(0, size))) << size;
  for (size_t i = 0; i < file.size(); i++)  // a corrupted file may still be readable, but its indices must be valid
    for (int bit = 0; bit < 8; bit++) {
      std::string corrupted = file;
      corrupted[i] = char(corrupted[i] ^ 1 << bit);
      if (!mesh.Read(corrupted)) continue;
      for (uint32_t index : mesh.near.indices) ASSERT_LT(index, mesh.near.vertices.size());
    }

  const auto refused = [](void (*corrupt)(ModelMesh&)) {
    ModelMesh bad = makeMesh(), read;
    corrupt(bad);
    return !read.Read(bad.Write());
  };
  // There are three vertices, so 3 is one past the last valid index.
  EXPECT_TRUE(refused([](ModelMesh& m) { m.near.indices[4] = 3; }));
  EXPECT_TRUE(refused([](ModelMesh& m) { m.near.vertices[0].bone = 2; }));
  EXPECT_TRUE(refused([](ModelMesh& m) { m.near.vertices[0].position[2] = NAN; }));
  // The part starts at index 3, so it would end at 9, beyond the six indices.
  EXPECT_TRUE(refused([](ModelMesh& m) { m.near.parts[1].indexCount = 6; }));
  EXPECT_TRUE(refused([](ModelMesh& m) { m.bones[1].parent = 1; }));
  EXPECT_TRUE(refused([](ModelMesh& m) { m.bones.clear(); }));
}

}  // namespace
