/*
 * Fills the texts of a popup by phrase tag and counts the calls of Process to decide when it
 * becomes visible; EnterPage restarts that count.
 */
#include "Kiv/Menus/MenuLayerMessageBox.h"

#include "Kiv/Menus/MenuHost.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/text/SVGText.h"

bool MenuLayerMessageBox::Initialize() {
  if (const SVGResource* scene = GetSVGResource()) {
    m_Title = scene->FindText("ConfirmTitle");
    m_Description = scene->FindText("ConfirmText");
  }
  return MenuLayer::Initialize();
}

void MenuLayerMessageBox::EnterPage() {
  MenuLayer::EnterPage();
  SetVisible(false);
  m_VisibleFrames = 0;
  if (!s_OpenSFX.empty()) MenuHost::Get().playSound(s_OpenSFX);
}

void MenuLayerMessageBox::Process() {
  constexpr int kHiddenFrames = 3;
  // The count is compared before it goes up: calls with 0, 1 and 2 hide the popup, the fourth
  // shows it.
  SetVisible(m_VisibleFrames++ >= kHiddenFrames);
  MenuLayer::Process();
}

void MenuLayerMessageBox::SetText(const std::string& tag) {
  if (m_Title) m_Title->SetTextTag(tag + "Title");
  if (m_Description) m_Description->SetTextTag(tag + "Description");
}

void MenuLayerMessageBox::SetAutoFontSize(SVGText& textBox, SVGEntity& button, float boundsScale) {
  const SVGEntity::Bounds bounds = button.GetBounds();
  // The corner difference is the button's size.
  textBox.SetAutoFontSize((bounds.br - bounds.tl) * boundsScale, 1, 50);
  textBox.Touch();
}
