#pragma once
#include <string>

// What screens say to a player who has too few pearls. In a build without a store, they do not mention one.

enum class AnswerOrder { eNoFirst, eYesFirst };

// Asks whether to visit the pearl store. Without a store it only says how pearls are earned.
void offerPearlStore(AnswerOrder order = AnswerOrder::eNoFirst);

// The label of a button that opens the page "IAP": the phrase of `shopTag`, or "More pearls" when that page only
// explains how pearls are earned.
std::string pearlStoreLabel(const char* shopTag);
