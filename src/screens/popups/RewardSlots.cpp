/*
 * Fills a row of scene slots from a resource bundle. Bind looks up the nodes of each slot by
 * numbered names and must run before Show, which hands the slots out in order and hides those left
 * over.
 */
#include "screens/popups/RewardSlots.h"

#include <string>
#include <string_view>

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/SVGText.h"
#include "economy/Economy.h"
#include "economy/ResourceBundle.h"
#include "hud/overlay/HarvestItem.h"

void RewardSlots::Bind(const SceneBinder& scene, int count) {
  m_Slots.clear();
  for (int number = 1; number <= count; number++) {
    Slot& slot = m_Slots.emplace_back();
    // The first slot's icon, name and amount nodes carry no number.
    const std::string suffix = number == 1 ? "" : numbered("0#", number);
    scene.Bind(slot.m_Root, numbered("Slot0#_NULL", number));
    scene.Bind(slot.m_Icon, "VAR:Icon" + suffix);
    scene.Bind(slot.m_Name, "VAR:Name" + suffix);
    scene.Bind(slot.m_Amount, "VAR:Amount" + suffix);
    scene.Bind(slot.m_NameBG, numbered("HUD_MedMeterFrame#", number));
    slot.m_Name->SetTextBoxType(SVGTextBox_Fit);
  }
}

size_t RewardSlots::Show(const ResourceBundle& reward) {
  size_t used = 0;
  // Returns the slot's icon, or null when the entry gets no slot.
  const auto fillSlot = [&](std::string_view nameTag, int amount, bool showsAmount) -> SVGImage* {
    // An entry without a tag or a positive amount uses up no slot. Once the row is full the rest
    // is left out: with three slots, two resources and coins leave no room for pearls.
    if (nameTag.empty() || amount <= 0 || used == m_Slots.size()) return nullptr;
    const Slot& slot = m_Slots[used++];
    slot.m_Name->SetTextTag(nameTag);
    slot.m_Amount->SetNumber(amount, SVGTextNumberFormat_Separated);
    slot.m_Amount->SetVisible(showsAmount);
    HarvestItem::RefreshBG(slot.m_Name, slot.m_NameBG);
    return slot.m_Icon;
  };
  // A single unit of a resource hides its number, while coins and pearls show theirs even at 1.
  for (const auto& [id, amount] : reward.m_Resources)
    if (SVGImage* icon = fillSlot(id, amount, amount > 1)) Economy::Instance().SetResourceIcon(*icon, id);
  if (SVGImage* icon = fillSlot("Coins", reward.m_Coins, true)) icon->SetTexture("SVG/PNG/ResourceIcon_Coins.png");
  if (SVGImage* icon = fillSlot("Premium", reward.m_Premium, true))
    icon->SetTexture("SVG/PNG/ResourceIcon_Premium.png");

  for (size_t i = 0; i < m_Slots.size(); i++) m_Slots[i].m_Root->SetVisible(i < used);
  return used;
}
