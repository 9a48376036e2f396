#pragma once
#include "Kiv/Menus/MenuLayerQXMenu.h"

class SVGParticleSystem;

// Lists all achievements and lets the player claim their stars. The rows show the counts of the moment at which the
// page opened, or of the last claim.
class MenuLayerHUDAchievements : public MenuLayerQXMenu {
 public:
  enum MenuAction { eExit = 1501, eClaim0 = 1510, eClaim1, eClaim2, eClaim3, eClaim4 };  // claims by list slot

  bool Instance() override;
  bool Initialize() override;
  void EnterPage() override;
  void Process() override;
  void Close();

 private:
  bool OnMenuEvent(int code) override;
  void ScrollToClaim();  // glides to the first star that the player can claim, which may be far down the list
  void Claim(int slot);
  void Celebrate(int slot, int star);

  MenuScrollPanel* m_ScrollPanel = nullptr;
  SVGParticleSystem* m_ParticleSystem = nullptr;
};
