#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <unordered_map>

#include "engine/base/SourceLines.h"
#include "engine/objects/SceneObject.h"

// The fields that scenes and templates may set on a component, each under the name that stands in the text.
//
//   static void Describe(ComponentFields<FogOfWar>& fields) { fields.Add("m_UnlockXPLevel",
//   &FogOfWar::m_UnlockXPLevel); }
//
// Fields may be bool (0 or 1), int, float, std::string, Vector2, Vector3, Colour (as numbers or #RRGGBB) or an enum (as
// a number). Parts take commas: m_Size=3,2; one number alone stands for all of them. A component that needs more than
// fields takes its whole line: `void ReadSource(const SourceLine&)`. Derived types have the fields of their base; one
// that adds its own begins with fields.Include<Base>().
using FieldSetter = std::function<void(Component&, const std::string& value, const SourceLine& line)>;

void readField(const std::string& value, const SourceLine& line, bool& field);
void readField(const std::string& value, const SourceLine& line, int& field);
void readField(const std::string& value, const SourceLine& line, float& field);
void readField(const std::string& value, const SourceLine& line, std::string& field);
void readField(const std::string& value, const SourceLine& line, Vector2& field);
void readField(const std::string& value, const SourceLine& line, Vector3& field);
void readField(const std::string& value, const SourceLine& line, Colour& field);

template <class T>
class ComponentFields {
 public:
  explicit ComponentFields(std::unordered_map<std::string, FieldSetter>& setters) : m_setters(setters) {}

  template <class Owner, class Field>
  ComponentFields& Add(const std::string& name, Field Owner::*field) {
    static_assert(std::is_base_of_v<Owner, T>);
    m_setters[name] = [field](Component& component, const std::string& value, const SourceLine& line) {
      auto& owner = static_cast<T&>(component);
      if constexpr (std::is_enum_v<Field>) {
        int number = 0;
        readField(value, line, number);
        owner.*field = Field(number);
      } else {
        readField(value, line, owner.*field);
      }
    };
    return *this;
  }
  // Those of a type that T derives from.
  template <class Owner>
  ComponentFields& Include() {
    static_assert(std::is_base_of_v<Owner, T>);
    ComponentFields<Owner> fields(m_setters);
    Owner::Describe(fields);
    return *this;
  }

 private:
  std::unordered_map<std::string, FieldSetter>& m_setters;
};

// The component types that scene and template files can name. Each subsystem registers its own in one list at start-up.
class ComponentTypes {
 public:
  struct Type {
    std::function<std::unique_ptr<Component>()> make;
    std::function<bool(const Component&)> isOne;  // tests for exactly this type
    ComponentHooks hooks;
    std::unordered_map<std::string, FieldSetter> fields;
    std::function<void(Component&, const SourceLine&)> readSource;
  };

  template <class T>
  static void Add(const std::string& name) {
    Type type;
    type.make = [] { return std::make_unique<T>(); };
    type.isOne = [](const Component& component) { return typeid(component) == typeid(T); };
    type.hooks = ComponentHooks::Of<T>();
    if constexpr (requires { &T::Describe; }) Describe(&T::Describe, type);
    if constexpr (requires(T & component, const SourceLine& line) { component.ReadSource(line); })
      type.readSource = [](Component& component, const SourceLine& line) {
        static_cast<T&>(component).ReadSource(line);
      };
    Add(name, std::move(type));
  }
  static void Add(const std::string& name, Type type);
  static const Type* Find(std::string_view name);

 private:
  // The fields may be those of a type that T derives from.
  template <class Described>
  static void Describe(void (*describe)(ComponentFields<Described>&), Type& type) {
    ComponentFields<Described> fields(type.fields);
    describe(fields);
  }
};

// Adds every component of the engine. Safe to call again.
void addEngineComponents();
