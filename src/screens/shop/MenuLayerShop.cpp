#include "screens/shop/MenuLayerShop.h"

#include "Kiv/SVG/particles/SVGParticleSystem.h"
#include "screens/shared/MenuLayerParticles.h"

std::vector<SVGEntity*> MenuLayerShop::FindCards(std::string_view pattern) const {
  std::vector<SVGEntity*> cards;
  while (SVGEntity* card = Find(numbered(pattern, int(cards.size())))) cards.push_back(card);
  return cards;
}

void MenuLayerShop::AddSparkle(SVGEntity& card) {
  // The anchor keeps the sparkle behind the card's texts.
  SVGParticleSystem& sparkle = SceneBinder(&card).Get("SparkleAnchor").Create<SVGParticleSystem>();
  sparkle.LoadSystem("2DVFX/IAPStoreParticles");
  sparkle.Trigger();
}

void MenuLayerShop::QueueCardPop(SVGEntity& card, size_t index, bool blockQueue) {
  constexpr float kFirstDelay = .1f;
  QueueScalePopEntry(&card, Vector2(0), Vector2(card.GetScale()), kFirstDelay + kSecondsBetweenCards * float(index),
                     blockQueue, kPopSeconds);
}

bool MenuLayerShop::IsPremiumFlying() {
  const MenuLayerParticles* particles = MenuLayerParticles::GetInstance();
  return particles && particles->GetPendingPremium() > 0;
}

// Pearls stand still under a popup, so waiting for them there would never end. They land on the next page instead.
bool MenuLayerShop::ExitPage(eMenuAction action) {
  return MenuLayerQXMenu::ExitPage(action) && (!IsPremiumFlying() || isPopupShown());
}
