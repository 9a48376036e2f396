#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Maths.h"

// One corner of a model: it names its colour in the palette and carries its baked shade.
struct ModelVertex {
  float position[3];
  int8_t normal[3];
  uint8_t sway;     // how far the wind moves it
  uint8_t colour;   // in the palette
  uint8_t shade;    // baked into corners; 255 is open
  uint8_t tone;     // brightness, 128 is the colour as it is
  uint8_t openSky;  // for snow and rain
  uint8_t bone;
  uint8_t unused[3];
};
static_assert(sizeof(ModelVertex) == 24);

struct ModelBone {
  std::string name;
  int parent = -1;
  Vector3 place{0};  // in the model, at rest
};

// Triangles that are drawn or left out together: the body, "", and one range for each thing that can be held in a hand.
struct ModelPart {
  std::string name;
  uint32_t firstIndex = 0, indexCount = 0;
};

// A model as the content compiler writes it and the renderer draws it: near for close views, far for all others.
class ModelMesh {
 public:
  struct Detail {
    std::vector<ModelVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<ModelPart> parts;
  };
  Detail near, far;
  std::vector<ModelBone> bones;
  std::map<std::string, std::vector<Vector3>> marks;  // places by name: where one stands, where smoke rises
  Vector3 low{0}, high{0};                            // corners of the box round it
  float footprintX = 1, footprintZ = 1;
  bool castsShadow = true, twoSided = false;
  bool grounded = false;  // takes the colour of the ground below it

  // Little-endian, checked count by count. Reading gives false for anything that is not a whole mesh file.
  std::string Write() const;
  bool Read(const std::string& bytes);
};

// Things that are held in a hand or on a back hang on bones of their own, whose names end in "Bone", perhaps with a
// number.
bool isPropBone(const std::string& bone);
