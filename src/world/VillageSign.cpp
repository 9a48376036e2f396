/*
 * Keeps the camp's name and hands it to the TavrinSign in the model, which draws it in its own
 * step.
 */
#include "world/VillageSign.h"

#include "screens/popups/MenuLayerCampNamePopup.h"
#include "world/TavrinSign.h"

void VillageSign::SetName(const std::string& name) {
  if (name != m_Name) {
    m_Name = name;
    SaveDataDirty();
  }
  // The text is handed over even when the name is unchanged, because a freshly found sign still
  // holds its default text.
  if (!m_Sign) m_Sign = GetObject().GetComponentInTree<TavrinSign>();
  if (m_Sign) m_Sign->m_DesiredText = m_Name;
}

void VillageSign::OnAssetsReloaded() {
  // The old reference belongs to the replaced model, so it is renewed before SetName writes the
  // name again.
  m_Sign = GetRenderAsset() ? GetRenderAsset()->GetComponentInTree<TavrinSign>() : nullptr;
  SetName(m_Name);
}

void VillageSign::AddContextButtons(std::vector<ContextButton>& buttons) {
  Building::AddContextButtons(buttons);
  buttons.emplace_back("NameCamp", "SVG/PNG/HUDIconContext_Info_White.png").m_Title = "NameCamp";
}

void VillageSign::OnContextButton(const ContextButton& button) {
  Building::OnContextButton(button);
  if (button.m_ID == "NameCamp") MenuLayerCampNamePopup::ShowPopup(this);
}

void VillageSign::Serialize(Json& data) { data.Set("CampName", m_Name); }

void VillageSign::DeSerialize(const Json& data) {
  if (data.IsMissing()) return;
  Building::DeSerialize(data);
  if (data.Has("CampName")) SetName(data["CampName"].AsText());
}
