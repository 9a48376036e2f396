#pragma once
#include <string>

// What screens tell a player who is short of pearls. In a build without a store, none of it promises a shop.

enum class AnswerOrder { eNoFirst, eYesFirst };

// Asks whether to visit the pearl store. Without a store it says how pearls are earned, and the player stays put.
void offerPearlStore(AnswerOrder order = AnswerOrder::eNoFirst);

// The label of a button that opens the page "IAP": the phrase of `shopTag`, or "More pearls" when that page only
// explains how pearls are earned.
std::string pearlStoreLabel(const char* shopTag);
