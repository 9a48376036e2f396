#pragma once
#include "screens/popups/MenuLayerNamePopup.h"

class VillageSign;

// Renames the camp. The name is written on its sign in upper case.
class MenuLayerCampNamePopup : public MenuLayerNamePopup {
 public:
  static constexpr size_t MAX_NAME_LENGTH = 15;

  MenuLayerCampNamePopup() : MenuLayerNamePopup(MAX_NAME_LENGTH) {}

  static void ShowPopup(const Ref<VillageSign>& toEdit);  // does nothing while another popup is shown or queued

  bool ExitPage(eMenuAction action) override;

 private:
  std::string GetCurrentName() const override;
  void WriteName(const std::string& name) override;

  static Ref<VillageSign> s_Building;
};
