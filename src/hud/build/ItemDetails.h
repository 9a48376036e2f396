#pragma once
#include <array>
#include <string_view>

#include "engine/base/Maths.h"
#include "hud/widgets/ResourceSlot.h"

// The panel that follows the finger while a card of the build menu is pressed. It shows the building and the materials
// that it needs.
class ItemDetails {
 public:
  void Bind(const SceneBinder& scene);
  void Hide();  // at once
  void SetItem(std::string_view databaseID);
  void SetPosition(Vector2 position);
  void Process(bool isCardPressed);  // fades in or out

 private:
  void SetFade(float fade);

  SVGEntity *m_Root = nullptr, *m_Details = nullptr;
  SVGImage* m_Thumbnail = nullptr;
  std::array<ResourceSlot, 4> m_Costs;
  float m_Fade = 0;
};
