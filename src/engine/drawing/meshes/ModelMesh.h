#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Maths.h"

// A model's vertex, with a palette index and baked ambient occlusion.
struct ModelVertex {
  float position[3];
  int8_t normal[3];
  int8_t sway;            // how far the wind moves it; 127 is furthest
  uint8_t colour;         // palette index
  uint8_t shade;          // ambient occlusion; 255 is unoccluded
  uint8_t tone;           // brightness; 128 is neutral
  uint8_t skyVisibility;  // for snow and rain; 255 is unoccluded
  uint8_t bone;
  uint8_t unused[3];
};
static_assert(sizeof(ModelVertex) == 24);

struct ModelBone {
  std::string name;
  int parent = -1;
  Vector3 position{0};  // model-space position in the rest pose
};

// An index range that is shown or hidden as a whole: the body, whose name is "", or a prop.
struct ModelPart {
  std::string name;
  uint32_t firstIndex = 0, indexCount = 0;
};

// A compiled model with two levels of detail, `near` and `far`.
class ModelMesh {
 public:
  struct Detail {
    std::vector<ModelVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<ModelPart> parts;
  };
  Detail near, far;
  std::vector<ModelBone> bones;
  std::map<std::string, std::vector<Vector3>> anchors;  // named points (`mark` in recipes), such as where smoke rises
  Vector3 low{0}, high{0};                              // bounding box
  float footprintX = 1, footprintZ = 1;
  bool castsShadow = true, twoSided = false;
  bool grounded = false;  // takes the colour of the ground below it

  // The file is little-endian. Read validates every count and returns false for a truncated or foreign file.
  std::string Write() const;
  bool Read(const std::string& bytes);
};

// Props that are carried in a hand or on the back have their own bones, whose names end in "Bone" and an optional
// number.
bool isPropBone(const std::string& bone);
