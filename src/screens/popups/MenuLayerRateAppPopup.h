#pragma once
#include <array>

#include "Kiv/Menus/MenuLayerMessageBox.h"

// Asks for one to five stars. Four or five lead on to an invitation to rate the game in its store; fewer end the matter
// for good. The player profile decides when to ask, and keeps the answer.
class MenuLayerRateAppPopup : public MenuLayerMessageBox {
 public:
  enum MenuAction {
    eExit = 10000,
    eStar1 = 10001,
    eStar5 = 10005,
    eNever = 10006,
    eLater = 10007,
    eRateNow = 10008,
    eSubmit = 10009
  };

  bool Instance() override;
  void EnterPage() override;
  void Process() override;

 private:
  void SetStars(int stars);
  void ShowInvitation(bool isShown);
  bool OnMenuEvent(int code) override;
  void SubmitStars();
  static void SendDeceisionAnalytic(const char* choice);
  static void Dismiss();

  std::array<SVGEntity*, 5> m_StarImages{};
  int m_NumStars = 0;
  SVGEntity *m_ChoiceNull = nullptr, *m_SubmitButton_NULL = nullptr, *m_RateNull = nullptr;
};
