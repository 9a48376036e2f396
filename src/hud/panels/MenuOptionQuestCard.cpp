/*
 * Ties one row of the quest board to the card at its index and moves the row as that card slides.
 * Refresh picks the card; Process then places the row and redraws the quest when it is out of
 * date. The data is shared with the board, so a changed ratio takes effect at the next Process.
 */
#include "hud/panels/MenuOptionQuestCard.h"

#include <cmath>

#include "core/framework/config/GameCheats.h"
#include "hud/panels/MenuLayerHUDQuestBoard.h"

void MenuOptionQuestCard::SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) {
  MenuOption::SetMenuData(layer, svg, element);
  if (!m_SVGEntity) m_SVGEntity = &SceneBinder(nullptr).Get(GetName());  // reports it and gives a dummy
  m_DefaultYPos = m_SVGEntity->GetPosition().y;
  m_Card.SetMenuData(*m_SVGEntity);
}

void MenuOptionQuestCard::Refresh(int index) {
  MenuOption::Refresh(index);
  const MenuLayerHUDQuestBoard::Cards& cards = MenuLayerHUDQuestBoard::GetSortedQuests();
  m_Data = size_t(index) < cards.size() ? cards[size_t(index)] : nullptr;
  if (m_Data) m_Card.SetQuest(m_Data->m_QuestData, m_Data->m_Blurb);
  Place();
}

void MenuOptionQuestCard::Process() {
  MenuOption::Process();
  Place();
  if (!m_Data) return;
  if (m_Card.IsOutOfDate()) m_Card.SetQuest(m_Data->m_QuestData, m_Data->m_Blurb);
  m_Card.UpdateTimer();
}

void MenuOptionQuestCard::Place() {
  m_SVGEntity->SetVisible(m_Data ? SVGVisibility_Inherit : SVGVisibility_Hidden);
  if (!m_Data || GameCheats::SHOW_ALL_QUESTS_AT_BOARD) return;
  // A removal ratio of 0.5 puts the row at x 1383.3, halfway out, and makes it half transparent.
  m_SVGEntity->SetPositionX(std::lerp(c_DefultPosX, c_OffScreenPoxX, m_Data->m_RemovalRatio));
  m_SVGEntity->SetPositionY(m_DefaultYPos + m_Data->m_YOffset);
  m_SVGEntity->SetOpacity(1 - m_Data->m_RemovalRatio);
}
