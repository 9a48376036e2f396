#pragma once
#include "world/Building.h"

class TavrinSign;

// Shows the camp's name, which the player can change.
class VillageSign : public Building {
 public:
  void AddContextButtons(std::vector<ContextButton>& buttons) override;
  void OnContextButton(const ContextButton& button) override;
  void OnAssetsReloaded() override;
  using Building::Serialize;
  void Serialize(Json& data) override;
  void DeSerialize(const Json& data) override;

  const std::string& Name() const { return m_Name; }
  void SetName(const std::string& name);

 private:
  Ref<TavrinSign> m_Sign;  // part of the model, so it is replaced with the model
  std::string m_Name = "TAVRIN";
};
