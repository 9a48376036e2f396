#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/SourceLines.h"
#include "engine/objects/ComponentTypes.h"

// A tree of scene objects, parsed from text, that can be instantiated any number of times. Templates (content/Prefabs)
// and scenes (content/Scenes) use the same format, in files with the extension ".objects":
//
//   object Store {
//     place 0 0 2 yaw=180 scale=1           # yaw, pitch, roll in degrees; scale is one number or x,y,z
//     tag Player
//     layer 8                               # default: the parent's layer
//     inactive
//     ModelRenderer model=Models/Store_1 material=World/Solid
//     BoxCollider m_Size=4,3,4 m_Centre=0,1.5,0
//     Camera off m_Far=260                  # a component that is not enabled
//     object Visit {
//       place 0 0 2
//       AIVisitMarker
//     }
//     use Prefabs/Effects/Smoke { place 1 3 0 }
//   }
//
// Component names begin with a capital letter and keywords with a small one. `use` inserts an instance of another
// template, and a second word renames it. The block after it changes the instance: a component that it already has gets
// the new values, and any other component is added.
//
// A template file contains one object, and a scene file any number of them.
class ObjectTemplate {
 public:
  // Both throw SourceError with file and line for an unknown component, field or word.
  static ObjectTemplate Read(std::string_view text, const std::string& file);
  static std::vector<ObjectTemplate> ReadScene(std::string_view text, const std::string& file);

  // Instantiates the tree under a parent or as a root, at the template's position or at another local position.
  SceneObject& Make(SceneObject* parent) const;
  SceneObject& MakeAt(SceneObject* parent, Vector3 position, const Quaternion& rotation) const;
  const std::vector<ObjectTemplate>& GetChildren() const { return m_children; }
  const std::string& GetName() const { return m_name; }

  // Instantiation in stages, for scenes that load over several frames: first each object without its children, then,
  // once the whole tree exists, the creation callbacks of its components.
  struct NewComponent {
    Component* component;
    ComponentHooks hooks;
  };
  SceneObject& MakeAlone(SceneObject* parent, std::vector<NewComponent>& components) const;
  static void CallOnCreate(const std::vector<NewComponent>& components);

 private:
  struct Part {
    const ComponentTypes::Type* type;
    SourceLine line;
    void Check() const;
    void SetFields(Component& component) const;
    void Apply(Component& component) const;
  };
  explicit ObjectTemplate(const SourceLine& source);
  void ReadLine(const SourceLine& line);
  void ReadTransform(const SourceLine& line);
  SceneObject& MakeTree(SceneObject* parent, std::vector<NewComponent>& components) const;
  SceneObject* MakeUsed(SceneObject* parent, std::vector<NewComponent>& components) const;

  SourceLine m_where;  // only the file and line number, for error messages
  std::string m_name, m_use;
  std::optional<std::string> m_tag;
  std::optional<int> m_layer;
  bool m_active = true;
  std::optional<Vector3> m_position, m_scale;
  std::optional<Quaternion> m_rotation;
  std::vector<Part> m_parts;
  std::vector<ObjectTemplate> m_children;
};
