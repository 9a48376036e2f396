#pragma once
#include "Kiv/SVG/sprites/TRWSpriteRenderer.h"
#include "Kiv/SVG/sprites/TexturePageLoader.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/objects/Ref.h"

// What the vector scenes need of the program round them. The menu root fills it in; without one, scenes load, move and
// measure all the same and draw nothing.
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
