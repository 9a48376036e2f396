#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"
#include "hud/overlay/BubbleSpacing.h"
#include "hud/overlay/FloatingUI.h"

class Building;
class SceneBinder;
class SVGImage;
class SVGPanel;
class SVGText;

// The bubble over a building that has something to collect, or over a load that waits at the store or is carried there.
// A building fills in the content of its own bubble.
struct HarvestItem : FloatingUI {
  enum Owner { eBuilding, eStore, eCarrier };  // what the bubble belongs to
  static constexpr float m_HarvestIconPosY = -21, m_HarvestIconPosYWithNumber = -41;

  void Bind(const SceneBinder& scene);
  void SetIcon(std::string_view path);  // only when it differs
  void RefreshBG();                     // only when the label's text has changed
  // Stretches a background panel to fit a text, or hides it when the text is empty.
  static void RefreshBG(SVGText* label, SVGPanel* bg);

  // Both return true once the bubble has faded out and can be reused.
  bool Animate(float delta, float time);
  bool FadeOutQuickly(float delta);
  bool HandleTap(Vector2 point);

  Ref<Building> m_Building;
  std::shared_ptr<const void> m_StorePendingResources;  // identifies the store's record; null for a building's bubble
  std::string m_PendingID;                              // the key of that record
  SVGText *m_Label = nullptr, *m_Number = nullptr;
  SVGPanel* m_HarvestBG = nullptr;
  SVGImage* m_Icon = nullptr;
  std::string m_CurrentIcon;
  SVGEntity* m_Button = nullptr;
  Bubble m_Bubble;
  Owner m_Owner = eBuilding;
  Vector3 m_WorldPos{0}, m_OwnerPos{0};  // of the bubble's anchor and of its owner
  bool m_Active = false;                 // requested in this frame
  float m_ActiveTimer = 0;               // the fade, from 0 to 1

 private:
  bool Fade(float change);

  std::string m_FittedText;  // what the background was last fitted to
};
