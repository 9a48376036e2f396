#pragma once
#include <cstddef>
#include <vector>

class ResourceBundle;
class SceneBinder;
class SVGEntity;
class SVGImage;
class SVGPanel;
class SVGText;

// The row in which a popup shows what a reward holds: an icon, a name and an amount for each entry.
class RewardSlots {
 public:
  static constexpr float kHalfSpacing = 185;  // scene units by which the row moves for each slot to stay centred

  void Bind(const SceneBinder& scene, int count);
  size_t GetCount() const { return m_Slots.size(); }

  // Shows resources, then coins, then pearls, as far as there are slots. Returns the number of slots used.
  size_t Show(const ResourceBundle& reward);

 private:
  struct Slot {
    SVGEntity* m_Root = nullptr;
    SVGImage* m_Icon = nullptr;
    SVGText *m_Name = nullptr, *m_Amount = nullptr;
    SVGPanel* m_NameBG = nullptr;
  };
  std::vector<Slot> m_Slots;
};
