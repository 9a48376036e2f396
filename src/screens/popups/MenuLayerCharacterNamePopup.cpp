/*
 * Edits one villager's name and look. A look that is tried out goes onto the villager at once,
 * while m_ConfirmedLook remembers the one to restore. Confirming moves that memory on, and leaving
 * puts it back on the villager.
 */
#include "screens/popups/MenuLayerCharacterNamePopup.h"

#include <utility>

#include "Kiv/SVG/scene/SVGImage.h"
#include "economy/PeopleManager.h"
#include "engine/input/Input.h"
#include "hud/widgets/Portrait.h"
#include "screens/Pages.h"
#include "services/analytics/AnalyticsEvent.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/characters/CharacterDatabase.h"

// Changes the stored look and, if the villager has an avatar, that as well, so the two agree. An
// empty look is ignored.
static void setLook(PeopleManager::Person& person, const std::string& look) {
  if (look.empty() || look == person.m_CharacterAssetID) return;
  person.m_CharacterAssetID = look;
  if (const Ref<AICharacter>& avatar = person.GetAICharacter()) avatar->SetCharacterAsset(look);
}

void MenuLayerCharacterNamePopup::ShowPopup(PeopleManager::PersonPtr toEdit) {
  s_PersonToEdit = std::move(toEdit);
  showPopup(Popup::CharacterName);
}

bool MenuLayerCharacterNamePopup::Instance() {
  const bool isInstanced = MenuLayerNamePopup::Instance();
  Bind(m_Render, "CharacterRender");
  return isInstanced;
}

void MenuLayerCharacterNamePopup::EnterPage() {
  if (s_PersonToEdit) {
    showPortrait(*m_Render, *s_PersonToEdit);
    // Until something is confirmed, leaving brings back this look.
    m_ConfirmedLook = s_PersonToEdit->m_CharacterAssetID;
  }
  MenuLayerNamePopup::EnterPage();
}

// This does not wait for the exit to finish, because a popup that is removed from under another gets only one call.
bool MenuLayerCharacterNamePopup::ExitPage(eMenuAction action) {
  // The exchange empties the static, so a second call changes nothing. Enter with look A, try B
  // and leave unconfirmed: A returns. Had B been confirmed, setLook would find it already worn.
  if (const auto person = std::exchange(s_PersonToEdit, nullptr)) setLook(*person, m_ConfirmedLook);
  return MenuLayerNamePopup::ExitPage(action);
}

void MenuLayerCharacterNamePopup::Process() {
  // While the player types, a space belongs to the name.
  if (HasFocus() && !IsTyping() && Input::WasKeyPressed("Space")) ChangeCharacterVisuals();
  MenuLayerNamePopup::Process();
}

void MenuLayerCharacterNamePopup::ChangeCharacterVisuals() {
  if (!s_PersonToEdit) return;
  setLook(*s_PersonToEdit, CharacterDatabase::Instance().GetNextCharacterID());
  showPortrait(*m_Render, *s_PersonToEdit);
}

std::string MenuLayerCharacterNamePopup::GetCurrentName() const {
  return s_PersonToEdit ? s_PersonToEdit->Name() : "---";
}

void MenuLayerCharacterNamePopup::WriteName(const std::string& name) {
  if (!s_PersonToEdit) return;
  // Confirming a new look under the same name is not recorded as a renaming.
  if (name != s_PersonToEdit->Name()) Analytics::Instance().RecordEvent(AnalyticsEvent("renamePerson"));
  s_PersonToEdit->SetName(name);
  m_ConfirmedLook = s_PersonToEdit->m_CharacterAssetID;
}
