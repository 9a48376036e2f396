#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/drawing/materials/Material.h"
#include "engine/drawing/meshes/Mesh.h"

class Camera;
class Graphics;
class RenderTarget;
struct SunView;

// A colour as the card takes it, a byte each.
struct ColourBytes {
  uint8_t r = 255, g = 255, b = 255, a = 255;
  ColourBytes() = default;
  ColourBytes(const Colour& c) : r(ToByte(c.r)), g(ToByte(c.g)), b(ToByte(c.b)), a(ToByte(c.a)) {}
  bool operator==(const ColourBytes&) const = default;

 private:
  static uint8_t ToByte(float x) { return uint8_t(x > 0 ? (x < 1 ? x : 1) * 255 + .5f : 0); }
};
// One corner of the interface's quads: place in interface units, place in the texture, colour.
struct SpriteVertex {
  Vector2 position, uv;
  ColourBytes colour;
};
// Quads that share everything but their corners. Batches are drawn in their order.
struct SpriteBatch {
  std::shared_ptr<Texture> texture;
  bool alphaOnly = false;  // the texture is a mask, as for glyphs
  bool clipped = false;
  Vector4 clip{-1, -1, 1, 1};  // left, bottom, right, top; -1 to 1 over the picture
  Vector2 offset{0};           // added to every corner
  uint32_t firstIndex = 0, indexCount = 0;
};

struct FrameStatistics {
  int draws = 0, triangles = 0, sprites = 0;
};

// What is drawn in a frame, in this order: targets and cameras by their order, sprites, immediate drawing. Game code
// says what; one of three machines does it: the graphics card, a recorder for tests, or nobody.
class Drawing {
 public:
  static Graphics& GetGraphics();
  static void SetGraphics(std::unique_ptr<Graphics> graphics);

  static int GetWidth();  // of the window, pixels
  static int GetHeight();
  static void SetSize(int width, int height);

  // Draws a mesh in this frame only, seen by all cameras that draw its layer.
  static void DrawMesh(std::shared_ptr<const Mesh> mesh, const Matrix4& transform, std::shared_ptr<const Material> material,
                       int layer = 0);

  // The interface, over all cameras, in one go: corners, six indices a quad, batches in drawing order. `halfHeight` is
  // half the canvas in interface units; its middle is the middle of the window. They appear with RenderFrame; what
  // comes later in a frame, such as immediate drawing, with FinishFrame.
  static void DrawSprites(std::span<const SpriteVertex> vertices, std::span<const uint32_t> indices,
                          std::span<const SpriteBatch> batches, float halfHeight);

  // Something that draws itself within every camera that sees its layer: ground, sea, closed land. Lower queues first.
  struct Pass {
    std::string name;
    int queue = 0, layer = 0;
    std::function<void(Graphics&, const Camera&)> draw;
    // What follows may be left out: work before the first camera of a frame; throwing shadows, depth only; looking the
    // same until WorldLight::InvalidateStatic is called.
    std::function<void(Graphics&)> prepare{};
    std::function<void(Graphics&, const SunView&)> drawShadowCasters{};
    bool isStatic = false;
  };
  static int AddPass(Pass pass);
  static void RemovePass(int id);
  static std::span<const Pass> GetPasses();

  // Copies one picture over another through a material; no target means the window.
  static void FullScreen(const std::shared_ptr<RenderTarget>& source, const std::shared_ptr<RenderTarget>& target,
                         const Material& material);

  // Draws the frame: all cameras, then the sprites. Draws nothing when no picture is wanted.
  static void RenderFrame(bool isFrameWanted);
  // While this is set, work that is usually spread over several frames is finished at once.
  static void SetTakingScreenshot(bool isTaking);
  static bool IsTakingScreenshot();
  // Draws the sprites that were handed in since.
  static void FinishFrame();
  // Draws what one camera sees, now.
  static void Render(const Camera& camera);
  static int64_t GetFrameNumber();  // grows with every frame that is drawn
  // How long the last picture took to make, waits for the screen left out. 0 when nobody waits for pictures.
  static float GetFrameTime();  // milliseconds
  static void SetFrameTime(float milliseconds);

  // Pixels of the window or of a target, bottom row first, and the same as a PNG file.
  static std::vector<uint32_t> ReadPixels(const RenderTarget* source = nullptr);
  static bool SavePng(const std::string& path, const RenderTarget* source = nullptr);

  static const FrameStatistics& GetStatistics();  // of the last frame drawn

 private:
  static void RenderCameras();
};
