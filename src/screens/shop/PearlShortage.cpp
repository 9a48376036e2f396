#include "screens/shop/PearlShortage.h"

#include <utility>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/config/GameConfig.h"
#include "screens/Pages.h"
#include "screens/popups/PopupData.h"
#include "services/purchases/IAPManager.h"

// With purchases switched off, the developer's store takes the place of the platform's.
static bool hasPearlStore() { return !GameConfig::IAP_ENABLED || IAPManager::IsStorePresent(); }

void offerPearlStore(AnswerOrder order) {
  if (!hasPearlStore()) return queueNotice("NotEnoughPremium", "StoreAbsent");
  std::vector<PopupAnswer> answers{{"No"}, {"Yes", [](PopupData&) { startPage(Page::IAP); }, PopupData::kGreenButton}};
  if (order == AnswerOrder::eYesFirst) std::swap(answers[0], answers[1]);
  queueQuestion("NotEnoughPremium", phrase("NotEnoughPremiumPopup"), std::move(answers));
}

std::string pearlStoreLabel(const char* shopTag) { return phrase(hasPearlStore() ? shopTag : "MorePremium"); }
