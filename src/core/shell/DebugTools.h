#pragma once
#include <string>
#include <string_view>

#include "core/framework/debug/FrameRateCounter.h"
#include "engine/objects/ComponentTypes.h"

// Shows the frame rate and what the interface did in a frame, over everything. It switches itself off at the start: a
// developer switches it on in the scene that needs it.
class DebugTools : public Component {
 public:
  static void Describe(ComponentFields<DebugTools>& fields);
  static void AddDebugText(std::string_view text) { s_DebugText += text; }  // in this frame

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
