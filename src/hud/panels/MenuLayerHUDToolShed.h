#pragma once
#include <string>
#include <vector>

#include "hud/MenuLayerSlideOutMenu.h"

// Lists every tool of the game, owned or not.
class MenuLayerHUDToolShed : public MenuLayerSlideOutMenu {
 public:
  enum MenuAction {
    eExit = 401,
    eDummy = 402  // raised by no button: a whitelist that holds only this blocks them all
  };

  static const std::vector<std::string>& GetReourcesStored() { return m_StoredResources; }
  static void ForceRefresh() { m_ForceRefresh = true; }

  bool Instance() override;
  void EnterPage() override;
  void Process() override;

 private:
  void RefreshItems();
  void OnNewLevel() override { RefreshItems(); }
  bool OnMenuEvent(int code) override;

  static inline std::vector<std::string> m_StoredResources;
  static inline bool m_ForceRefresh = false;
  SVGText* m_Title = nullptr;
  MenuScrollPanel* m_ScrollPanel = nullptr;
};
