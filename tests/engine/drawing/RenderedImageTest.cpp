/*
 * Renders small scenes with OpenGL ES and reads the pixels back. Draw() renders a frame and copies
 * the result into m_pixels; At() then projects a world position with the same camera and returns
 * the colour there. The camera must therefore not move between Draw() and At(). The tests are
 * skipped on a machine where no window can be opened.
 */
#include <gtest/gtest.h>
#include <set>

#include "BuildPaths.h"
#include "engine/app/Window.h"
#include "engine/base/Log.h"
#include "engine/base/Palette.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/TestShapes.h"
#include "engine/drawing/backends/GlesGraphics.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/drawing/materials/Shaders.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/files/Resources.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"

namespace {

// Renders off-screen with the real graphics backend and checks pixels.
class RenderedImageTest : public ::testing::Test {
 protected:
  static constexpr int kSide = 128;

  void SetUp() override {
    Resources::SetFolder(dataFolder());
    std::string error;
    if (!m_window.Open(kSide, kSide, true, true, error)) GTEST_SKIP() << "this machine cannot draw: " << error;
    Drawing::SetSize(kSide, kSide);
    // Needs the GL context that Open() makes current, so it has to come after it.
    Drawing::SetGraphics(std::make_unique<GlesGraphics>());
    m_camera = &Scenes::CreateObject("eye").AddComponent<Camera>();
    m_camera->m_Background = {0, 0, 1, 1};
  }
  // Also runs when SetUp() skipped the test, with m_camera still null. The window is a member and
  // goes later, so the backend is released while its context exists.
  void TearDown() override {
    Scenes::Clear();
    Drawing::SetGraphics(nullptr);
  }

  void LookAt(Vector3 from, Vector3 to) {
    m_camera->GetObject().SetPosition(from);
    m_camera->GetObject().SetRotation(lookRotation(to - from));
  }
  void Draw() {
    Drawing::RenderFrame(true);
    m_pixels = Texture::Create("screen", kSide, kSide, Drawing::ReadPixels(m_camera->m_Target.get()));
  }
  // The colour of the pixel at a world position.
  Colour At(Vector3 position) const {
    const Vector3 pixel = m_camera->WorldToScreen(position);
    return m_pixels->GetPixel(int(pixel.x), int(pixel.y));
  }
  float BrightnessAt(Vector3 position) const {
    const Colour colour = At(position);
    return colour.r + colour.g + colour.b;
  }

  Window m_window;
  Camera* m_camera = nullptr;
  std::shared_ptr<Texture> m_pixels;
};

TEST_F(RenderedImageTest, TheSunLightsOneSideAndCastsShadows) {
  const auto plaster = uint8_t(WorldLight::GetPalette().Find("plaster"));
  const auto add = [&](Vector3 position, Vector3 size) {
    auto& renderer = Scenes::CreateObject("box").AddComponent<ModelRenderer>();
    renderer.GetObject().SetPosition(position);
    renderer.SetModel(makeBox(size, plaster));
  };
  // A box stands on its position, so the top of the ground is at height 0.
  add({0, -1, 0}, {12, 1, 12});  // the ground
  add({0, 0, 0}, {2, 2, 2});
  // The sun has to stand towards -x and -z. Then the side of the box at z = -1 is lit, the one at
  // x = 1 is shaded, and the shadow covers x = 1.7, where it is measured.
  const Vector3 sun = WorldLight::GetAtmosphere().GetSunDirection();
  ASSERT_LT(sun.x, 0);
  ASSERT_LT(sun.z, 0);
  LookAt({4, 9, -9}, {0, 0, 0});
  Draw();
  EXPECT_GT(At({-5, 0, -4}).b, 0) << "the ground is there";
  EXPECT_GT(BrightnessAt({0, 1, -1}), BrightnessAt({1, 1, 0}) * 1.2f) << "the lit side is brighter than the shaded one";
  const Vector3 inShadow = Vector3(1.3f, 0, 0) + Vector3(.4f, 0, 0);
  EXPECT_GT(BrightnessAt({-3, 0, -3}), BrightnessAt(inShadow) * 1.2f) << "the box casts a shadow";
  // This point is far above the view, so GetPixel() returns the nearest pixel at the edge of the
  // image.
  EXPECT_EQ(At({0, 60, 60}).b, 1) << "the background is behind everything";

  // While the camera stands still, frames are accumulated. Edges get smoother and the rest stays the same.
  m_camera->m_Target = RenderTarget::Create(kSide, kSide);
  Draw();
  const float lit = BrightnessAt({0, 1, -1});
  const auto countColours = [&] {
    const auto pixels = Drawing::ReadPixels(m_camera->m_Target.get());
    return std::set(pixels.begin(), pixels.end()).size();
  };
  // Counted after one frame in the new target, before twenty more frames smooth the edges.
  const size_t colours = countColours();
  for (int i = 0; i < 20; i++) Draw();
  EXPECT_NEAR(BrightnessAt({0, 1, -1}), lit, .05f);
  EXPECT_GT(countColours(), colours) << "antialiased edges have intermediate colours";
}

TEST_F(RenderedImageTest, TexturesAreUprightAndFullScreenPassesCopyThem) {
  // Packed with red in the lowest byte and alpha in the highest.
  const uint32_t red = 0xff0000ff, green = 0xff00ff00;
  auto& square = Scenes::CreateObject("square").AddComponent<MeshRenderer>();
  square.m_Mesh = Mesh::Create();
  const Vector3 corners[] = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
  const Vector2 uvs[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  const uint32_t indices[] = {0, 1, 2, 0, 2, 3};
  square.m_Mesh->Set(corners, indices, {}, uvs);
  square.SetSharedMaterial(
      Material::Create("Custom/SpriteShader", Texture::Create("flag", 1, 2, std::vector{red, green})));
  LookAt({0, 0, -3}, {0, 0, 0});
  m_camera->m_Target = RenderTarget::Create(kSide, kSide, true, 4);
  Draw();
  // Heights of -.9 and .9 are far from the middle, where filtering could mix the two rows.
  EXPECT_EQ(At({0, -.9f, 0}), (Colour{1, 0, 0, 1})) << "the first row of pixels is the lowest";
  EXPECT_EQ(At({0, .9f, 0}), (Colour{0, 1, 0, 1}));

  const auto copy = RenderTarget::Create(kSide, kSide, false);
  Drawing::FullScreen(m_camera->m_Target, copy, *Material::Create("Copy"));
  EXPECT_EQ(Drawing::ReadPixels(copy.get()), Drawing::ReadPixels(m_camera->m_Target.get()));
}

TEST_F(RenderedImageTest, EveryShaderCompilesForGpusAndSoftwareRendering) {
  // Static, because the listener has no captures and the test does not remove it at its end.
  static std::string errors;
  setLogListener([](bool isError, std::string_view text) {
    if (isError) errors.append(text).append("\n");
  });
  Shaders::Prepare();
  Drawing::SetGraphics(std::make_unique<GlesGraphics>(true));
  // The new backend has to compile the shaders again. Errors of both rounds end up in the same
  // string.
  Shaders::Prepare();
  EXPECT_EQ(errors, "");
  // An unknown name yields a program too, so a shader that shares this program was not really
  // found.
  for (const char* name : {"World/Solid", "World/Moving", "Interface", "Custom/SpriteShader", "Copy"})
    EXPECT_NE(Shaders::Find(name).GetProgram(), Shaders::Find("there is none").GetProgram()) << name;
}

}  // namespace
