#pragma once
#include <vector>

#include "hud/MenuLayerSlideOutMenu.h"
#include "hud/panels/MenuOptionCampStatRow.h"
#include "hud/panels/MenuOptionPeopleStatusRow.h"

// A panel with two tabs: the camp's wellbeing and statistics, and the list of villagers. While it is open the camera
// keeps the camp fire, the shelter or a chosen villager in view beside it.
class MenuLayerHUDCampStatus : public MenuLayerSlideOutMenu {
 public:
  enum Tab { eCamp = 0, ePeople = 1 };
  enum MenuAction {
    eExit = 1601,
    ePeopleTab = 1602,
    eCampTab = 1603,
    eFollowPerson0 = 1610,  // plus the row's slot in the recycling list
    eRenamePerson0 = 1620,  // plus the row's slot in the recycling list
    eAddSettler = 1630
  };

  ~MenuLayerHUDCampStatus() override;

  static void OpenMenu(Tab defaultTab);  // only switches the tab when the panel is open already
  static Tab GetOpenedTab() { return s_DefaultTab; }
  Tab GetCurrentTab() const { return m_Tab; }
  const Ref<AICharacter>& GetCurrentFollowCharacter() const { return m_FollowPerson; }

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  void SetTab(Tab tab, bool forceRefresh);
  void PlayTabSequence(Tab tab, float rate);
  void ShowWellBeing();
  void PopulateStatsScroller();
  void PopulatePeopleScroller();
  void AddChatter();

  void SteerCamera();
  bool OnMenuEvent(int code) override;
  PersonPtr GetPersonInSlot(int slot) const;  // null when that row shows nobody

  static inline Tab s_DefaultTab = eCamp;  // from OpenMenu until the exit
  Tab m_Tab = eCamp;
  Ref<AICharacter> m_FollowPerson;

  SVGText* m_WellBeingNumber = nullptr;
  SVGImage* m_WellBeingImage = nullptr;
  SVGEntity *m_CampStatsRoot = nullptr, *m_StatsScrollRoot = nullptr;
  SVGEntity *m_PeopleStatusRoot = nullptr, *m_PeopleScrollRoot = nullptr, *m_PeopleMenuBottom = nullptr;
  SVGEntity* m_NoShelterNote = nullptr;  // in place of the button that invites villagers
  MenuScrollPanel *m_StatsScrollPanel = nullptr, *m_PeopleScrollPanel = nullptr;
  std::vector<MenuOptionCampStatRow::RowData> m_StatsScrollData;
  std::vector<MenuOptionPeopleStatusRow::RowData> m_PeopleScrollData;
};
