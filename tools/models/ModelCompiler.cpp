/*
 * Builds one model variant twice, with the far option off and on, and bakes each result into a
 * level of detail of the same mesh. Bones, anchors, footprint and flags of the mesh are those of
 * the near build, and so are the bounds.
 */
#include "ModelCompiler.h"

#include <algorithm>

#include "MeshBaker.h"
#include "RecipeReader.h"

constexpr float kRoughness = .08f;  // units; less than two pixels at the default zoom

static ModelMesh::Detail compileDetail(RecipeReader& reader, bool isFar) {
  BakeSettings settings;
  settings.reach = reader.ModelNumber("reach", settings.reach);
  settings.minimum = reader.ModelNumber("aomin", 0);
  settings.swept = reader.ModelNumber("swept", 0);
  settings.hasGround = !reader.Has("float");
  settings.keepsAll = reader.Has("keep");
  settings.isTwoSided = reader.Has("two");
  if (isFar) {
    settings.lowestView = 20;
    settings.roughness = reader.ModelNumber("rough", kRoughness);
  }
  return bakeMesh(reader.GetBuilder().GetVertices(), reader.GetMesh().bones, settings);
}

ModelMesh compileModel(const Recipes& recipes, const SourceLine& model, const VariantOptions& options) {
  VariantOptions simpler = options;
  simpler.far = true;
  RecipeReader near(recipes, model, options), far(recipes, model, simpler);

  ModelMesh mesh = near.GetMesh();
  mesh.near = compileDetail(near, false);
  mesh.far = compileDetail(far, true);
  mesh.castsShadow = !near.Has("noshadow");
  mesh.twoSided = near.Has("two");
  mesh.grounded = near.Has("ground");
  // An empty mesh leaves here, or its bounds would stay at the inverted start values, with low at
  // 1e9 and high at -1e9.
  if (mesh.near.vertices.empty()) return mesh;
  mesh.low = Vector3(1e9f), mesh.high = Vector3(-1e9f);
  for (auto& vertex : mesh.near.vertices) {
    const Vector3 position(vertex.position[0], vertex.position[1], vertex.position[2]);
    mesh.low = min(mesh.low, position);
    mesh.high = max(mesh.high, position);
  }
  return mesh;
}
