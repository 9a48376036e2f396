#pragma once
#include <array>
#include <string_view>

#include "Kiv/Menus/MenuLayer.h"

// Scrolls the credits up the screen in an endless loop. The world camera is parked and switched off meanwhile.
class MenuLayerCredits : public MenuLayer {
 public:
  enum MenuAction { eExit = 1600 };
  enum CreditType { eTitle = 0, eHeader = 1, eBody = 2 };

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  struct LineStyle {
    SVGText* m_Template = nullptr;
    float m_Height = 0;  // from this line to the next, in scene units
  };

  void AddAllCredits();
  void AddCredit(std::string_view text, CreditType type);
  float GetStartY() const { return m_BotY + 2 * m_Styles[eTitle].m_Height; }  // just below the screen
  bool OnMenuEvent(int code) override;

  std::array<LineStyle, 3> m_Styles;  // by CreditType
  SVGEntity* m_ScrollRoot = nullptr;
  float m_ContentOffset = 0;  // the y of the next line; in the end the length of the list
  Quaternion m_OldCameraRot{1, 0, 0, 0};
  Vector3 m_OldCameraPos{0};
  float m_OldCameraFov = 1;
};
