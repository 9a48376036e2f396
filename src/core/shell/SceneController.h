#pragma once
#include <memory>
#include <string>

#include "engine/objects/SceneObject.h"

// The scenes of the game. Only the island is a loadable scene.
enum SceneID { eNone = 0, eBoot = 1, eInGame = 2 };

// Runs the current scene and decides whether the load screen is shown.
class SceneController {
 public:
  virtual ~SceneController() = default;
  virtual void Begin();
  virtual void End() {}
  virtual void Process();
  virtual void LateProcess() {}
  virtual bool ShouldShowLoading() { return IsUnloadingScene(); }  // asked once a frame
  virtual void DrawImmediateGUI() {}

  SceneObject* GetSceneRoot() const { return m_SceneRoot.Get(); }
  bool IsUnloadingScene() const { return m_NextScene != eNone; }
  void RequestSceneChange(SceneID next) { m_NextScene = next; }

 protected:
  SceneID m_NextScene = eNone;
  Ref<SceneObject> m_SceneRoot;
};

// The island: loads the player's village and opens the HUD.
class SceneControllerInGame : public SceneController {
 public:
  SceneControllerInGame();
  static SceneControllerInGame* Instance();
  void Begin() override;
  // Stays true for a few frames after the village is ready.
  bool ShouldShowLoading() override;

 private:
  int m_LoadingGraceFrames = 5;
};

// A scene's id, its file under Scenes/ and its controller.
struct SceneInfo {
  SceneID m_SceneID;
  std::string m_FileName;
  std::unique_ptr<SceneController> m_Controller;
  const std::string& GetID() const { return m_FileName; }
};
