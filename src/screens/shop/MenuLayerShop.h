#pragma once
#include <cstddef>
#include <string_view>
#include <vector>

#include "Kiv/Menus/MenuLayerQXMenu.h"

// What the pearl store and the coin store share: a grid of cards that pop in one after another, and a page that stays
// until bought pearls have reached their counter.
class MenuLayerShop : public MenuLayerQXMenu {
 public:
  enum MenuAction { eExit = 1101, eIap0 = 1110, eIap5 = 1115 };

  bool ExitPage(eMenuAction action) override;

 protected:
  static constexpr float kPopSeconds = .3f, kSecondsBetweenCards = .05f;

  std::vector<SVGEntity*> FindCards(std::string_view pattern) const;  // numbered from 0, up to the first gap
  static void AddSparkle(SVGEntity& card);
  void QueueCardPop(SVGEntity& card, size_t index, bool blockQueue);
  static bool IsPremiumFlying();
};
