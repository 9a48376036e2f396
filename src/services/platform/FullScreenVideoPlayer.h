#pragma once
#include <string>

#include "engine/objects/SceneObject.h"

// Stands for the platform's full-screen movie player. While its grace frames last, the menus take no input.
class FullScreenVideoPlayer : public Component {
 public:
  static void Describe(ComponentFields<FullScreenVideoPlayer>& fields);
  void OnCreate() override { s_Instance = this; }

  // Each call of either uses up one grace frame.
  static bool IsBusy() { return s_Instance && !s_Instance->Finished(); }
  bool Finished();

  void PlayMovie(const std::string& fileName, bool hideControls);  // a desktop has no player, so this only logs

 private:
  static inline Ref<FullScreenVideoPlayer> s_Instance;
  int m_graceFrames = 0;
};
