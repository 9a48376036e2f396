/*
 * Shows a building's picture with up to four costs, and fades as one unit. SetItem fills the panel
 * while it is hidden, SetPosition moves it, and Process, called every frame, fades it in or out.
 * Bind has to come first, since the other methods use the entities without checking them. Every
 * change of the fade goes through SetFade, which keeps the opacities and the visibility in step.
 */
#include "hud/build/ItemDetails.h"

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/KIVNode.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/TechTree.h"
#include "hud/widgets/Amounts.h"

void ItemDetails::Bind(const SceneBinder& scene) {
  scene.Bind(m_Root, "ItemSelect_NULL");
  scene.Bind(m_Details, "Details_NULL");
  scene.Bind(m_Thumbnail, "ItemThumbnail");
  m_Root->SetShouldFlushText(true);
  std::string frame = "HUD_MedMeterFrame_001";
  // Slots are numbered from 1 in the scene. The number rises only in the third name, so all three
  // names of a slot share it. The backgrounds are told apart by suffix instead: the second slot's
  // ends in "_Copy", the third's in "_Copy_Copy".
  for (int number = 1; ResourceSlot & slot : m_Costs) {
    scene.Bind(slot.m_Icon, numbered("MatsReqIcon0#", number));
    scene.Bind(slot.m_Quantity, numbered("VAR:MatsReq0#", number));
    scene.Bind(slot.m_Title, numbered("Item0#_Title", number++));
    scene.Bind(slot.m_BG, frame);
    for (SVGText* text : {slot.m_Title, slot.m_Quantity}) text->SetTextBoxType(SVGTextBox_Fit);
    frame += "_Copy";
  }
}

void ItemDetails::Hide() { SetFade(0); }

void ItemDetails::SetItem(std::string_view databaseID) {
  Hide();  // the item of the last card may still be fading out
  for (ResourceSlot& slot : m_Costs) slot.SetEnabled(false);
  const TechTree& techs = TechTree::Instance();
  const EconomyLevelData* row =
      EconomyDatabase::Instance().GetEntry(databaseID, techs.GetBuildingPeakLevel(databaseID));
  if (!row) return;
  // The costs can depend on how many of this building there are, so the count picks the tier.
  const EconomyLevelData& tier = row->GetTierData(techs.GetBuildingCount(databaseID));
  tier.LoadBuildingRender(*m_Thumbnail);

  size_t used = 0;
  for (const auto& [id, needed] : tier.m_ResourceCosts) {
    // Costs beyond the last slot are not shown. Slots that are left over stay disabled from the
    // loop above.
    if (used == m_Costs.size()) break;
    ResourceSlot& slot = m_Costs[used++];
    slot.ShowResource(id, needed);
    slot.m_Quantity->SetText(writeAmountOf(Economy::Instance().GetResourceAmount(id), needed, "/"));
  }
  m_Details->SetVisible(used > 0);
}

void ItemDetails::SetPosition(Vector2 position) { m_Root->SetPosition(Vector4(position, 0, 0)); }

void ItemDetails::Process(bool isCardPressed) {
  constexpr float kFadeInSpeed = 4, kFadeOutSpeed = 3;  // opacity a second
  // A full fade in takes 1 / 4 second and a full fade out 1 / 3. SetFade clamps the sum, so a long
  // frame cannot overshoot.
  SetFade(m_Fade + KIVNode::g_PollRate * (isCardPressed ? kFadeInSpeed : -kFadeOutSpeed));
}

void ItemDetails::SetFade(float fade) {
  m_Fade = clamp01(fade);
  m_Root->SetVisible(m_Fade > 0);
  m_Root->SetOpacity(m_Fade);
  m_Thumbnail->SetOpacity(m_Fade);
  m_Details->SetOpacity(m_Fade);
}
