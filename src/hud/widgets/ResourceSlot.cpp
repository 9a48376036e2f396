/*
 * Fills one slot of a cost display. ShowResource stores what is needed and switches the slot on,
 * and UpdateQuantity counts the stock afresh at each call, so nothing here notices a change by
 * itself. Bind must run before the other methods.
 */
#include "hud/widgets/ResourceSlot.h"

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "hud/widgets/Amounts.h"

void ResourceSlot::Bind(const SceneBinder& scene, const std::string& name) {
  scene.Bind(m_Root, name);
  scene.Bind(m_Title, name + "_Title");
  scene.Bind(m_Quantity, name + "_Count");
  scene.Bind(m_Icon, name + "_Icon");
  scene.Bind(m_BG, name + "_BG");
  for (SVGText* text : {m_Title, m_Quantity}) text->SetTextBoxType(SVGTextBox_Fit);
}

static int countOwned(const std::string& id) {
  // People are no stock of the economy, so their count comes from the people manager.
  if (id != "People") return Economy::Instance().GetResourceAmount(id);
  return GameWorld::GetInstance()->GetPeopleManager().GetAvailablePeopleCount();
}

void ResourceSlot::ShowResource(const std::string& resourceId, int required) {
  m_ResourceID = resourceId;
  m_Required = required;
  m_Title->SetTextTag(resourceId);
  Economy::Instance().SetResourceIcon(*m_Icon, resourceId);
  SetEnabled(true);
  UpdateQuantity();
}

void ResourceSlot::UpdateQuantity() {
  if (!m_ResourceID.empty()) showOwnedOfNeeded(*m_Quantity, countOwned(m_ResourceID), m_Required);
}

void ResourceSlot::SetEnabled(bool enabled) {
  m_Icon->SetVisible(enabled);
  m_Title->SetVisible(enabled);
  m_Quantity->SetVisible(enabled);
  m_BG->SetOpacity(enabled ? .4f : .2f);
  // Without an ID UpdateQuantity passes over this slot. SetEnabled(true) alone does not bring it
  // back, ShowResource does.
  if (!enabled) m_ResourceID.clear();
}
