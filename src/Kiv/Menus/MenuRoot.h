#pragma once
#include <string>
#include <string_view>

#include "engine/objects/Component.h"

class MenuLayer;
class TexturePageLoader;

// The one object through which the whole interface lives. Absent without an interface: every caller copes with null.
class MenuRoot : public Component {
 public:
  static MenuRoot* Instance();

  // ---- pages ----
  bool StartMenu(const std::string& name, bool forceReEnter = false);
  std::string GetCurrentMenuName() const;  // "" when there is none
  bool IsChangingMenu() const;
  MenuLayer* GetMenuLayer(std::string_view name) const;

  // ---- popups on the current page ----
  MenuLayer* ShowPopup(const std::string& name);
  void QueuePopup(const std::string& name);  // one waits at a time
  bool IsPopupQueued() const;
  bool IsPopupShown(std::string_view name = {}) const;  // any, without a name
  bool RemovePopup(const std::string& name = {});

  TexturePageLoader* GetTexturePages() const;
};
