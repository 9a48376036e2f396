#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/shell/GameTable.h"
#include "services/purchases/IAPProductData.h"

// The products that are sold for money.
class IAPDatabase : public GameTable<IAPDatabase> {
 public:
  static constexpr const char* kName = "IAP.Products";

  IAPProductData* GetProductData(std::string_view productId);                     // null for an unknown id
  const std::vector<std::string>& GetProductIds() const { return m_ProductIds; }  // in the order of the store screen

 private:
  void ParseRow(const CSVRow& entry) override;

  std::map<std::string, IAPProductData, std::less<>> m_Products;
  std::vector<std::string> m_ProductIds;
};
