#pragma once
#include <array>

#include "Kiv/Menus/MenuLayerQXMenu.h"
#include "core/framework/config/GameConfig.h"
#include "economy/Person.h"

class SVGParticleSystem;

// A grid with one slot for every villager the camp can ever hold: taken, free or locked. Here the player buys a new
// villager for coins, renames one, or pays pearls for a shelter level that unlocks more slots.
class MenuLayerGetPeople : public MenuLayerQXMenu {
 public:
  enum MenuAction {
    eExit = 1501,
    eBuy = 1502,
    ePeople = 1510  // plus the number of the slot
  };

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  struct Slot {
    SVGEntity* m_Root = nullptr;
    SVGImage* m_Icon = nullptr;
    SVGParticleSystem* m_ParticleSystem = nullptr;  // made for the slot's first reveal
    float m_AnimRatio = 1;                          // of the reveal; below 1 while it runs
  };

  void BuildGrid();
  void Refresh(bool animateNewPeople);
  void RefreshBuyButton(int population, int cap);
  void ShowVillager(Slot& slot, Person& person, bool animateNewPeople);
  void RevealAnim(Slot& slot);
  void ProcessReveals();

  bool OnMenuEvent(int code) override;
  void OnSlotPressed(int index);
  void AskToBuy();
  void ProcessPurchase();
  void ConfirmBuy();
  void OfferShelterUpgrade(int villagersToExceed);
  void UpgradeShelterConfirm(int level, int askedPrice);
  static void GoToStorePopup();

  std::array<Slot, GameConfig::POPULATION_CAP> m_Slots;
  SVGEntity *m_BuyCamperLozenge = nullptr, *m_BuyCamperNull = nullptr, *m_BuyCamperCoinIcon = nullptr;
  SVGText *m_BuyCamperPrice = nullptr, *m_BuyCamperLabel = nullptr, *m_Capacity = nullptr, *m_NumCampers = nullptr;
  SVGText* m_UpgradeSheltersCampCapacityLabel = nullptr;

  float m_BuyCamperLabelX = 0;                      // beside the price
  int m_BuyCamperPriceCoins = 10, m_FreeSpace = 1;  // as of the last refresh
  bool m_RefreshNeeded = false;
  float m_RefreshInTime = 0;     // seconds
  bool m_SomeoneBought = false;  // a villager was revealed during this visit
  bool m_AttemptBuy = false;     // a purchase waits for the screen to be ready
};
