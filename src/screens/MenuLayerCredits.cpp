#include "screens/MenuLayerCredits.h"

#include <cmath>
#include <span>

#include "Kiv/Menus/MenuHost.h"
#include "Kiv/SVG/text/SVGText.h"
#include "engine/drawing/cameras/Camera.h"
#include "presentation/camera/CameraController.h"
#include "screens/Pages.h"

namespace {

struct Credit {
  const char *role, *names;
};
struct CreditBlock {
  const char* title;
  std::span<const Credit> credits;
};

constexpr Credit kTeam[] = {
    {"Design and Story", "The Tavrin designers and writers"},
    {"Programming", "The Tavrin engineers"},
    {"Art and Animation", "The Tavrin artists"},
    {"Music and Sound", "The Tavrin musicians"},
};
constexpr Credit kLibraries[] = {
    {"Window and Graphics", "SDL, libepoxy, GLM, stb"},
    {"Sound", "OpenAL Soft, libsndfile, libebur128"},
    {"Pathfinding", "Recast and Detour"},
    {"Text", "FreeType, GNU FriBidi"},
    {"Files", "pugixml, RapidJSON, zlib, LZ4"},
    {"Network and Desktop", "libcurl, OpenSSL, D-Bus"},
    {"Art Tools", "cairo, librsvg"},
};
constexpr Credit kFonts[] = {{"Latin and Cyrillic", "Cantarell"}, {"Arabic", "Lemonada"}};
constexpr CreditBlock kBlocks[] = {{"The Tavrin Team", kTeam}, {"Libraries", kLibraries}, {"Fonts", kFonts}};
constexpr const char* kThanks = "Our testers, our translators, the authors of free software, and you";

Camera* worldCamera() {
  const CameraController* controller = CameraController::GetInstance();
  return controller ? controller->GetCamera() : nullptr;
}

void setWorldCamera(const Quaternion& rotation, Vector3 position, float fieldOfView, bool isParked) {
  Camera* camera = worldCamera();
  if (!camera) return;
  camera->GetObject().SetRotation(rotation);
  camera->GetObject().SetPosition(position);
  camera->m_FieldOfView = fieldOfView;
  camera->SetEnabled(!isParked);
  CameraController::GetInstance()->SetCreditsOverride(isParked);
}

}  // namespace

bool MenuLayerCredits::Instance() {
  const bool isInstanced = MenuLayer::Instance();
  Bind(m_Styles[eTitle].m_Template, "titleTemplate");
  Bind(m_Styles[eHeader].m_Template, "headerTemplate");
  Bind(m_Styles[eBody].m_Template, "bodyTemplate");
  Bind(m_ScrollRoot, "Scroll_Null");
  for (LineStyle& style : m_Styles) {
    const SVGEntity::Bounds bounds = style.m_Template->GetBounds();
    style.m_Height = std::abs(bounds.br.y - bounds.tl.y) * 1.5f;
  }
  AddAllCredits();
  return isInstanced;
}

void MenuLayerCredits::AddAllCredits() {
  m_ContentOffset = -150;
  AddCredit("CREDITS", eTitle);
  for (const CreditBlock& block : kBlocks) {
    AddCredit("", eHeader);
    AddCredit(block.title, eTitle);
    AddCredit("", eHeader);
    for (const auto& [role, names] : block.credits) {
      AddCredit(role, eHeader);
      AddCredit(names, eBody);
      AddCredit("", eBody);
    }
  }
  for (int i = 0; i < 3; i++) AddCredit("", eBody);
  AddCredit("THANKS TO:", eHeader);
  AddCredit(kThanks, eBody);
  AddCredit("", eBody);
}

void MenuLayerCredits::AddCredit(std::string_view text, CreditType type) {
  SVGText& line = m_ScrollRoot->Create<SVGText>(*m_Styles[type].m_Template, int(text.size()));
  line.SetText(text);
  line.SetPosition({0, m_ContentOffset, 0, 1});
  m_ContentOffset += m_Styles[type].m_Height;
}

void MenuLayerCredits::EnterPage() {
  m_ScrollRoot->SetPositionY(GetStartY());
  if (const Camera* camera = worldCamera()) {
    m_OldCameraRot = camera->GetObject().GetRotation();
    m_OldCameraPos = camera->GetObject().GetPosition();
    m_OldCameraFov = camera->m_FieldOfView;
  }
  setWorldCamera({1, 0, 0, 0}, {0, 100, 0}, 1, true);
  MenuLayer::EnterPage();
}

bool MenuLayerCredits::ExitPage(eMenuAction action) {
  setWorldCamera(m_OldCameraRot, m_OldCameraPos, m_OldCameraFov, false);
  return MenuLayer::ExitPage(action);
}

void MenuLayerCredits::Process() {
  constexpr float kScrollSpeed = 100;  // scene units a second
  MenuLayer::Process();
  MenuHost::Get().holdTouch();
  if (!HasFocus()) return;
  HandleMenuEvent();
  const float y = m_ScrollRoot->GetPosition().y - kScrollSpeed * g_PollRate;
  m_ScrollRoot->SetPositionY(m_ContentOffset + y < m_TopY ? GetStartY() : y);
}

bool MenuLayerCredits::OnMenuEvent(int code) {
  if (code == eExit) startPage(Page::Settings);
  return code == eExit;
}
