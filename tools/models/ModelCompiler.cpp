#include "ModelCompiler.h"

#include <algorithm>

#include "RecipeReader.h"
#include "Shading.h"

constexpr float kRoughness = .08f;  // units; under two pixels at the usual zoom

static ModelMesh::Detail compileDetail(RecipeReader& reader, bool isFar) {
  Shading shading;
  shading.reach = reader.ModelNumber("reach", shading.reach);
  shading.least = reader.ModelNumber("aomin", 0);
  shading.swept = reader.ModelNumber("swept", 0);
  shading.hasGround = !reader.Has("float");
  shading.keepsAll = reader.Has("keep");
  shading.isTwoSided = reader.Has("two");
  if (isFar) {
    shading.lowestView = 20;
    shading.roughness = reader.ModelNumber("rough", kRoughness);
  }
  return shadeAndJoin(reader.GetSculptor().GetCorners(), reader.GetMesh().bones, shading);
}

ModelMesh compileModel(const Recipes& recipes, const SourceLine& model, const Look& look) {
  Look simpler = look;
  simpler.far = true;
  RecipeReader near(recipes, model, look), far(recipes, model, simpler);

  ModelMesh mesh = near.GetMesh();
  mesh.near = compileDetail(near, false);
  mesh.far = compileDetail(far, true);
  mesh.castsShadow = !near.Has("noshadow");
  mesh.twoSided = near.Has("two");
  mesh.grounded = near.Has("ground");
  if (mesh.near.vertices.empty()) return mesh;
  mesh.low = Vector3(1e9f), mesh.high = Vector3(-1e9f);
  for (auto& vertex : mesh.near.vertices) {
    const Vector3 place(vertex.position[0], vertex.position[1], vertex.position[2]);
    mesh.low = min(mesh.low, place);
    mesh.high = max(mesh.high, place);
  }
  return mesh;
}
