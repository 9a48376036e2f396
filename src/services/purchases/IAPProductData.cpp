/*
 * Gives a product's price and texts from the attached StoreProduct, or from its own table values
 * while m_Product is null.
 */
#include "services/purchases/IAPProductData.h"

#include <string_view>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "engine/base/Text.h"
#include "engine/services/OutsideServices.h"

// Stores append the name of the game in brackets.
static std::string withoutBrackets(std::string_view text) {
  // Cuts at the first bracket, so "Pearls (Game)" becomes "Pearls"; a text without ")" is only
  // trimmed.
  if (text.find(')') != text.npos) text = text.substr(0, text.find('('));
  return std::string(trim(text));
}

const std::string& IAPProductData::GetPrice() const { return m_Product ? m_Product->localisedPrice : m_Price; }

std::string IAPProductData::GetTitle() const {
  return m_Product ? withoutBrackets(m_Product->title) : phrase(m_ProductId, "");
}

std::string IAPProductData::GetDescription() const {
  return m_Product ? withoutBrackets(m_Product->description) : phrase(m_ProductId + "_Desc", "");
}
