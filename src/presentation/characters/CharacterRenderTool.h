#pragma once
#include <string>
#include <vector>

#include "core/framework/debug/DebugMenu.h"
#include "engine/objects/SceneObject.h"
#include "presentation/characters/AnimationMappings.h"
#include "world/Season.h"

class Camera;
class SkinnedCharacterAnimation;

// Renders a portrait of every character appearance, in a scene of its own. In render mode it poses each one in turn and
// saves the camera's image under the appearance's name. Otherwise the developer menu steps through them.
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
  bool RefreshAssets();  // recreates the model; false if there is nothing to show

  void PlayAnimation(AnimationMappings::AnimationID id, bool restart);
  void PlayAnimationByName(std::string_view anim, bool restart);

 private:
  void Show(int index);
  void Settle();
  void Render();

  Season m_Season = Season::eSummer;
  bool m_RenderMode = false;
  std::string m_RenderDirectory;
  std::string m_CameraPath;  // m_Camera=/Eye in a scene; "" stands for the main camera
  Ref<Camera> m_Camera;

  int m_CharacterIndex = 0;  // in the order in which appearances are assigned
  std::string m_DatabaseID;
  Ref<SceneObject> m_RenderAsset;
  Ref<SkinnedCharacterAnimation> m_SkinnedAnimation;
  bool m_AssetsInvalid = true, m_AnimationInvalid = true, m_AnimationStable = false;
  int m_WaitFrames = 0;
  std::vector<Kiv::DebugMenu::Entry> m_MenuItems;
};
