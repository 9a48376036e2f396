#pragma once
#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Camera;
class TRWSpriteRenderer;
class TexturePageLoader;

// The services that vector scenes need from the host program. The menu root sets them; without it, scenes still load,
// animate and measure, but draw nothing.
struct SVGHost {
  static SVGHost& Get() {
    static SVGHost s_host;
    return s_host;
  }

  Ref<TRWSpriteRenderer> renderer;
  Ref<TexturePageLoader> texturePages;
  Ref<Camera> camera;
  Vector2 canvasSize{2726, 1536};  // of a screen, in scene units
};
