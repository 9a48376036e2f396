#include "hud/widgets/ResourceSlot.h"

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "economy/Economy.h"
#include "hud/widgets/Amounts.h"

void ResourceSlot::Bind(const SceneBinder& scene, const std::string& name) {
  scene.Bind(m_Root, name);
  scene.Bind(m_Title, name + "_Title");
  scene.Bind(m_Quantity, name + "_Count");
  scene.Bind(m_Icon, name + "_Icon");
  scene.Bind(m_BG, name + "_BG");
  for (SVGText* text : {m_Title, m_Quantity}) text->SetTextBoxType(SVGTextBox_Fit);
}

void ResourceSlot::ShowResource(const std::string& resourceId, int required) {
  Economy& economy = Economy::Instance();
  SetQuanitiy(required, economy.GetResourceAmount(resourceId));
  m_Title->SetTextTag(resourceId);
  economy.SetResourceIcon(*m_Icon, resourceId);
  m_ResourceID = resourceId;
}

void ResourceSlot::SetQuanitiy(int required, int have) {
  showOwnedOfNeeded(*m_Quantity, have, required);
  SetEnabled(true);
}

void ResourceSlot::SetEnabled(bool enabled) {
  m_Icon->SetVisible(enabled);
  m_Title->SetVisible(enabled);
  m_Quantity->SetVisible(enabled);
  m_BG->SetOpacity(enabled ? .4f : .2f);
  if (!enabled) m_ResourceID.clear();
}
