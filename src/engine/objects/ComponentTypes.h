#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <unordered_map>

#include "engine/base/SourceLines.h"
#include "engine/objects/SceneObject.h"

// Lists the fields of a component that scene and template files can set, with their names in these files:
//
//   static void Describe(ComponentFields<FogOfWar>& fields) {
//     fields.Add("m_UnlockXPLevel", &FogOfWar::m_UnlockXPLevel);
//   }
//
// A field can be a bool (0 or 1), int, float, std::string, Vector2, Vector3, Colour (numbers or #RRGGBB) or an enum (a
// number). The parts of a vector are separated by commas, as in m_Size=3,2, and a single number sets all of them.
//
// A component that needs more than fields has a method `void ReadSource(const SourceLine&)`, which receives the whole
// line. Derived types inherit Describe; one that adds fields of its own begins with fields.Include<Base>().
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
  ComponentFields& Add(const std::string& name, Field Owner::* field) {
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
  // Adds the fields of a base class of T.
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
    if constexpr (requires(T& component, const SourceLine& line) { component.ReadSource(line); })
      type.readSource = [](Component& component, const SourceLine& line) {
        static_cast<T&>(component).ReadSource(line);
      };
    Add(name, std::move(type));
  }
  static void Add(const std::string& name, Type type);
  static const Type* Find(std::string_view name);

 private:
  // `Described` is the component's type, or the base class from which it inherits Describe.
  template <class Described>
  static void Describe(void (*describe)(ComponentFields<Described>&), Type& type) {
    ComponentFields<Described> fields(type.fields);
    describe(fields);
  }
};

// Registers the engine's component types. It may be called more than once.
void addEngineComponents();
