#pragma once
#include <array>
#include <string>
#include <string_view>

#include "Kiv/SVG/scene/SVGEntity.h"

// Replaces every "#" in a name by a number: numbered("Item#_Icon", 2) is "Item2_Icon".
std::string numbered(std::string_view pattern, int number);

// Looks up the entities that a screen works with, by name and by the type of the field that will hold them.
//
// A required entity that is missing is reported, and the field gets a dummy that is never drawn. Screens therefore need
// no null checks, and an error in a scene disables only what uses the missing entity.
class SceneBinder {
 public:
  // Searches `scope` and everything below it.
  explicit SceneBinder(SVGEntity* scope) : m_Scope(scope) {}
  // For a row or card whose parts have the same names in every copy.
  SceneBinder Within(std::string_view name) const { return SceneBinder(&Get(name)); }

  template <class T = SVGEntity>
  T& Get(std::string_view name) const {
    if (T* entity = Find<T>(name)) return *entity;
    ReportMissing(name);
    static T* const s_Dummy = new T;  // never destroyed, since its texture would outlive the renderer
    return *s_Dummy;
  }
  // Null, without a report, for an entity that the scene need not have.
  template <class T = SVGEntity>
  T* Find(std::string_view name) const {
    return m_Scope ? m_Scope->Find<T>(name) : nullptr;
  }

  template <class T>
  void Bind(T*& field, std::string_view name) const {
    field = &Get<T>(name);
  }
  // Numbered entities: Bind(m_Stars, "Star#", 1) binds "Star1", "Star2" and so on.
  template <class T, size_t N>
  void Bind(std::array<T*, N>& fields, std::string_view pattern, int first = 0) const {
    for (T*& field : fields) Bind(field, numbered(pattern, first++));
  }

 private:
  void ReportMissing(std::string_view name) const;

  SVGEntity* m_Scope;
};
