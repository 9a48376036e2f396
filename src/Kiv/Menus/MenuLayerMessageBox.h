#pragma once
#include "Kiv/Menus/MenuLayer.h"

class MenuAction;

// A popup. It stays hidden for its first three frames, so that the code that shows it can fill it first.
class MenuLayerMessageBox : public MenuLayer {
 public:
  static inline std::string s_OpenSFX;  // played when one opens

  bool Initialize() override;
  void Process() override;
  void EnterPage() override;

  // Shows the phrases TAGTitle and TAGDescription where the scene has texts "ConfirmTitle" and "ConfirmText".
  void SetText(const std::string& tag);
  // The actions for yes and no. The button that opened the popup owns them.
  void SetMenuActions(MenuAction* selectAction, MenuAction* cancelAction) {
    m_SelectAction = selectAction;
    m_CancelAction = cancelAction;
  }
  MenuAction* GetSelectAction() const { return m_SelectAction; }
  MenuAction* GetCancelAction() const { return m_CancelAction; }

 protected:
  // Gives a label the largest font size, up to 50, at which it fits into that fraction of its button.
  static void SetAutoFontSize(SVGText& textBox, SVGEntity& button, float boundsScale);

 private:
  MenuAction *m_SelectAction = nullptr, *m_CancelAction = nullptr;
  SVGText *m_Title = nullptr, *m_Description = nullptr;
  int m_VisibleFrames = 0;
};
