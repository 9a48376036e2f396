#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "core/framework/KIVNode.h"

// The classes that menu lists can name: layers, buttons and scrolling lists. Each floor adds its own in one visible
// list before the menus start.
//
//   MenuClasses::Add<MenuLayerHUD>("MenuLayerHUD");
class MenuClasses {
 public:
  template <class T>
  static void Add(const std::string& name) {
    Add(name, [] { return std::make_unique<T>(); });
  }

  // A new one; null when no class has that name or when it is of another kind.
  template <class Kind>
  static std::unique_ptr<Kind> Make(std::string_view name) {
    std::unique_ptr<KIVNode> made = Make(name);
    Kind* wanted = dynamic_cast<Kind*>(made.get());
    if (wanted) static_cast<void>(made.release());
    return std::unique_ptr<Kind>(wanted);
  }

  // A screen whose class is missing is left out. Who only wants to look at it gets it as a plain layer.
  static inline bool s_UsePlainLayers = false;

 private:
  using Maker = std::function<std::unique_ptr<KIVNode>()>;
  static void Add(const std::string& name, Maker maker);
  static std::unique_ptr<KIVNode> Make(std::string_view name);
};

// Adds the classes of this floor. Safe to call again.
void addMenuClasses();
