#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/drawing/backends/Graphics.h"
#include "engine/drawing/lighting/LimbShadows.h"
#include "engine/drawing/meshes/ModelMesh.h"

class Palette;

// A model on the graphics card.
class GpuModel {
 public:
  // What differs from copy to copy, as the shaders read it.
  struct Instance {
    Vector4 rows[3];  // of its matrix
    float tone = 0, phase = 0, warmth = 0;
    uint8_t tint[4] = {255, 255, 255, 255};
  };
  static_assert(sizeof(Instance) == 64);

  struct Range {
    uint32_t first = 0, count = 0;
  };
  // A spot that shines, half a unit wide at most.
  struct Glow {
    Vector4 place;   // and the area that shines
    Vector4 colour;  // and the strength
  };
  struct Detail {
    GpuResource vertices, indices, vertexArray;
    Range all, dry, water;              // running water has a shader of its own
    Range fixed, turning;               // what is dry: on the first bone, and on all others
    std::map<std::string, Range> held;  // things in a hand or on a back
    std::vector<Glow> glows;
  };

  // `copies` is the buffer in which the copies will be told.
  GpuModel(const ModelMesh& model, const Palette& palette, Graphics::Id instances);

  Detail near, far;
  std::vector<LimbShadows::Limb> limbs;
  bool bends = false;  // the wind moves much of it: a plant
  Vector3 middle{0};
  float radius = 0;
  uint32_t number = 0;  // in the order in which models were first seen

 private:
  static Detail Upload(const ModelMesh::Detail& detail, const Palette& palette, Graphics::Id instances);
};
