/*
 * Steps through the character database, loads each appearance, lets its idle animation finish and,
 * in render mode, saves a picture of it. Show only selects an appearance and marks the model as
 * outdated. Settle then does the work over several frames, and OnStep renders once the pose has
 * been stable long enough. A sped-up clock shortens the wait.
 */
#include "presentation/characters/CharacterRenderTool.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/objects/ObjectTemplate.h"
#include "engine/objects/Scenes.h"
#include "presentation/characters/SkinnedCharacterAnimation.h"
#include "presentation/weather/WorldMood.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/characters/CharacterDatabase.h"

static constexpr int kSettleFrames = 10, kRenderFrames = 5;
static constexpr int kPortraitSide = 1024;  // pixels
static constexpr float kTimeScale = 100;    // time scale that finishes animations at once

void CharacterRenderTool::Describe(ComponentFields<CharacterRenderTool>& fields) {
  fields.Add("m_Camera", &CharacterRenderTool::m_CameraPath)
      .Add("m_Season", &CharacterRenderTool::m_Season)
      .Add("m_RenderMode", &CharacterRenderTool::m_RenderMode)
      .Add("m_RenderDirectory", &CharacterRenderTool::m_RenderDirectory);
}

void CharacterRenderTool::OnStart() {
  // The database must be loaded before Show looks up the first id.
  CharacterDatabase::Instance().LoadDatabase();
  Show(0);
  // The time scale is global, so OnDestroy sets it back to 1.
  Clock::SetTimeScale(kTimeScale);
  WorldLight::SetAtmosphere(WorldMood::Mix(int(m_Season), {}));
  auto& menu = Kiv::DebugMenu::Instance();
  menu.AllowSecretTaps(true);
  m_MenuItems = {menu.AddDebugMenuItem("", "NEXT", [this] { NextAsset(); }),
                 menu.AddDebugMenuItem("", "PREV", [this] { PrevAsset(); }),
                 menu.AddDebugMenuItem("", "Star Render", [this] { StartRender(); })};
  const SceneObject* eye = m_CameraPath.empty() ? nullptr : Scenes::Find(m_CameraPath);
  m_Camera = eye ? eye->GetComponent<Camera>() : Camera::GetMain();
}

void CharacterRenderTool::OnDestroy() {
  // The menu callbacks point to this component and must go before it does.
  for (const auto& item : m_MenuItems) Kiv::DebugMenu::Instance().RemoveDebugMenuItem(item);
  Clock::SetTimeScale(1);
}

// ---- appearances ----

void CharacterRenderTool::Show(int index) {
  const CharacterDatabase& looks = CharacterDatabase::Instance();
  m_CharacterIndex = index;
  // With an empty database even index 0 is out of range, so the id stays empty.
  m_DatabaseID = index < looks.GetNumCharacterIDS() ? looks.GetCharacterID(index) : "";
  m_AssetsInvalid = true;
}

void CharacterRenderTool::NextAsset() {
  // With three appearances the index runs 0, 1, 2; the next call ends render mode and returns to
  // 0.
  const bool isLast = m_CharacterIndex + 1 >= CharacterDatabase::Instance().GetNumCharacterIDS();
  if (isLast) m_RenderMode = false;
  Show(isLast ? 0 : m_CharacterIndex + 1);
}

void CharacterRenderTool::PrevAsset() {
  // The lower bound keeps the index at 0 when the database is empty.
  const int last = std::max(CharacterDatabase::Instance().GetNumCharacterIDS() - 1, 0);
  Show(m_CharacterIndex > 0 ? m_CharacterIndex - 1 : last);
}

// Failure returns early and leaves m_AssetsInvalid set, which is how Settle recognises it.
bool CharacterRenderTool::RefreshAssets() {
  if (m_RenderAsset) m_RenderAsset->Destroy();
  const Json& look = CharacterDatabase::Instance().GetCharacterObject(m_DatabaseID);
  if (look.IsMissing()) {
    logError("Missing data for " + m_DatabaseID);
    return false;
  }
  const auto model = Resources::LoadTemplate(AICharacter::GetSeasonalString(look, "AssetPrefab", m_Season));
  if (!model) return false;
  m_RenderAsset = &Scenes::Instantiate(*model, &GetObject());
  m_SkinnedAnimation = m_RenderAsset->GetComponent<SkinnedCharacterAnimation>();
  const std::string path = AICharacter::GetSeasonalString(look, "Material", m_Season);
  // Without a material path, or if loading fails, the model keeps the materials of its template.
  if (const auto material = path.empty() ? nullptr : Resources::LoadMaterial(path))
    for (Renderer* renderer : m_RenderAsset->GetComponentsInTree<Renderer>()) renderer->SetSharedMaterial(material);
  m_AssetsInvalid = false;
  return true;
}

void CharacterRenderTool::PlayAnimation(AnimationMappings::AnimationID id, bool restart) {
  PlayAnimationByName(AnimationMappings::GetAnimationName(id), restart);
}

void CharacterRenderTool::PlayAnimationByName(std::string_view anim, bool restart) {
  if (m_SkinnedAnimation) m_SkinnedAnimation->PlayAnimation(anim, restart);
}

// ---- the frame ----

void CharacterRenderTool::OnStep() {
  Settle();
  // The countdown begins in the step in which Settle declares the pose stable: 4, 3, 2, 1, 0, so
  // the picture is taken four steps later. Outside render mode the condition stops before the
  // decrement, and the count waits for StartRender.
  if (m_RenderMode && m_AnimationStable && --m_WaitFrames <= 0) {
    Render();
    NextAsset();
  }
  if (!m_RenderMode) Kiv::DebugMenu::Instance().Update();
}

// Advances the preparation of a portrait: load the model, play one idle animation to its end, then wait a few frames.
void CharacterRenderTool::Settle() {
  if (m_AssetsInvalid) {
    m_AnimationStable = false;
    // A successful load requests the idle animation, which starts in the next step.
    m_AnimationInvalid = RefreshAssets();
    // Skips an appearance that cannot be loaded, so that it does not hold up the rest of the run.
    if (m_AssetsInvalid && m_RenderMode) {
      logError("There is no portrait of " + m_DatabaseID);
      NextAsset();
    }
  } else if (m_AnimationInvalid) {
    m_AnimationInvalid = false;
    m_WaitFrames = kSettleFrames;
    PlayAnimation(AnimationMappings::Idle, true);
  } else if (m_SkinnedAnimation && !m_SkinnedAnimation->IsAnimationFinished()) {
    // A model without SkinnedCharacterAnimation does not stop here and goes straight on to the
    // countdown.
    m_AnimationStable = false;
  } else if (!m_AnimationStable && --m_WaitFrames <= 0) {
    m_AnimationStable = true;
    m_WaitFrames = kRenderFrames;
    logInfo("OK");
  }
}

void CharacterRenderTool::OnLateStep() {
  if (m_RenderAsset) AICharacter::HidePropBones(*m_RenderAsset);
}

void CharacterRenderTool::OnGui() {
  if (!m_RenderMode) Kiv::DebugMenu::Instance().RenderOnGUI();
}

void CharacterRenderTool::Render() {
  // The name comes from a table that may have been downloaded.
  const bool isFileName =
      m_DatabaseID.find_first_of("/\\") == std::string::npos && m_DatabaseID.find("..") == std::string::npos;
  const std::string path = m_RenderDirectory + "/" + m_DatabaseID + ".png";
  const auto portrait = RenderTarget::Create(kPortraitSide, kPortraitSide);
  // Remembers the camera's target, since the portrait borrows the camera for one render and must
  // give it back.
  const auto window = m_Camera ? m_Camera->m_Target : nullptr;
  bool isSaved = false;
  if (m_Camera && isFileName) {
    m_Camera->m_Target = portrait;
    m_Camera->RenderNow();
    m_Camera->m_Target = window;
    // The folder is made first; if that fails, no file is written.
    isSaved = files::makeFolder(m_RenderDirectory) && Drawing::SavePng(path, portrait.get());
  }
  if (!isSaved) logError("Cannot write " + path);
}
