#include "hud/overlay/BuildingLabel.h"

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/SVGText.h"
#include "hud/overlay/HarvestItem.h"
#include "hud/overlay/OverlayView.h"

void BuildingLabel::Bind(const SceneBinder& scene) {
  scene.Bind(m_Label, "BuildingLabelText");
  scene.Bind(m_BG, "BuildingLabelBG");
  m_Root->SetVisible(false);  // until it is placed
}

void BuildingLabel::Place(const OverlayView& view, bool isWanted) {
  constexpr float kBelowBuilding = 150;  // scene units at full zoom
  const bool isShown = isWanted && view.Sees(m_WorldPos);
  m_Root->SetVisible(isShown);
  if (!isShown) return;
  m_Root->SetPosition(Vector4(view.ToScene(m_WorldPos) + Vector2(0, kBelowBuilding * view.GetZoomScale()), 0, 0));
  m_Root->SetScale(view.GetZoomScale());
}

void BuildingLabel::Refit() {
  m_Label->Touch();
  HarvestItem::RefreshBG(m_Label, m_BG);
  MeasureArea(*m_BG);
}
