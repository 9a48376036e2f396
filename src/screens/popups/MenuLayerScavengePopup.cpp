#include "screens/popups/MenuLayerScavengePopup.h"

#include <algorithm>

#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/particles/SVGParticleSystem.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "core/framework/debug/Debug.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "hud/overlay/HarvestItem.h"
#include "screens/Pages.h"
#include "villagers/work/ScavengeDatabase.h"

// ---- the line of rewards ----

void MenuLayerScavengePopup::SetData(const ScavengeRewardData& reward, const EconomyLevelData* buildingLevelData) {
  const int xp = buildingLevelData ? Economy::Instance().ConvertTimeToXP(buildingLevelData->m_RemovalTimeSecs) : 1;
  s_Waiting.emplace_back(ResourceBundle(reward.m_Reward, 1), xp);
}

void MenuLayerScavengePopup::SetData(const ResourceBundle& bundleReward) { s_Waiting.emplace_back(bundleReward); }

// The menus queue only one popup, and anybody may take that slot, so the request is repeated until the popup opens.
void MenuLayerScavengePopup::ShowWaitingReward() {
  if (s_Waiting.empty()) return;
  const MenuRoot* menus = MenuRoot::Instance();
  if (!menus || menus->IsPopupQueued() || menus->IsPopupShown()) return;
  std::erase_if(s_Waiting, [](const OwedReward& reward) { return !reward.IsOwed(); });
  if (!s_Waiting.empty()) queuePopup(Popup::Scavenge);
}

// ---- the layer ----

bool MenuLayerScavengePopup::Instance() {
  const bool isInstanced = MenuLayerMessageBox::Instance();
  for (int number = 1; Slot & slot : m_Slots) {
    const std::string suffix = number == 1 ? "" : numbered("0#", number);
    Bind(slot.m_Root, numbered("Slot0#_NULL", number));
    Bind(slot.m_Icon, "VAR:Icon" + suffix);
    Bind(slot.m_Name, "VAR:Name" + suffix);
    Bind(slot.m_Amount, "VAR:Amount" + suffix);
    Bind(slot.m_NameBG, numbered("HUD_MedMeterFrame#", number++));
    slot.m_Name->SetTextBoxType(SVGTextBox_Fit);
  }
  Bind(m_SlotsAlignNull, "SlotsAlignNull");
  m_ParticleSystem = &Scene().Get("VFX_SparkleExplosion_NULL").Create<SVGParticleSystem>();
  return isInstanced;
}

void MenuLayerScavengePopup::EnterPage() {
  MenuLayerMessageBox::EnterPage();
  Kiv::Debug::Assert(!s_Waiting.empty(), "No reward has been set. Did you call SetData?");
  m_Reward = {};
  if (!s_Waiting.empty()) {
    m_Reward = s_Waiting.front();
    s_Waiting.pop_front();
  }
  m_ParticleSystem->LoadSystem("2DVFX/LevelUpExplosion");
  m_ParticleSystem->Trigger();
  ShowReward();
}

bool MenuLayerScavengePopup::ExitPage(eMenuAction action) {
  m_Reward.Pay();  // not only when it is done: a popup whose page goes is asked just once
  return MenuLayerMessageBox::ExitPage(action);
}

// A reward with more entries than there are slots shows its first ones.
void MenuLayerScavengePopup::ShowReward() {
  size_t used = 0;
  // Returns the slot's icon, or null when the entry gets no slot.
  const auto fillSlot = [&](std::string_view nameTag, int amount, bool showsAmount) -> SVGImage* {
    if (nameTag.empty() || amount <= 0 || used == m_Slots.size()) return nullptr;
    const Slot& slot = m_Slots[used++];
    slot.m_Name->SetTextTag(nameTag);
    slot.m_Amount->SetNumber(amount, SVGTextNumberFormat_General);
    slot.m_Amount->SetVisible(showsAmount);
    HarvestItem::RefreshBG(slot.m_Name, slot.m_NameBG);
    return slot.m_Icon;
  };
  const ResourceBundle& bundle = m_Reward.GetBundle();
  for (const auto& [id, amount] : bundle.m_Resources)
    if (SVGImage* icon = fillSlot(id, amount, amount > 1)) Economy::Instance().SetResourceIcon(*icon, id);
  if (SVGImage* icon = fillSlot("Coins", bundle.m_Coins, true)) icon->SetTexture("SVG/PNG/ResourceIcon_Coins.png");
  if (SVGImage* icon = fillSlot("Premium", bundle.m_Premium, true))
    icon->SetTexture("SVG/PNG/ResourceIcon_Premium.png");

  constexpr float kHalfSlotSpacing = 185;
  for (size_t i = 0; i < m_Slots.size(); i++) m_Slots[i].m_Root->SetVisible(i < used);
  m_SlotsAlignNull->SetPositionX(-kHalfSlotSpacing * float(std::max<size_t>(used, 1) - 1));
}

void MenuLayerScavengePopup::Process() {
  MenuLayerMessageBox::Process();
  if (HasFocus()) MenuHost::Get().holdTouch();
  HandleMenuEvent();
}

bool MenuLayerScavengePopup::OnMenuEvent(int code) {
  if (code != eExit) return false;
  m_Reward.Pay();
  removePopup(Popup::Scavenge);
  return true;
}
