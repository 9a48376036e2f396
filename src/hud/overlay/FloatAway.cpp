#include "hud/overlay/FloatAway.h"

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/config/GameConfig.h"
#include "economy/Economy.h"
#include "hud/overlay/OverlayView.h"

void FloatAway::Bind(const SceneBinder& scene) {
  scene.Bind(m_Number, "claimNumber");
  scene.Bind(m_Icon, "claimIcon");
  scene.Bind(m_Text, "claimText");
  scene.Bind(m_Highlight, "claimHighlight");
}

void FloatAway::StartText(Vector3 worldPosition, const std::string& text, const Colour& fill, const Colour& outline) {
  Start(worldPosition, false);
  m_Number->SetVisible(false);
  m_Text->SetFillColour(fill);
  m_Text->SetStrokeColour(outline);
  m_Text->SetText(text);
  m_Text->SetPositionY(0);
  MeasureArea(*m_Text);
}

void FloatAway::MoveTextAboveNumber() {
  constexpr float kNumberHeight = 100;  // scene units, with the space around it
  m_Text->SetPositionY(-(m_Text->GetSize().y + kNumberHeight) / 2);
  MeasureArea(*m_Text);
}

void FloatAway::StartIcon(Vector3 worldPosition, const std::string& resource, int amount) {
  Start(worldPosition, true);
  Economy::Instance().SetHUDResourceIcon(*m_Icon, resource);
  m_Number->SetVisible(amount != 0);
  m_Number->SetNumber(amount, SVGTextNumberFormat_Separated);
  MeasureArea(*m_Icon);
}

void FloatAway::Start(Vector3 worldPosition, bool isIcon) {
  m_WorldPos = worldPosition;
  m_ActiveTime = 0;
  m_Icon->SetVisible(isIcon);
  m_Highlight->SetVisible(isIcon);
  m_Text->SetVisible(!isIcon);
  m_Root->SetOpacity(0);  // it may be drawn once before it is placed
}

bool FloatAway::Rise(float delta) {
  m_ActiveTime += delta;
  m_WorldPos.y += GameConfig::FLOAT_AWAY_SPEED * delta;
  m_Root->SetOpacity(clamp01((1 - m_ActiveTime / GameConfig::FLOAT_AWAY_LIFETIME) * 2));
  return m_ActiveTime >= GameConfig::FLOAT_AWAY_LIFETIME;
}

// A text beside a building near the edge would run off the screen or under the build menu, so it moves inwards by as
// much as it extends from its anchor. It still disappears together with its building.
void FloatAway::Place(const OverlayView& view, float leftEdge) {
  constexpr float kMargin = 24;  // scene units
  view.PlaceZoomed(*m_Root, m_WorldPos);
  const SVGEntity::Bounds area = GetArea();
  SVGEntity::Bounds screen = view.GetScreen();
  screen.tl.x = leftEdge;
  const Vector2 half = (area.br - area.tl) / 2.f + kMargin, centre = (area.tl + area.br) / 2.f;
  const Vector2 inwards = glm::clamp(centre, screen.tl + half, screen.br - half) - centre;
  const Vector2 extent = glm::abs(centre - Vector2(m_Root->GetPosition())) + half;
  m_Root->SetPosition(m_Root->GetPosition() + Vector4(glm::clamp(inwards, -extent, extent), 0, 0));
}
