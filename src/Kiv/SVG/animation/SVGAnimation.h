#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "Kiv/SVG/animation/SVGAnimationFrame.h"

struct AnimKey {
  float Time = 0;  // seconds from the start
  SVGAnimationFrame Data;
};

// What one entity does.
class AnimNode {
 public:
  const std::string& GetName() const { return m_Name; }  // of the entity
  void SetName(std::string_view name) { m_Name = name; }
  int GetBinding() const { return m_Binding; }  // free for tools: playing does not ask for it
  void SetBinding(int binding) { m_Binding = binding; }

  int NumKeys() const { return int(m_KeyFrames.size()); }
  void NumKeys(int num) { m_KeyFrames.reserve(size_t(num)); }  // only makes room
  const AnimKey& GetKey(int index) const { return m_KeyFrames[size_t(index)]; }
  const AnimKey& AddKey(const AnimKey& key) { return m_KeyFrames.emplace_back(key); }
  void RemoveKey(int index) { m_KeyFrames.erase(m_KeyFrames.begin() + index); }
  // Holds the last pose until the end of the sequence. A track of one key always gets a second one.
  void Close(float duration);
  float Length() const { return m_KeyFrames.empty() ? 0 : m_KeyFrames.back().Time; }

 private:
  int m_Binding = 0;
  std::string m_Name;
  std::vector<AnimKey> m_KeyFrames;  // in the order of their times
};

// A named sequence: a track for each entity that takes part.
class SVGAnimation {
 public:
  static constexpr float kUsualFrameRate = 30;
  // A rate that is no number above 0 counts as the usual one.
  static float SoundFrameRate(float framesPerSecond);

  explicit SVGAnimation(int numNodes = 0) : m_Nodes(size_t(numNodes)) {}

  const std::string& GetName() const { return m_Name; }
  void SetName(std::string_view name) { m_Name = name; }
  void CreateNodes(int numNodes) { m_Nodes.reserve(size_t(numNodes)); }  // only makes room
  AnimNode& AddNode() { return m_Nodes.emplace_back(); }
  int NumNodes() const { return int(m_Nodes.size()); }
  const AnimNode& GetNode(int index) const { return m_Nodes[size_t(index)]; }
  AnimNode& GetNode(int index) { return m_Nodes[size_t(index)]; }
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
