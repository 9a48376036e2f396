#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/base/ColourBytes.h"
#include "engine/drawing/materials/Material.h"
#include "engine/drawing/meshes/Mesh.h"

class Camera;
class Graphics;
class RenderTarget;
struct SunView;

// A vertex of an interface quad. The position is in interface units.
struct SpriteVertex {
  Vector2 position, uv;
  ColourBytes colour;
};
// Quads that share texture, clip rectangle and offset. Batches are drawn in order.
struct SpriteBatch {
  std::shared_ptr<Texture> texture;
  bool alphaOnly = false;  // the texture is a mask, as for glyphs
  bool clipped = false;
  Vector4 clip{-1, -1, 1, 1};  // left, bottom, right, top in normalised device coordinates
  Vector2 offset{0};           // added to every vertex
  uint32_t firstIndex = 0, indexCount = 0;
};

struct FrameStatistics {
  int draws = 0, triangles = 0, sprites = 0;
};

// The renderer's front end. A frame draws the cameras in order, then the sprites, then the immediate-mode GUI. Game
// code submits work here; the current Graphics backend executes it.
class Drawing {
 public:
  static Graphics& GetGraphics();
  static void SetGraphics(std::unique_ptr<Graphics> graphics);

  static int GetWidth();  // of the window, pixels
  static int GetHeight();
  static Vector2 GetSize() { return {GetWidth(), GetHeight()}; }
  static void SetSize(int width, int height);

  // Draws a mesh in this frame only, seen by all cameras that draw its layer.
  static void DrawMesh(std::shared_ptr<const Mesh> mesh, const Matrix4& transform,
                       std::shared_ptr<const Material> material, int layer = 0);

  // Submits the interface, which is drawn over all cameras: vertices, six indices per quad, and batches in drawing
  // order. `halfHeight` is half the canvas height in interface units; the origin is the window's centre. RenderFrame
  // draws the sprites submitted before it, and FinishFrame those submitted after it.
  static void DrawSprites(std::span<const SpriteVertex> vertices, std::span<const uint32_t> indices,
                          std::span<const SpriteBatch> batches, float halfHeight);

  // A custom render pass (ground, sea, fog of war), run by every camera that sees its layer. Lower queues draw first.
  struct Pass {
    std::string name;
    int queue = 0, layer = 0;
    std::function<void(Graphics&, const Camera&)> draw;
    // Optional: `prepare` runs before the first camera of a frame, and `drawShadowCasters` draws depth into a shadow
    // map. A static pass promises the same output until WorldLight::InvalidateStatic is called.
    std::function<void(Graphics&)> prepare{};
    std::function<void(Graphics&, const SunView&)> drawShadowCasters{};
    bool isStatic = false;
  };
  static int AddPass(Pass pass);
  static void RemovePass(int id);
  static std::span<const Pass> GetPasses();

  // Draws `source` over all of `target` with a material, whose shader must use post.vert.glsl. A null target means the
  // window.
  static void FullScreen(const std::shared_ptr<RenderTarget>& source, const std::shared_ptr<RenderTarget>& target,
                         const Material& material);

  // Draws all cameras, then the sprites. Draws nothing unless `isFrameWanted`.
  static void RenderFrame(bool isFrameWanted);
  // While this is set, work that is usually spread over several frames is finished at once.
  static void SetTakingScreenshot(bool isTaking);
  static bool IsTakingScreenshot();
  // Draws the sprites submitted since RenderFrame.
  static void FinishFrame();
  // Draws what one camera sees, now.
  static void Render(const Camera& camera);
  static int64_t GetFrameNumber();  // grows with every frame that is drawn
  // The render time of the last frame, without the wait for vsync. 0 when frames are not being timed.
  static float GetFrameTime();  // milliseconds
  static void SetFrameTime(float milliseconds);

  // Reads back the window or a render target, bottom row first, into memory or into a PNG file.
  static std::vector<uint32_t> ReadPixels(const RenderTarget* source = nullptr);
  static bool SavePng(const std::string& path, const RenderTarget* source = nullptr);

  static const FrameStatistics& GetStatistics();  // of the last frame drawn

 private:
  static void RenderCameras();
};
