#pragma once
#include <vector>

#include "Kiv/Menus/MenuLayer.h"
#include "Kiv/Menus/PopupDimmer.h"

// The base of all full screens. It fades the entity "Root" under popups, keeps touches away from the world camera while
// it has the focus, and runs a queue of scale pops that let the cards of a screen appear one by one.
class MenuLayerQXMenu : public MenuLayer {
 public:
  bool Instance() override;
  void EnterPage() override;
  void Process() override;
  bool Animate() override;

  // Scales an entity with a cubic ease; times are in seconds. Pops run side by side, but one with `blockQueue` holds
  // back all later ones until it is done. A null entity is ignored.
  void QueueScalePopEntry(SVGEntity* entity, Vector2 startScale, Vector2 endScale, float delay, bool blockQueue,
                          float duration);
  void ClearScalePopEntryQueue();  // leaves every entity at its end scale

 protected:
  virtual bool ScalePopBlocked() { return false; }  // true freezes all pops

  SVGEntity* m_Root = nullptr;  // null when the scene has none
  bool m_PopupsModifyOpacity = true;
  bool m_PartialHideUnderPopups = false;  // the screen is dimmed instead of hidden

 private:
  struct ScalePopItem {
    SVGEntity* m_Entity = nullptr;
    Vector2 m_StartScale{1}, m_EndScale{1};
    float m_DelayLeft = 0, m_TotalTime = .2f, m_ElapsedTime = 0;  // seconds
    bool m_BlockQueue = false, m_Done = false;

    void Advance(float delta);
    void Show(float progress) const;
  };

  void ProcessScalePops();

  std::vector<ScalePopItem> m_ScalePopItems;
  PopupDimmer m_Dimmer;
};
