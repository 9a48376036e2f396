/*
 * Turns numbers into texts and colours that tell whether the player has enough. The functions that
 * show a price or a need write the text and then leave the colours to tintByAffordability.
 */
#include "hud/widgets/Amounts.h"

#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/config/GameConfig.h"
#include "economy/Economy.h"
#include "screens/shop/PearlShortage.h"

std::string writeAmount(int amount) { return SVGText::FormatNumber(amount, SVGTextNumberFormat_Separated); }

std::string writeAmountOf(int amount, int total, const char* slash) {
  return writeAmount(amount) + slash + writeAmount(total);
}

// Fill and outline are changed together, so a reused text keeps no outline from its former state.
void tintByAffordability(SVGText& text, bool isAffordable) {
  text.SetFillColour(isAffordable ? GameConfig::COLOR_OK : GameConfig::COLOR_WARNING);
  text.SetStrokeColour(isAffordable ? kDarkOutline : kLightOutline);
}

void showPrice(SVGText& text, int price, int owned) {
  text.SetNumber(price, SVGTextNumberFormat_Separated);
  tintByAffordability(text, owned >= price);
}

void showOwnedOfNeeded(SVGText& text, int owned, int needed) {
  text.SetText(writeAmountOf(owned, needed));
  tintByAffordability(text, owned >= needed);
}

void showDuration(SVGText& text, int seconds) { text.SetNumber(seconds, SVGTextNumberFormat_dD_hH_mM_sS_Longest2); }

std::string payWithPremiumLabel(int price) {
  // An exact balance is enough: at a price of 50, a player with 50 pearls sees the price, and one
  // with 49 the store label.
  if (Economy::Instance().Premium() < price) return pearlStoreLabel("GoToStore");
  return phraseWith("ExchangeForPremium", {writeAmount(price)});
}
