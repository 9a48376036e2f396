#pragma once
#include <array>
#include <string>

#include "Kiv/Menus/MenuLayer.h"
#include "core/shell/PlayerProfile.h"
#include "screens/Pages.h"

// The screen with the flags. A tap on a flag switches the language at once; the confirm button returns to the page
// that opened the picker.
class MenuLayerLanguageSelect : public MenuLayer {
 public:
  // The flags' codes are in the order of PlayerProfile::Language.
  enum MenuAction {
    eConfirm = 1801,
    eEnglish = 1810,
    eFrench,
    eItalian,
    eGerman,
    eSpanish,
    ePortugueuse,
    eBrazilian,
    eTurkish,
    eRussian,
    eArabic
  };

  static void SetPreviousMenu(const std::string& name) { m_PreviousMenu = name; }  // where the picker returns to

  ~MenuLayerLanguageSelect() override { m_PreviousMenu = Page::HUD; }
  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  bool OnMenuEvent(int code) override;
  void HighlightCurrentLanguage();

  static inline std::string m_PreviousMenu = Page::HUD;

  SVGEntity *m_SelectionHighlight = nullptr, *m_ConfirmButton = nullptr;
  std::array<SVGEntity*, PlayerProfile::eNotSet> m_LanguageIcons{};  // by language
  bool m_HasAnnouncedLanguage = false;                               // during this visit
};
