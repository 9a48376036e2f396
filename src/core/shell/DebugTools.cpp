#include "core/shell/DebugTools.h"

#include <cstdio>

#include "Kiv/SVG/SVGMetrics.h"
#include "engine/base/Clock.h"
#include "engine/drawing/ImmediateGui.h"
#include "engine/objects/ComponentTypes.h"

void DebugTools::Describe(ComponentFields<DebugTools>& fields) {
  fields.Add("m_ShowFPSCounter", &DebugTools::m_ShowFPSCounter)
      .Add("m_ShowVersionNumber", &DebugTools::m_ShowVersionNumber)
      .Add("m_ShowRenderStats", &DebugTools::m_ShowRenderStats)
      .Add("m_VersionNumber", &DebugTools::m_VersionNumber);
}

void DebugTools::OnStep() { m_FPSCounter.AddFrame(Clock::GetDelta()); }

void DebugTools::OnGui() {
  const std::string added = std::exchange(s_DebugText, "");
  if (!m_ShowFPSCounter && !m_ShowVersionNumber) return;
  std::string text;
  if (m_ShowVersionNumber) text += m_VersionNumber + "\n";
  if (m_ShowFPSCounter) text += m_FPSCounter.GetText() + "\n";
  text += added;
  if (m_ShowRenderStats) text += DescribeInterface();
  constexpr float kSlow = 30, kMargin = 10, kSize = 16;
  const Colour colour = m_FPSCounter.GetFramesPerSecond() < kSlow ? Colour{1, 0, 0, 1} : Colour{0, 0, 0, 1};
  ImmediateGui::SetDepth(-1000);
  ImmediateGui::DrawLabel({kMargin, kMargin, float(ImmediateGui::GetWidth()), 100}, text, kSize,
                          ImmediateGui::eUpperLeft, colour);
  ImmediateGui::SetDepth(0);
}

std::string DebugTools::DescribeInterface() {
  using M = SVGMetrics;
  std::string text;
  const auto count = [&text](const char* name, int value) {
    text += std::string("SVG ") + name + ": " + std::to_string(value) + "\n";
  };
  const auto time = [&text](const char* name, double seconds) {
    char line[64];
    std::snprintf(line, sizeof line, "SVG %s (ms): %.3f\n", name, seconds * 1000);
    text += line;
  };
  count("NodesTraversed", M::NodesTraversed);
  count("NodesRendered", M::NodesRendered);
  count("QuadsRendered", M::QuadsRendered);
  count("BoundsUpdated", M::BoundsUpdated);
  count("NodesTouched", M::NodesTouched);
  count("WorldMatrixCalculated", M::WorldMatrixCalculated);
  count("AnimationTraversals", M::AnimationTraversals);
  time("AnimationTime", M::AnimationTime);
  time("RenderTime", M::RenderTime);
  time("MenuTime", M::MenuTime);
  time("LoadTime", M::LoadTime);
  count("FindCalls", M::FindCalls);
  time("FindTime", M::FindTime);
  count("FindTraversals", M::FindTraversals);
  return text;
}
