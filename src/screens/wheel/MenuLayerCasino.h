#pragma once
#include <array>
#include <vector>

#include "Kiv/Menus/MenuLayerQXMenu.h"
#include "economy/OwedReward.h"
#include "screens/wheel/WheelMotion.h"
#include "screens/wheel/WheelPrizes.h"

class SVGParticleSystem;

// The prize wheel. A spin is free once a day, and can be earned with an advert or bought with pearls. The prize is
// chosen when the wheel is filled, belongs to the player from the moment of the spin, and is handed over when it is
// revealed or when the page is left.
class MenuLayerCasino : public MenuLayerQXMenu {
 public:
  using PotentialPrize = ::PotentialPrize;
  enum State { eInitPrizes, eBringingInWheel, eIdle, eSpinning, eRevealingPrize, eRemovingPrize };
  enum MenuAction { eExit = 501, eSpin = 502, eAdvert = 503, eBuy = 504 };
  enum AnimationPlayer { eFlow = 0, eSpinPrompt = 1, eGlow = 2 };

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;
  bool Animate() override;

  State GetState() const { return m_State; }
  const PotentialPrize& GetWonPrize() const { return m_WonPrize; }

 private:
  SVGSubAnimationPlayer& GetPlayer(AnimationPlayer player) { return *GetSubAnimationPlayer(player); }

  bool CanSpin() const;
  bool CanBuySpin() const;
  bool IsAdvertOffered() const;
  void ArrangeButtons();
  void UpdateButtons();
  void ShowNextFreeSpin();
  void ShowSpinPrice();
  bool OnMenuEvent(int code) override;
  void BuySpin();
  void Spin();

  void ProcessState();
  void PopulatePrizes();
  void BringInWheel();
  void ProcessSpinning();
  void ProcessRevealingPrize();
  void ProcessRemovingPrize();

  void ColourWedges();
  void TurnPointer();

  State m_State = eInitPrizes;
  float m_Timer = 0;  // seconds
  std::vector<PotentialPrize> m_Prizes;
  PotentialPrize m_WonPrize;
  OwedReward m_OwedPrize;
  WheelMotion m_Motion;
  bool m_ArrowSnapped = true;

  // By prize index.
  std::array<SVGImage*, kWheelWedges> m_PrizeImages{}, m_Wedges{};
  std::array<SVGText*, kWheelWedges> m_PrizeLabels{};

  SVGEntity *m_Spinner_Null = nullptr, *m_Arrow = nullptr, *m_Popup_Null = nullptr;
  SVGImage* m_WonPrizeImage = nullptr;
  SVGText *m_WonPrizeLabel = nullptr, *m_WonPrizeName = nullptr;
  SVGEntity *m_SpinButton = nullptr, *m_AdvertButton = nullptr, *m_BuySpinButton = nullptr, *m_Exit_Null = nullptr;
  SVGText *m_BuyCostLabel = nullptr, *m_AdvertLabel = nullptr, *m_NextFreeSpin = nullptr;
  SVGParticleSystem* m_ParticleSystem = nullptr;
};
