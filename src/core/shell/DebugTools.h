#pragma once
#include <string>
#include <string_view>

#include "core/framework/debug/FrameRateCounter.h"
#include "engine/objects/SceneObject.h"

// An overlay with the frame rate and the counters of the interface engine. It disables itself at the start, so code
// that wants it has to enable it afterwards.
class DebugTools : public Component {
 public:
  static void Describe(ComponentFields<DebugTools>& fields);
  static void AddDebugText(std::string_view text) { s_DebugText += text; }  // for this frame

  void OnStart() override { SetEnabled(false); }
  void OnStep() override;
  void OnGui() override;

 private:
  static std::string DescribeInterface();
  bool m_ShowFPSCounter = true, m_ShowVersionNumber = false, m_ShowRenderStats = true;
  std::string m_VersionNumber;
  FrameRateCounter m_FPSCounter;
  static inline std::string s_DebugText;
};
