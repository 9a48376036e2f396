#pragma once
#include <string>
#include <vector>

#include "core/framework/debug/DebugMenu.h"
#include "engine/objects/ComponentTypes.h"
#include "presentation/characters/AnimationMappings.h"
#include "world/WeatherManager.h"

class Camera;
class SkinnedCharacterAnimation;

// Takes a portrait of everybody who can live on the island. It stands in a scene of its own before a camera, shows one
// look after the other, lets each come to rest and, in render mode, saves what the camera sees as a picture named after
// the look. Otherwise the developer menu leads through the looks.
class CharacterRenderTool : public Component {
 public:
  static void Describe(ComponentFields<CharacterRenderTool>& fields);
  void OnStart() override;
  void OnStep() override;
  void OnLateStep() override;
  void OnGui() override;
  void OnDestroy() override;

  void NextAsset();  // after the last one, render mode ends
  void PrevAsset();
  void StartRender() { m_RenderMode = true; }
  bool RefreshAssets();  // makes the model anew; false when there is nothing to show

  void PlayAnimation(AnimationMappings::AnimationID id, bool restart);
  void PlayAnimationByName(std::string_view anim, bool restart);

 private:
  void Show(int index);
  void Settle();
  void Render();

  WeatherManager::Season m_Season = WeatherManager::eSummer;
  bool m_RenderMode = false;
  std::string m_RenderDirectory;
  std::string m_CameraPath;  // m_Camera=/Eye in a scene; none: the main camera
  Ref<Camera> m_Camera;

  int m_CharacterIndex = 0;  // in the order in which looks are given
  std::string m_DatabaseID;
  Ref<SceneObject> m_RenderAsset;
  Ref<SkinnedCharacterAnimation> m_SkinnedAnimation;
  bool m_AssetsInvalid = true, m_AnimationInvalid = true, m_AnimationStable = false;
  int m_WaitFrames = 0;
  std::vector<Kiv::DebugMenu::Entry> m_MenuItems;
};
