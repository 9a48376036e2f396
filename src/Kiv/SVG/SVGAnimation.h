#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Maths.h"

// How something stands at one moment of an animation.
struct SVGAnimationFrame {
  Vector2 m_Position{0}, m_Anchor{0};  // the anchor moves the content of a group
  Vector2 m_Scale{1};
  float m_Rotation = 0;  // radians
  float m_Opacity = 1;
};
// Each part on the straight line between two moments. A turn takes the way that its numbers tell, not the shorter one.
SVGAnimationFrame mix(const SVGAnimationFrame& from, const SVGAnimationFrame& to, float weight);

struct AnimKey {
  float Time = 0;  // seconds from the start
  SVGAnimationFrame Data;
};

// What one entity does.
class AnimNode {
 public:
  const std::string& GetName() const { return m_Name; }  // of the entity
  void SetName(std::string_view name) { m_Name = name; }
  int NumKeys() const { return int(m_KeyFrames.size()); }
  const AnimKey& GetKey(int index) const { return m_KeyFrames[size_t(index)]; }
  void AddKey(float time, const SVGAnimationFrame& data) { m_KeyFrames.push_back({time, data}); }
  // Holds the last pose until the end of the sequence. A track of one key always gets a second one.
  void Close(float duration);
  float Length() const { return m_KeyFrames.empty() ? 0 : m_KeyFrames.back().Time; }

 private:
  std::string m_Name;
  std::vector<AnimKey> m_KeyFrames;  // in the order of their times
};

// A named sequence: a track for each entity that takes part.
class SVGAnimation {
 public:
  static constexpr float kUsualFrameRate = 30;
  // A rate that is no number above 0 counts as the usual one.
  static float SoundFrameRate(float framesPerSecond);

  const std::string& GetName() const { return m_Name; }
  void SetName(std::string_view name) { m_Name = name; }
  AnimNode& AddNode() { return m_Nodes.emplace_back(); }
  int NumNodes() const { return int(m_Nodes.size()); }
  const AnimNode& GetNode(int index) const { return m_Nodes[size_t(index)]; }
  float GetFrameRate() const { return m_FrameRate; }
  void SetFrameRate(float framesPerSecond) { m_FrameRate = SoundFrameRate(framesPerSecond); }
  float GetTrackLength(int index) const { return GetNode(index).Length(); }
  float GetLength() const;  // of the longest track

  // Which track moves what is bound under a number that holds for the whole file; -1 when none does.
  void SetRemap(int binding, int track);
  int GetRemap(int binding) const { return size_t(binding) < m_Remap.size() ? m_Remap[size_t(binding)] : -1; }
  int NumRemaps() const { return int(m_Remap.size()); }
  void ClearRemap() { m_Remap.clear(); }

 private:
  std::vector<AnimNode> m_Nodes;
  std::vector<int> m_Remap;
  float m_FrameRate = kUsualFrameRate;
  std::string m_Name;
};

// A moment with a name, for the tools; nothing happens there.
struct SVGAnimationMarker {
  std::string m_Name;
  float m_Time = 0;
  bool m_Event = false;
  std::string m_EventName;
};
