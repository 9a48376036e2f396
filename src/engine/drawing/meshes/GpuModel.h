#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/base/ColourBytes.h"
#include "engine/drawing/backends/Graphics.h"
#include "engine/drawing/lighting/LimbShadows.h"
#include "engine/drawing/meshes/ModelMesh.h"

class Palette;

// A model's GPU buffers and the index ranges that are drawn from them.
class GpuModel {
 public:
  // The per-instance vertex attributes.
  struct Instance {
    Vector4 rows[3];  // of the model matrix
    float tone = 0, phase = 0, warmth = 0;
    ColourBytes tint;
  };
  static_assert(sizeof(Instance) == 64);

  struct Range {
    uint32_t first = 0, count = 0;
  };
  // A cluster of emissive triangles, at most half a unit wide, that gets one glow sprite.
  struct Glow {
    Vector4 position;  // xyz: position, w: emissive area
    Vector4 colour;    // w: strength
  };
  struct Detail {
    GpuResource vertices, indices, vertexArray;
    Range all, solid, water;             // running water has a shader of its own
    Range rootBone, otherBones;          // `solid`, split by the bone that moves the triangles
    std::map<std::string, Range> props;  // props that a hand can hold, by name
    std::vector<Glow> glows;
  };

  // `instances` is the buffer that will hold the Instance data.
  GpuModel(const ModelMesh& model, const Palette& palette, Graphics::Id instances);

  Detail near, far;
  std::vector<LimbShadows::Limb> limbs;
  bool bends = false;  // a plant that sways in the wind
  Vector3 middle{0};
  float radius = 0;
  uint32_t number = 0;  // serial number in upload order

 private:
  static Detail Upload(const ModelMesh::Detail& detail, const Palette& palette, Graphics::Id instances);
};
