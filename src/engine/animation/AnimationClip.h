#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/base/SourceLines.h"

// A skeletal animation: keyframes for some of a model's bones and channels.
//
//   clip walk len=.8 speed=1 { legL pitch .1 -38 .4 38 }      # pairs of time and value
//
// Times are fractions of the clip's length. Values are interpolated smoothly, or linearly with steady=1, and continue
// from the last key to the first. A single value is constant. `show HammerBone` makes a held prop visible; the others
// are hidden.
class AnimationClip {
 public:
  explicit AnimationClip(const SourceLine& line);  // throws SourceError

  const std::string& GetName() const { return m_name; }
  float GetLength() const { return m_length; }  // seconds
  // The ground speed, in units per second, at which the feet do not slide; 0 for in-place clips.
  float GetGroundSpeed() const { return m_groundSpeed; }
  bool IsLooping() const { return m_isLooping; }
  const std::vector<std::string>& GetShown() const { return m_shown; }

  // The animated bones, and a bone's offset from its rest pose at a given time.
  const std::vector<std::string>& GetBones() const { return m_bones; }
  struct Offset {
    Vector3 position{0}, angles{0};  // pitch, yaw, roll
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
  float m_length = 1, m_groundSpeed = 0;
  bool m_isLooping = true, m_isSteady = false;
  std::vector<std::string> m_bones, m_shown;
  std::vector<Track> m_tracks;
  std::vector<size_t> m_firstTracks;  // the first track of each bone, plus an end index
};

// Loads the clips of a character model; null if the file is missing or damaged. With `also Clips/People`, a file takes
// the clips that it does not define from another one.
using AnimationClipList = std::vector<std::shared_ptr<const AnimationClip>>;
std::shared_ptr<const AnimationClipList> loadAnimationClips(const std::string& path);
