#include <gtest/gtest.h>

#include "engine/drawing/Renderer.h"
#include "engine/ground/ModelCollider.h"
#include "engine/objects/Scenes.h"

namespace {

// Creates an object with a triangular model, which is as high as its collider box and wider by `eaves` on each side.
void build(const std::string& name, Vector3 position, Vector3 size, float eaves = 0) {
  const auto gable = std::make_shared<ModelMesh>();
  const float half = size.x / 2 + eaves;
  gable->low = {-half, 0, 0}, gable->high = {half, size.y, 0};
  for (const Vector3 corner : {Vector3(-half, 0, 0), Vector3(0, size.y, 0), Vector3(half, 0, 0)}) {
    gable->near.indices.push_back(uint32_t(gable->near.vertices.size()));
    std::copy_n(&corner.x, 3, gable->near.vertices.emplace_back().position);
  }
  SceneObject& object = Scenes::CreateObject(name);
  object.SetPosition(position);
  object.AddComponent<ModelRenderer>().SetModel(gable);
  auto& body = object.AddComponent<ModelCollider>();
  body.m_Size = size, body.m_Centre = {0, size.y / 2, 0};
}

TEST(ModelCollider, ATapHitsTheVisibleModelOrElseTheBoxAroundIt) {
  auto& land = Scenes::CreateObject("land").AddComponent<BoxCollider>();
  land.m_Size = {100, 2, 100}, land.m_Centre = {0, -1, 0};
  build("house", {0, 0, 0}, {4, 4, 4});
  build("torch", {1.5f, 0, 2.5f}, {.6f, 1, .6f});
  build("hidden", {0, 0, 2.5f}, {.6f, 1, .6f});
  build("tree", {10, 0, 0}, {1, 4, 1}, 2);
  Scenes::Step();

  const struct {
    Vector3 aim;
    const char* met;
  } cases[] = {{{0, .5f, 2.5f}, "house"},     // its model covers the hidden object
               {{1.5f, .5f, 2.5f}, "torch"},  // the ray passes the box of the house above its roof
               {{1.78f, 0, 2.3f}, "torch"},   // within the box of the torch, beside its model
               {{-1.8f, 3, 0}, "house"},      // within the box of the house, with nothing behind
               {{-2.2f, 3, 0}, "land"},      {{11.5f, 1, 0}, "tree"},  // the model is wider than its box
               {{11.5f, 3, 0}, "land"}};
  for (const auto& [aim, met] : cases) {
    const Vector3 ahead = normalised(Vector3(0, -1, 1));
    Collider::Hit hit;
    ASSERT_TRUE(RayCasts::Nearest({aim - ahead * 20.f, ahead}, hit));
    EXPECT_EQ(hit.collider->GetObject().GetName(), met) << aim.x << " " << aim.y << " " << aim.z;
  }
  EXPECT_EQ(RayCasts::Below(11.5f, 0, 10).size(), 1u) << "the ground below the eaves stays free";
  Scenes::Clear();
}

}  // namespace
