#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/base/SourceLines.h"

// A skeletal animation: keyframes for some of a model's bones and channels.
//
//   clip walk len=.8 speed=1 { legL pitch .1 -38 .4 38 }      # times are shares of the clip
//
// Values are eased from one to the next, and the end meets the start; with steady=1 they run evenly, as wheels do. One
// value alone holds all the time. `show HammerBone` lists the held props, which are hidden otherwise.
class AnimationClip {
 public:
  explicit AnimationClip(const SourceLine& line);  // throws SourceError

  const std::string& GetName() const { return m_name; }
  float GetLength() const { return m_length; }  // seconds
  // The ground speed, in units per second, at which the feet do not slide; 0 for in-place clips.
  float GetPace() const { return m_pace; }
  bool IsLooping() const { return m_isLooping; }
  const std::vector<std::string>& GetShown() const { return m_shown; }

  // The animated bones, and a bone's offset from its rest pose at a given time.
  const std::vector<std::string>& GetBones() const { return m_bones; }
  struct Offset {
    Vector3 place{0}, angles{0};  // pitch, yaw, roll
  };
  Offset GetOffset(size_t bone, float seconds) const;

 private:
  struct Key {
    float time, value;
  };
  struct Track {
    size_t bone, channel;
    std::vector<Key> keys;
  };
  static Track ReadTrack(const SourceLine& line, size_t bone);
  float GetValue(const Track& track, float time) const;

  std::string m_name;
  float m_length = 1, m_pace = 0;
  bool m_isLooping = true, m_isSteady = false;
  std::vector<std::string> m_bones, m_shown;
  std::vector<Track> m_tracks;
  std::vector<size_t> m_firstTracks;  // the first track of each bone, plus an end index
};

// The clips of a character model. A file may fall back on another one, `also Clips/People`, for clips that it does not
// define. Null when there is no such file.
using AnimationClipList = std::vector<std::shared_ptr<const AnimationClip>>;
std::shared_ptr<const AnimationClipList> loadAnimationClips(const std::string& path);
