#pragma once
#include <string>

#include "screens/popups/MenuLayerPaymentPopup.h"
#include "screens/popups/SpeedUpCallbacks.h"

// Offers to finish one timed task at once. The price follows the time left, and the popup closes when the task ends by
// itself. Economy::SpeedUpTask opens it.
class MenuLayerSpeedUpPopup : public MenuLayerPaymentPopup {
 public:
  using SpeedUpConfirmDelegate = ::SpeedUpConfirmDelegate;
  using SpeedUpActionTimeLeftDelegate = ::SpeedUpActionTimeLeftDelegate;
  enum MenuAction { eExit = 10000, eConfirm = 10001, eAdvert = 10002 };

  ~MenuLayerSpeedUpPopup() override { s_NextTask = {}; }

  // The task for the next opening. A popup that is already showing keeps its own.
  static void SetData(SpeedUpConfirmDelegate callback, SpeedUpActionTimeLeftDelegate timeLeftUpdate,
                      std::string messageLocTag);
  int GetCost() const { return m_Cost; }  // in pearls; -1 before the first frame of an opening

  bool Instance() override;
  void EnterPage() override;
  void Process() override;

 private:
  struct Task {
    SpeedUpConfirmDelegate m_Confirm;
    SpeedUpActionTimeLeftDelegate m_TimeLeft;
    std::string m_MessageLocTag;
  };

  int GetSecondsLeft() const { return m_Task.m_TimeLeft ? m_Task.m_TimeLeft() : 0; }
  void UpdatePrice(int secondsLeft);
  bool OnMenuEvent(int code) override;
  bool IsCostly(int code) const override { return code == eConfirm; }
  void Pay();
  void TriggerConfirmation(bool advert);
  void Dismiss();

  static inline Task s_NextTask;
  Task m_Task;
  int m_Cost = -1;
  SVGText *m_Body = nullptr, *m_ButtonText = nullptr, *m_timeLeftText = nullptr, *m_PremiumCostText = nullptr;
};
