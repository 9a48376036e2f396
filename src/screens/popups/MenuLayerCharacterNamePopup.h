#pragma once
#include "economy/Person.h"
#include "screens/popups/MenuLayerNamePopup.h"

// Renames a villager. The space key tries the next look on them, which they keep only when the player confirms.
class MenuLayerCharacterNamePopup : public MenuLayerNamePopup {
 public:
  static constexpr size_t MAX_NAME_LENGTH = 12;

  MenuLayerCharacterNamePopup() : MenuLayerNamePopup(MAX_NAME_LENGTH) {}
  ~MenuLayerCharacterNamePopup() override { s_PersonToEdit = nullptr; }

  static void ShowPopup(PersonPtr toEdit);

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  std::string GetCurrentName() const override;
  void WriteName(const std::string& name) override;
  void ChangeCharacterVisuals();

  static inline PersonPtr s_PersonToEdit;
  SVGImage* m_Render = nullptr;
  std::string m_ConfirmedLook;  // what the villager wears when the popup has gone
};
