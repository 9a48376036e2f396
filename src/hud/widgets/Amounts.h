#pragma once
#include <string>

#include "engine/base/Maths.h"

class SVGText;

// Red is hard to read within a dark outline, so red texts on a dark ground have the light one.
inline constexpr Colour kDarkOutline{.17f, .09f, .05f, 1}, kLightOutline{1, .97f, .9f, 1};

// Shows amounts in the same way on all screens: in green when the player has enough, else in the warning colour.

std::string writeAmount(int amount);                                          // "1,200"
std::string writeAmountOf(int amount, int total, const char* slash = " / ");  // "1,200 / 3,000"
void tintByAffordability(SVGText& text, bool isAffordable);
void showPrice(SVGText& text, int price, int owned);           // "1,200"
void showOwnedOfNeeded(SVGText& text, int owned, int needed);  // "3 / 5"
void showDuration(SVGText& text, int seconds);                 // the two largest units: "2h 30m"
// The label of a button that pays in pearls: the price, or "to the store" when the player has too few.
std::string payWithPremiumLabel(int price);
