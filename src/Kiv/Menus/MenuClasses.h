#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "core/framework/KIVNode.h"

// The classes that menu lists can name: layers, buttons and scrolling lists. Each subsystem registers its own in one
// list before the menus start.
//
//   MenuClasses::Add<MenuLayerHUD>("MenuLayerHUD");
class MenuClasses {
 public:
  template <class T>
  static void Add(const std::string& name) {
    Add(name, [] { return std::make_unique<T>(); });
  }

  // Creates an instance; returns null when no class has that name or the class is not a Kind.
  template <class Kind>
  static std::unique_ptr<Kind> Make(std::string_view name) {
    std::unique_ptr<KIVNode> made = Make(name);
    Kind* wanted = dynamic_cast<Kind*>(made.get());
    if (wanted) static_cast<void>(made.release());
    return std::unique_ptr<Kind>(wanted);
  }

 private:
  using Maker = std::function<std::unique_ptr<KIVNode>()>;
  static void Add(const std::string& name, Maker maker);
  static std::unique_ptr<KIVNode> Make(std::string_view name);
};

// Registers the classes of the menu framework. Safe to call again.
void addMenuClasses();
