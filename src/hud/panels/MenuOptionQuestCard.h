#pragma once
#include <memory>
#include <string>

#include "Kiv/Menus/MenuOption.h"
#include "hud/panels/QuestCard.h"

// One row of the quest board's list. It shows the card at its index and slides with it.
class MenuOptionQuestCard : public MenuOption {
 public:
  // A card on the board. It stays there until it has slid out, which may be after the manager has retired its quest.
  struct Data {
    std::shared_ptr<QuestType> m_QuestData;
    std::string m_Blurb;  // drawn once, so that the text does not change while the player reads it
    bool m_ToBeRemoved = false;
    float m_RemovalRatio = 1;  // 0 in its slot, 1 slid out to the right
    float m_YOffsetRatio = 0;  // how far the cards below have closed the gap that it leaves
    float m_YOffset = 0;
  };

  void SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) override;
  void Refresh(int index) override;
  void Process() override;

 private:
  static constexpr float c_DefultPosX = 684.6f, c_OffScreenPoxX = 2082;

  void Place();

  float m_DefaultYPos = 0;
  std::shared_ptr<const Data> m_Data;  // null past the end of the list
  QuestCard m_Card;
};
