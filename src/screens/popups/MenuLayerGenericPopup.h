#pragma once
#include <array>
#include <memory>
#include <vector>

#include "Kiv/Menus/MenuLayerMessageBox.h"
#include "screens/popups/PopupData.h"

// The game's message box: any notice, question or choice with up to three buttons. Most callers need only PopupData.h.
class MenuLayerGenericPopup : public MenuLayerMessageBox {
 public:
  using PopupData = ::PopupData;
  enum MenuAction { eExit = 10000, eButtonOne = 10001, eButtonTwo = 10002, eButtonThree = 10003 };
  enum Layout { eZeroButtons = 0, eOneButtons = 1, eTwoButtons = 2, eThreeButtons = 3 };

  ~MenuLayerGenericPopup() override { m_PopupData = nullptr; }

  // Shows the record as soon as no popup is up. A later call replaces a record that is still waiting.
  static void QueuePopup(PopupData data);
  // Shows it at once, above any other popup. Nothing is shown while a popup is being removed.
  static void ForceShowPopup(PopupData data);

  bool Instance() override;
  void EnterPage() override;
  void Process() override;

 private:
  struct Button {
    SVGText* m_Text = nullptr;
    SVGImage* m_BG = nullptr;
  };
  struct ButtonRow {
    SVGEntity* m_Root = nullptr;
    std::vector<Button> m_Buttons;
  };

  static std::shared_ptr<PopupData> Accept(PopupData data);
  void BindButtons(Layout layout, std::initializer_list<const char*> images);
  void UpdatePopup();
  bool OnMenuEvent(int code) override;
  bool IsCostly(int code) const override;
  void FireOptionCallback(int index);

  static inline std::shared_ptr<PopupData> m_PopupData;  // what the next opening shows
  std::shared_ptr<PopupData> m_Shown;                    // kept apart, so that an answer goes to its own question

  Layout m_CurrentLayout = eOneButtons;
  std::array<ButtonRow, eThreeButtons> m_Layouts;  // for one, two and three options
  SVGEntity *m_ExitButton = nullptr, *m_creditsGradient = nullptr, *m_TitleBoard = nullptr;
  SVGText *m_Title = nullptr, *m_Message = nullptr;
};
