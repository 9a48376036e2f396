#include "hud/context/MenuLayerHUDContext.h"

#include <algorithm>

#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "hud/MenuLayerSlideOutMenu.h"
#include "hud/overlay/HarvestItem.h"
#include "hud/widgets/Sequences.h"
#include "presentation/camera/CameraController.h"
#include "screens/Pages.h"
#include "world/Building.h"

static bool isOwnCode(int code) {
  using Menu = MenuLayerHUDContext;
  return (code >= Menu::eOption0 && code <= Menu::eOption4) || code == Menu::eOnlyOption;
}

// An event that is still pending was meant for the options that were shown when it was raised. They can also be tapped
// while they slide away.
static void dropPendingEvent() {
  if (isOwnCode(peekMenuEvent())) clearMenuEvent();
}

// These panels show one action of their building. The context menu could change it while they are open.
static bool isOnExclusivePage() { return isOnPage(Page::Upgrade) || isOnPage(Page::Harvest); }

// ---- an option ----

void MenuLayerHUDContext::SVGContextButton::SetIcon(std::string_view icon) {
  m_Root->SetVisible(!icon.empty());
  if (icon.empty() || icon == m_CurrentIcon) return;
  m_CurrentIcon = icon;
  m_Icon->SetTexture(icon);
}

void MenuLayerHUDContext::SVGContextButton::SetEnabled(bool enabled) { m_Icon->SetOpacity(enabled ? 1 : .5f); }
void MenuLayerHUDContext::SVGContextButton::SetLabel(std::string_view tag) { m_Label->SetTextTag(tag); }

// ---- set-up ----

bool MenuLayerHUDContext::Instance() {
  const bool isInstanced = MenuLayerHUDBase::Instance();
  Bind(m_MenuRoot, "ContextMenu_Root_NULL");
  Bind(m_NamePlate, "NamePlate");
  Bind(m_BuildingName, "BuildingName");
  Bind(m_BuildingNameBG, "BuildingNameBG");
  Bind(m_OptionsOffsetNull, "OptionsOffsetNull");
  for (int i = 0; SVGContextButton & option : m_SvgContextButtons) {
    Bind(option.m_Root, numbered("Option#", i));
    Bind(option.m_Icon, numbered("Option#Image", i));
    Bind(option.m_Label, numbered("Option#Label", i++));
    option.SetIcon("");
  }
  m_Player = GetSubAnimationPlayer(0);
  EventManager::Instance().RegisterForEvent({this, &MenuLayerHUDContext::OnLanguageSelect},
                                            GameEvents::GAME_EVENT_LANGUAGE_SELECTED);
  return isInstanced;
}

void MenuLayerHUDContext::EnterPage() {
  MenuLayerHUDBase::EnterPage();
  for (SVGContextButton& option : m_SvgContextButtons) option.SetIcon("");
}

bool MenuLayerHUDContext::ExitPage(eMenuAction action) {
  return MenuLayerHUDBase::ExitPage(action) && m_Player->Finished();
}

bool MenuLayerHUDContext::IsTouchCovered() {
  return MenuLayerHUDBase::IsTouchCovered() || MenuLayerSlideOutMenu::IsTouchOnOpenPanel();
}

SVGEntity* MenuLayerHUDContext::FindContextButton(std::string_view title) const {
  for (const SVGContextButton& option : m_SvgContextButtons)
    if (option.m_Label->GetText() == title) return option.m_Root;
  return nullptr;
}

const Building* MenuLayerHUDContext::GetNamedBuilding() const {
  return m_MenuRoot->IsVisible() ? m_LastRefreshedBuilding.Get() : nullptr;
}

void MenuLayerHUDContext::AddCoveredAreas(Areas& areas) const {
  MenuLayerHUDBase::AddCoveredAreas(areas);
  for (const SVGContextButton& option : m_SvgContextButtons)
    if (option.m_Label->IsShown()) areas.push_back(option.m_Label->GetBounds());
}

// ---- opening and closing ----

void MenuLayerHUDContext::Process() {
  MenuLayerHUDBase::Process();
  const GameWorld* world = GameWorld::GetInstance();
  const Ref<Building> selected = world ? world->GetSelectedBuilding() : Ref<Building>();
  if (!m_Open || selected != m_SelectedBuilding) dropPendingEvent();
  if (m_Player->Finished()) ProcessSelection(selected);
  m_SelectedBuilding = selected;

  if (m_Open && m_SelectedBuilding) {
    RefreshName();
    SetContextButtons(m_SelectedBuilding->GetContextButtons());
  }
  FadeForPopups();
}

void MenuLayerHUDContext::ProcessSelection(const Ref<Building>& selected) {
  if (!selected) {
    m_LastAutoContextBuilding = nullptr;
    if (m_Open)
      Close();
    else
      m_MenuRoot->SetVisible(false);
  } else if (!m_Open) {
    Open(selected);
  } else if (selected != m_SelectedBuilding) {
    m_LastAutoContextBuilding = nullptr;
    Open(selected);
  } else if (isOnExclusivePage()) {
    Close();
  } else {
    HandleMenuActions();
  }
}

// Opens the menu, or runs the building's only action instead when that action asks for it. While the menu may not open,
// this is called again in every frame.
void MenuLayerHUDContext::Open(const Ref<Building>& building) {
  const std::vector<ContextButton> buttons = building->GetContextButtons();
  const bool mayOpen = !isChangingPage() && !isOnExclusivePage();
  const bool isAutomatic =
      building != m_LastAutoContextBuilding && buttons.size() == 1 && buttons.front().m_AutoOpenIfOnlyOption;
  m_LastAutoContextBuilding = building;
  dropPendingEvent();

  m_Open = mayOpen && !isAutomatic;
  m_MenuRoot->SetVisible(m_Open);
  if (m_Open) {
    queueOnce(*m_Player, "Open");
    m_OptionsOffsetNull->SetPositionY(building->GetContextMenuYOffset());
  } else if (mayOpen) {
    building->OnContextButton(buttons.front());
  }
}

void MenuLayerHUDContext::Close() {
  m_Open = false;
  queueOnce(*m_Player, "Close");
}

void MenuLayerHUDContext::HandleMenuActions() {
  const int code = peekMenuEvent();
  if (!isOwnCode(code)) return;
  clearMenuEvent();
  const size_t index = code == eOnlyOption && m_ContextButtons.size() == 1 ? 0 : size_t(code - eOption0);
  if (index >= std::min(m_ContextButtons.size(), m_SvgContextButtons.size())) return;

  if (CanPerform(m_ContextButtons[index])) {
    m_SelectedBuilding->OnContextButton(m_ContextButtons[index]);
    Close();
  } else {
    m_SelectedBuilding->AttemptRepair();
  }
}

bool MenuLayerHUDContext::CanPerform(const ContextButton& button) const {
  return button.m_CanPerformOnDamagedBuilding || !m_SelectedBuilding->IsDestroyed();
}

// ---- contents ----

void MenuLayerHUDContext::RefreshName() {
  Building& building = *m_SelectedBuilding;
  if (m_LastRefreshedBuilding == m_SelectedBuilding && m_LastRefreshedAtLevel == building.GetLevel() &&
      m_LastBuildState == building.GetBuildState())
    return;
  m_LastRefreshedBuilding = m_SelectedBuilding;
  m_LastRefreshedAtLevel = building.GetLevel();
  m_LastBuildState = building.GetBuildState();

  const std::string tag = building.GetNameTag(), name = phrase(tag, "");
  m_BuildingName->SetText(name.empty() ? tag : name);
  HarvestItem::RefreshBG(m_BuildingName, m_BuildingNameBG);
}

void MenuLayerHUDContext::SetContextButtons(std::vector<ContextButton> buttons) {
  m_ContextButtons = std::move(buttons);
  SetOptionsXOffset();
  for (size_t i = 0; i < m_SvgContextButtons.size(); i++) {
    SVGContextButton& option = m_SvgContextButtons[i];
    if (i >= m_ContextButtons.size()) {
      option.SetIcon("");
      option.SetLabel("");
      continue;
    }
    const ContextButton& button = m_ContextButtons[i];
    option.SetEnabled(CanPerform(button) && !button.m_ForceShowGreyedOut);
    option.SetIcon(button.m_Icon);
    option.SetLabel(button.m_Title.empty() ? button.m_ID : button.m_Title);
  }
}

// Centres the row over the building.
void MenuLayerHUDContext::SetOptionsXOffset() {
  constexpr float kOffsetByCount[] = {185, 185, 92.5f, 0, -92.5f, -185};
  if (m_ContextButtons.size() < std::size(kOffsetByCount))
    m_OptionsOffsetNull->SetPositionX(kOffsetByCount[m_ContextButtons.size()]);
}

void MenuLayerHUDContext::FadeForPopups() {
  constexpr float kFadeOutSpeed = 3.5f, kFadeInSpeed = 3;  // opacity a second
  float speed = m_Open ? kFadeInSpeed : 0;
  if (isPopupShown()) speed = -kFadeOutSpeed;
  m_MenuRoot->SetOpacity(clamp01(m_MenuRoot->GetOpacity() + speed * g_PollRate));
}

void MenuLayerHUDContext::LateProcess() {
  MenuLayerHUDBase::LateProcess();
  const CameraController* camera = CameraController::GetInstance();
  if (!m_LastRefreshedBuilding || !camera || !m_MenuRoot->IsVisible()) return;
  const Vector2 position = WorldSpaceToSVGSpace(m_LastRefreshedBuilding->GetPosition(), *camera->GetCamera());
  m_MenuRoot->SetPosition(Vector4(position, 0, 0));
  HideCoveredName();
}

void MenuLayerHUDContext::HideCoveredName() {
  m_PanelAreas.clear();
  AddPanelAreas(m_PanelAreas);
  const auto covers = [plate = m_BuildingNameBG->GetBounds()](const auto& panel) { return panel.Overlaps(plate); };
  const bool isCovered = std::ranges::any_of(m_PanelAreas, covers);
  // A panel that slides away while the menu closes would uncover the name for a moment.
  const bool isClosing = !m_Open || !m_SelectedBuilding;
  if (isCovered || !isClosing) m_NamePlate->SetVisible(!isCovered);
}
