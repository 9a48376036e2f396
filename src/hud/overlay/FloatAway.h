#pragma once
#include <string>

#include "engine/base/Maths.h"
#include "hud/overlay/FloatingUI.h"

class OverlayView;
class SceneBinder;
class SVGImage;
class SVGText;

// A text, or a resource icon with an amount, that rises from a point of the world and fades.
struct FloatAway : FloatingUI {
  void Bind(const SceneBinder& scene);
  void StartText(Vector3 worldPosition, const std::string& text, const Colour& fill, const Colour& outline);
  // After StartText: keeps the text clear of the experience that may rise from the same position.
  void MoveTextAboveNumber();
  void StartIcon(Vector3 worldPosition, const std::string& resource, int amount);
  bool Rise(float delta);  // true once it has faded out
  // Moves it to its point of the world. The island is visible to the right of `leftEdge`, in scene units.
  void Place(const OverlayView& view, float leftEdge);

  Vector3 m_WorldPos{0};

 private:
  void Start(Vector3 worldPosition, bool isIcon);

  SVGText *m_Number = nullptr, *m_Text = nullptr;
  SVGImage* m_Icon = nullptr;
  SVGEntity* m_Highlight = nullptr;
  float m_ActiveTime = 0;  // seconds
};
