#include "screens/shared/MenuLayerLanguageSelect.h"

#include <utility>

#include "Kiv/Menus/MenuHost.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"

bool MenuLayerLanguageSelect::Instance() {
  const bool isInstanced = MenuLayer::Instance();
  Bind(m_SelectionHighlight, "SelectionRing");
  Bind(m_ConfirmButton, "Confirm_Null");
  constexpr std::array kFlags{"English_Null",
                              "French_Null",
                              "Italian_Null",
                              "German_Null",
                              "Spanish_Null",
                              "Portuguese_Null",
                              "BrazilianPortuguese_Null",
                              "Turkish_Null",
                              "Russian_Null",
                              "Arabic_Null"};
  static_assert(kFlags.size() == PlayerProfile::eNotSet);
  for (size_t i = 0; i < m_LanguageIcons.size(); i++) Bind(m_LanguageIcons[i], kFlags[i]);
  return isInstanced;
}

void MenuLayerLanguageSelect::EnterPage() {
  MenuLayer::EnterPage();
  m_HasAnnouncedLanguage = false;
  HighlightCurrentLanguage();
}

bool MenuLayerLanguageSelect::ExitPage(eMenuAction action) {
  if (!MenuLayer::ExitPage(action)) return false;
  if (!std::exchange(m_HasAnnouncedLanguage, true))
    EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_LANGUAGE_SELECTED);
  return true;
}

void MenuLayerLanguageSelect::Process() {
  MenuLayer::Process();
  if (!HasFocus()) return;
  MenuHost::Get().holdTouch();
  m_ConfirmButton->SetVisible(PlayerProfile::Instance().GetLanguage() != PlayerProfile::eNotSet);
  HandleMenuEvent();
}

bool MenuLayerLanguageSelect::OnMenuEvent(int code) {
  if (code == eConfirm) {
    // The back key raises this code too. The opening waits for a language, so the picker stays until there is one.
    if (PlayerProfile::Instance().GetLanguage() != PlayerProfile::eNotSet) startPage(m_PreviousMenu);
    return true;
  }
  const int language = code - eEnglish;
  if (language < 0 || language >= PlayerProfile::eNotSet) return false;
  PlayerProfile::Instance().SetLangauge(PlayerProfile::Language(language));
  HighlightCurrentLanguage();
  return true;
}

void MenuLayerLanguageSelect::HighlightCurrentLanguage() {
  const PlayerProfile::Language language = PlayerProfile::Instance().GetLanguage();
  const bool isChosen = language != PlayerProfile::eNotSet;
  m_SelectionHighlight->SetVisible(isChosen);
  if (isChosen) m_SelectionHighlight->SetPosition(m_LanguageIcons[language]->GetWorldPosition());
}
