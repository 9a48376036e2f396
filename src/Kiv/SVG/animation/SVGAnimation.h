#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "Kiv/SVG/animation/SVGAnimationFrame.h"

struct AnimKey {
  float Time = 0;  // seconds from the start
  SVGAnimationFrame Data;
};

// The animation track of one entity.
class AnimNode {
 public:
  const std::string& GetName() const { return m_Name; }  // the name of the entity
  void SetName(std::string_view name) { m_Name = name; }
  int GetBinding() const { return m_Binding; }  // for tools; playback does not use it
  void SetBinding(int binding) { m_Binding = binding; }

  int NumKeys() const { return int(m_KeyFrames.size()); }
  void NumKeys(int num) { m_KeyFrames.reserve(size_t(num)); }  // only reserves capacity
  const AnimKey& GetKey(int index) const { return m_KeyFrames[size_t(index)]; }
  const AnimKey& AddKey(const AnimKey& key) { return m_KeyFrames.emplace_back(key); }
  void RemoveKey(int index) { m_KeyFrames.erase(m_KeyFrames.begin() + index); }
  // Adds a last key that holds the pose until the end of the sequence. A single key always gets a second one.
  void Close(float duration);
  float Length() const { return m_KeyFrames.empty() ? 0 : m_KeyFrames.back().Time; }

 private:
  int m_Binding = 0;
  std::string m_Name;
  std::vector<AnimKey> m_KeyFrames;  // sorted by time
};

// A named sequence with one track for each animated entity.
class SVGAnimation {
 public:
  static constexpr float kDefaultFrameRate = 30;
  // Replaces a rate that is not a positive number with the default.
  static float ValidFrameRate(float framesPerSecond);

  explicit SVGAnimation(int numNodes = 0) : m_Nodes(size_t(numNodes)) {}

  const std::string& GetName() const { return m_Name; }
  void SetName(std::string_view name) { m_Name = name; }
  void CreateNodes(int numNodes) { m_Nodes.reserve(size_t(numNodes)); }  // only reserves capacity
  AnimNode& AddNode() { return m_Nodes.emplace_back(); }
  int NumNodes() const { return int(m_Nodes.size()); }
  const AnimNode& GetNode(int index) const { return m_Nodes[size_t(index)]; }
  AnimNode& GetNode(int index) { return m_Nodes[size_t(index)]; }
  float GetFrameRate() const { return m_FrameRate; }
  void SetFrameRate(float framesPerSecond) { m_FrameRate = ValidFrameRate(framesPerSecond); }
  float GetTrackLength(int index) const { return GetNode(index).Length(); }
  float GetLength() const;  // of the longest track

  // Maps a file-wide binding index to the track that animates it; -1 means no track.
  void SetRemap(int binding, int track);
  int GetRemap(int binding) const { return size_t(binding) < m_Remap.size() ? m_Remap[size_t(binding)] : -1; }
  int NumRemaps() const { return int(m_Remap.size()); }
  void ClearRemap() { m_Remap.clear(); }

 private:
  std::vector<AnimNode> m_Nodes;
  std::vector<int> m_Remap;
  float m_FrameRate = kDefaultFrameRate;
  std::string m_Name;
};

// A named point in time for tools. Playback ignores markers.
struct SVGAnimationMarker {
  std::string m_Name;
  float m_Time = 0;
  bool m_Event = false;
  std::string m_EventName;
};
