/*
 * Builds small scenes, renders them and checks the calls that reach the graphics backend, so no
 * GPU is needed. Draw() empties the list of the RecordingGraphics, renders one frame and leaves
 * the calls of that frame for GetDraws(). Since shapes look alike in the record, red() puts a
 * number into the red channel of a material, and GetReds() returns these numbers in drawing order.
 * Meshes and sprites passed directly to Drawing last for one frame, while components stay in the
 * scene.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "BuildPaths.h"
#include "RecordingGraphics.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/TestShapes.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/files/Resources.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"

namespace {

// A camera at the origin that looks along z, and a graphics backend that records the draw calls.
class DrawingTest : public ::testing::Test {
 protected:
  DrawingTest() {
    Resources::SetFolder(dataFolder());
    auto graphics = std::make_unique<RecordingGraphics>();
    // Must be taken before the move empties the local pointer. Drawing then owns the backend, so
    // this one is valid until SetGraphics(nullptr).
    m_record = graphics.get();
    Drawing::SetGraphics(std::move(graphics));
    Drawing::SetSize(200, 100);
    m_camera = &Scenes::CreateObject("eye").AddComponent<Camera>();
  }
  ~DrawingTest() override {
    Scenes::Clear();
    Drawing::SetGraphics(nullptr);
  }

  MeshRenderer& AddSquare(Vector3 position, std::shared_ptr<Material> material) {
    auto& renderer = Scenes::CreateObject("square").AddComponent<MeshRenderer>();
    renderer.GetObject().SetPosition(position);
    renderer.m_Mesh = makeSquare();
    renderer.SetSharedMaterial(std::move(material));
    return renderer;
  }
  ModelRenderer& AddModel(Vector3 position, std::shared_ptr<const ModelMesh> model) {
    auto& renderer = Scenes::CreateObject("thing").AddComponent<ModelRenderer>();
    renderer.GetObject().SetPosition(position);
    renderer.SetModel(std::move(model));
    return renderer;
  }
  void Draw() {
    m_record->m_calls.clear();
    Drawing::RenderFrame(true);
  }
  // The red channel of every mesh in drawing order. Tests use it to tell meshes apart.
  std::vector<float> GetReds() {
    // Renders a new frame, so two calls in one test compare two frames.
    Draw();
    std::vector<float> reds;
    for (auto& call : m_record->GetDraws(""))
      if (const auto colour = call.values.find("_Color"); colour != call.values.end()) reds.push_back(colour->second.x);
    return reds;
  }

  RecordingGraphics* m_record;
  Camera* m_camera;
};

// A queue of -1 leaves the choice to the shader. The first test below expects Plain between 1210
// and 2100, and the sprite shader after that.
std::shared_ptr<Material> red(float name, const char* shader = "Plain", int queue = -1) {
  auto material = Material::Create(shader);
  material->m_Colour.r = name;
  material->m_RenderQueue = queue;
  return material;
}

TEST_F(DrawingTest, DrawsByQueueAndTransparentMeshesFromFarToNear) {
  AddSquare({0, 0, 5}, red(.6f, "Custom/SpriteShader"));
  // Added after the nearer sprite but drawn before it, so that the nearer one blends over it.
  AddSquare({0, 0, 9}, red(.5f, "Custom/SpriteShader"));
  AddSquare({0, 0, 5}, red(.3f));
  AddSquare({0, 0, 5}, red(.1f, "Plain", 1210));
  Drawing::DrawMesh(makeSquare(), placement({0, 0, 7}, identityRotation()), red(.4f, "Plain", 2100));
  EXPECT_EQ(GetReds(), (std::vector<float>{.1f, .3f, .4f, .5f, .6f}));
  EXPECT_EQ(GetReds(), (std::vector<float>{.1f, .3f, .5f, .6f})) << "the mesh was for one frame only";
}

TEST_F(DrawingTest, DrawsOnlyWhatTheCameraSees) {
  // One square is in view. The others fail for one reason each: behind the camera, too far to the
  // side, on a hidden layer, inactive, or with an empty mesh.
  const MeshRenderer& seen = AddSquare({0, 0, 5}, red(.1f));
  MeshRenderer& behind = AddSquare({0, 0, -5}, red(.2f));
  AddSquare({30, 0, 5}, red(.3f));
  AddSquare({0, 0, 5}, red(.4f)).GetObject().SetLayer(9);
  AddSquare({0, 0, 5}, red(.5f)).GetObject().SetActive(false);
  AddSquare({0, 0, 5}, red(.6f)).m_Mesh = Mesh::Create();
  m_camera->m_LayerMask = ~(1 << 9);
  EXPECT_EQ(GetReds(), std::vector<float>{.1f});
  EXPECT_TRUE(seen.IsVisible());
  EXPECT_FALSE(behind.IsVisible());
  // Skips the view test, so even a mesh behind the camera reaches the backend.
  behind.m_NeverCull = true;
  EXPECT_EQ(GetReds(), (std::vector<float>{.1f, .2f}));
}

TEST_F(DrawingTest, ARendererCanChangeItsOwnCopyOfASharedMaterial) {
  const auto shared = red(.1f);
  MeshRenderer &first = AddSquare({0, 0, 5}, shared), &second = AddSquare({0, 0, 5}, shared);
  // The first call replaces the shared material of this renderer with a copy, so the second square
  // keeps its .1.
  first.GetOwnMaterial()->m_Colour.r = .7f;
  EXPECT_EQ(first.GetOwnMaterial(), first.GetSharedMaterial().get()) << "the material is copied only once";
  EXPECT_EQ(second.GetSharedMaterial(), shared);
  EXPECT_EQ(GetReds(), (std::vector<float>{.7f, .1f}));
}

TEST_F(DrawingTest, DrawsModelsAsInstancesOfTheirLevelOfDetail) {
  const auto house = makeBox({1, 1, 1}, 5), tree = makeBox({1, 2, 1}, 6);
  for (const float x : {-2.f, 0.f, 2.f}) AddModel({x, 0, 8}, house);
  // At a distance of 60 this one uses the far level, so it cannot share a draw call with the three
  // at 8.
  AddModel({0, 0, 60}, house);
  AddModel({1, 0, 8}, tree);
  ModelRenderer& walker = AddModel({0, 0, 6}, tree);
  // A model that is not static stays out of World/Solid. It gets its own draw call and a planar
  // shadow.
  walker.m_IsStatic = false;
  Draw();
  std::vector<uint32_t> instances;
  for (auto& call : m_record->GetDraws("World/Solid")) instances.push_back(call.instances);
  EXPECT_EQ(instances, (std::vector<uint32_t>{3, 1, 1})) << "three near houses, one far house and the tree";
  EXPECT_EQ(m_record->GetDraws("World/Moving").size(), 1u);
  EXPECT_EQ(m_record->GetDraws("World/PlanarShadow").size(), 1u);
}

TEST_F(DrawingTest, OnlyTheMovingPartsOfAModelAreDrawnSeparately) {
  auto mill = std::make_shared<ModelMesh>(*makeBox({1, 1, 1}, 5));
  const uint32_t corners = uint32_t(mill->near.indices.size());
  for (ModelVertex& vertex : mill->near.vertices)
    vertex.bone = vertex.normal[1] > 0;  // the top face belongs to a moving bone
  ModelRenderer& renderer = AddModel({0, 0, 8}, mill);
  // One matrix for each of the two bones. The box has six faces of six indices, 36 in all: 30 stay
  // in World/Solid, and the 6 of the top face go to World/Moving.
  renderer.m_Pose.assign(2, identityMatrix());
  Draw();
  EXPECT_EQ(m_record->GetDraws("World/Solid").at(0).count, corners - 6);
  EXPECT_EQ(m_record->GetDraws("World/Moving").at(0).count, 6u);
  // Without a pose nothing moves, so the whole box is solid again.
  renderer.m_Pose.clear();
  Draw();
  EXPECT_EQ(m_record->GetDraws("World/Solid").at(0).count, corners);
  EXPECT_TRUE(m_record->GetDraws("World/Moving").empty());
}

TEST_F(DrawingTest, UpdatesTheShadowMapOnlyWhereStaticModelsChange) {
  ModelRenderer& house = AddModel({0, 0, 8}, makeBox({1, 1, 1}, 5));
  ModelRenderer& boat = AddModel({3, 0, 8}, makeBox({1, 1, 1}, 5));
  boat.m_IsStatic = false;
  const auto shadows = [&] {
    Draw();
    return m_record->GetDraws("World/ShadowMap");
  };
  // The static house is drawn into the map once and kept. The boat is not static, so neither its
  // presence nor its move causes a draw.
  EXPECT_EQ(shadows().size(), 1u);
  EXPECT_EQ(shadows().size(), 0u);
  boat.GetObject().SetPosition({4, 0, 8});
  EXPECT_EQ(shadows().size(), 0u);
  house.GetObject().SetPosition({1, 0, 8});
  const auto again = shadows();
  ASSERT_FALSE(again.empty());
  EXPECT_LT(again[0].scissor.width, 200) << "only a part of the shadow map";
  house.GetObject().Destroy();
  Draw();
  EXPECT_FALSE(m_record->m_calls.empty());
  EXPECT_EQ(m_record->GetDraws("World/Solid").size(), 0u);
}

TEST_F(DrawingTest, DrawsSpriteBatchesLastAndClipped) {
  AddSquare({0, 0, 5}, red(.1f));
  const auto page = Texture::Create("page", 4, 4);
  // Only the counts matter: 12 vertices and 18 indices make three quads.
  const std::vector<SpriteVertex> vertices(12);
  const std::vector<uint32_t> indices(18);
  const SpriteBatch batches[] = {
      {.texture = page, .indexCount = 12},
      {.texture = page,
       .alphaOnly = true,
       .clipped = true,
       .clip = {-.5f, 0, .5f, 1},
       .firstIndex = 12,
       .indexCount = 6},
      {.texture = page, .clipped = true, .clip = {2, 2, 3, 3}, .firstIndex = 12, .indexCount = 6}};
  Drawing::DrawSprites(vertices, indices, batches, 320);
  Draw();
  const auto sprites = m_record->GetDraws("Interface");
  ASSERT_EQ(sprites.size(), 2u) << "the last batch is clipped away";
  // A batch with alphaOnly uses a program of its own, which GetDraws("Interface") finds as well.
  EXPECT_EQ(m_record->m_calls.back().program, "Interface/Mask");
  EXPECT_EQ(sprites[0].count, 12u);
  EXPECT_EQ(sprites[0].scissor.width, 0) << "not clipped";
  // Clip areas range from -1 to 1. On 200 x 100 pixels, x from -.5 to .5 becomes 50 to 150, and y
  // from 0 to 1 becomes 50 to 100.
  const Graphics::Area scissor = sprites[1].scissor;
  EXPECT_EQ((std::vector<int>{scissor.x, scissor.y, scissor.width, scissor.height}),
            (std::vector<int>{50, 50, 100, 50}));
  // The third batch repeats the indices of the second and adds no sprite.
  EXPECT_EQ(Drawing::GetStatistics().sprites, 3);
  Draw();
  EXPECT_TRUE(m_record->GetDraws("Interface").empty());
}

TEST_F(DrawingTest, CamerasDrawInOrderIntoTheirTargets) {
  AddSquare({0, 0, 5}, red(.1f));
  auto& first = Scenes::CreateObject("first").AddComponent<Camera>();
  // Lower orders draw first, so this camera precedes the older one.
  first.m_Order = -1;
  first.m_Target = RenderTarget::Create(50, 50);
  Draw();
  const auto draws = m_record->GetDraws("Plain");
  ASSERT_EQ(draws.size(), 2u);
  EXPECT_EQ(draws[0].target, first.m_Target->GetDrawFramebuffer());
  EXPECT_EQ(draws[1].target, 0u);

  EXPECT_EQ(Camera::GetMain(), nullptr);
  first.m_IsMain = m_camera->m_IsMain = true;
  EXPECT_EQ(Camera::GetMain(), m_camera);
  m_camera->SetEnabled(false);
  EXPECT_EQ(Camera::GetMain(), &first);
}

TEST_F(DrawingTest, TheMainCameraReplacesTheBackgroundOfOtherCameras) {
  auto& background = Scenes::CreateObject("background").AddComponent<Camera>();
  // Sees no layer, so a clear is all that it adds to the count.
  background.m_LayerMask = 0;
  const auto countClears = [&] {
    Draw();
    return std::ranges::count(m_record->m_calls, RecordingGraphics::Call::eClear, &RecordingGraphics::Call::kind);
  };
  EXPECT_EQ(countClears(), 2);
  m_camera->m_IsMain = true;
  EXPECT_EQ(countClears(), 1);
  m_camera->SetEnabled(false);
  EXPECT_EQ(countClears(), 1) << "without a main camera the background is needed";
}

TEST_F(DrawingTest, CamerasConvertBetweenWorldAndScreen) {
  m_camera->GetObject().SetPosition({5, 10, -3});
  m_camera->GetObject().SetRotation(fromEuler(40, 25, 0));
  const Vector3 point(9, 1, 6), pixel = m_camera->WorldToScreen(point);
  EXPECT_NEAR(distance(m_camera->ScreenToWorld(pixel), point), 0, 1e-3f);
  Vector3 ground;
  // ScreenToWorld() needs the depth in pixel.z. A ray has none, so the point is found again where
  // the ray meets the height of 1.
  ASSERT_TRUE(intersectsLevel(m_camera->ScreenToRay(Vector2(pixel)), 1, ground));
  EXPECT_NEAR(distance(ground, point), 0, 1e-2f);

  const Vector3 ahead = m_camera->GetObject().GetForward();
  EXPECT_NEAR(m_camera->WorldToViewport(m_camera->GetObject().GetPosition() + ahead * 7.f).x, .5f, 1e-4f);
  // Plain division by the negative depth would mirror this point to almost the middle of the
  // screen.
  const Vector3 behind =
      m_camera->WorldToViewport(m_camera->GetObject().GetPosition() - ahead * 7.f + Vector3(.1f, 0, 0));
  EXPECT_TRUE(behind.x < -1 || behind.x > 2 || behind.y < -1 || behind.y > 2)
      << "points behind the camera are off-screen";
}

}  // namespace
