#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/SourceLines.h"
#include "engine/objects/ComponentTypes.h"

// A tree of objects as text, read once and copied as often as wanted. Templates and scenes share one form:
//
//   object Store {                          # components begin with a capital letter, all else with a small one
//     place 0 0 0  yaw=180 scale=1          # position; yaw, pitch, roll in degrees; scale one number or x,y,z
//     tag Player   layer 8   inactive       # one a line
//     MeshRenderer model=Models/Store_1 material=World/Solid
//     BoxCollider size=4,3,4 centre=0,1.5,0
//     object Visit { place 0 0 2  AIVisitMarker }
//     use Prefabs/Effects/Smoke { place 1 3 0 }     # another template as a child, with changes on top
//   }
//
// A file holds one object for a template, any number for a scene.
class ObjectTemplate {
 public:
  // Throws Mistake with file and line for an unknown component, field or word.
  static ObjectTemplate Read(std::string_view text, const std::string& file);

  // Makes the tree below a parent, or as a root.
  SceneObject& Make(SceneObject* parent) const;
  const std::vector<ObjectTemplate>& GetChildren() const { return m_children; }
  const std::string& GetName() const { return m_name; }

 private:
  struct Part {
    const ComponentTypes::Type* type;
    SourceLine line;
  };
  std::string m_name, m_tag;
  int m_layer = -1;  // the parent's
  bool m_active = true;
  Vector3 m_position{0}, m_scale{1};
  Quaternion m_rotation{1, 0, 0, 0};
  std::vector<Part> m_parts;
  std::vector<ObjectTemplate> m_children;
  std::string m_use;  // the template that this is a copy of
};
