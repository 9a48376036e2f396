/*
 * Parses animation clips from source lines, samples them, and loads whole clip files through a
 * cache. The constructor turns each body line into a track of one bone and channel, then sorts and
 * indexes the tracks so that GetOffset can visit just those of one bone. Errors in a file are
 * thrown as SourceError, and loadAnimationClips logs them and returns null.
 */
#include "engine/animation/AnimationClip.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string_view>

#include "engine/base/Log.h"
#include "engine/files/ResourceCache.h"

// The position in this list is the channel number kept in a track, and GetOffset unpacks its
// values in the same order, so both must change together.
static constexpr std::array<std::string_view, 6> kChannels = {"x", "y", "z", "pitch", "yaw", "roll"};

AnimationClip::AnimationClip(const SourceLine& line)
    : m_name(line.Argument(0, "a name")),
      m_length(line.KeyNumber("len", 1)),
      m_groundSpeed(line.KeyNumber("speed", 0)),
      m_isLooping(line.KeyNumber("once", 0) == 0),
      m_isSteady(line.KeyNumber("steady", 0) != 0) {
  // GetOffset divides by the length.
  if (m_length <= 0) throw SourceError(line, "len should be above 0 seconds");
  for (const SourceLine& part : line.body) {
    if (part.word == "show") {
      m_shown = part.arguments;
      continue;
    }
    const auto known = std::find(m_bones.begin(), m_bones.end(), part.word);
    // The index is taken before push_back, which can invalidate the iterator. For a new bone it
    // equals the old size, which is the place the bone then gets.
    const size_t bone = size_t(known - m_bones.begin());
    if (known == m_bones.end()) m_bones.push_back(part.word);
    m_tracks.push_back(ReadTrack(part, bone));
  }
  // The sort is stable, so if a bone has two tracks for one channel, the later line of the file
  // wins in GetOffset.
  std::stable_sort(m_tracks.begin(), m_tracks.end(), [](auto& a, auto& b) { return a.bone < b.bone; });
  // Tracks of bones 0, 0, 1 give the starts 0, 2, 3. The extra last entry lets the final bone find
  // its end like the others.
  for (size_t bone = 0, track = 0; bone <= m_bones.size(); bone++) {
    while (track < m_tracks.size() && m_tracks[track].bone < bone) track++;
    m_firstTracks.push_back(track);
  }
}

AnimationClip::Track AnimationClip::ReadTrack(const SourceLine& line, size_t bone) {
  const auto channel = std::find(kChannels.begin(), kChannels.end(), line.Argument(0, "a channel"));
  if (channel == kChannels.end()) throw SourceError(line, "there is no channel \"" + line.arguments[0] + "\"");
  Track track{bone, size_t(channel - kChannels.begin()), {}};
  const size_t count = line.arguments.size();
  // Two arguments are a channel and a constant value; otherwise pairs of time and value follow the
  // channel. "pitch .1 -38 .4 38" gives the keys (.1, -38) and (.4, 38).
  if (count == 2) track.keys.push_back({0, line.Number(1, "a value")});
  for (size_t i = 1; count != 2 && i < count; i += 2)
    track.keys.push_back({line.Number(i, "a time"), line.Number(i + 1, "its value")});
  if (track.keys.empty()) throw SourceError(line, line.word + " needs a value");
  // Equal neighbouring times are allowed and make the value jump.
  for (size_t i = 0; i < track.keys.size(); i++)
    if (const float time = track.keys[i].time; time < 0 || time > 1 || (i && time < track.keys[i - 1].time))
      throw SourceError(line, "times should rise from 0 to 1");
  return track;
}

float AnimationClip::GetValue(const Track& track, float time) const {
  const std::vector<Key>& keys = track.keys;
  if (keys.size() == 1) return keys[0].value;
  // The track is cyclic: before the first key and after the last one, the value moves from the last to the first.
  size_t next = 0;
  while (next < keys.size() && keys[next].time <= time) next++;
  // With keys (.1, -38) and (.4, 38), time .25 lies halfway between them and gives 0. Time .75 is
  // past the last key: the way back lasts .1 + 1 - .4 = .7, of which .35 has passed, so it gives 0
  // again.
  const Key &from = keys[next ? next - 1 : keys.size() - 1], &to = keys[next < keys.size() ? next : 0];
  const float duration = to.time > from.time ? to.time - from.time : to.time + 1 - from.time;
  const float elapsed = time < from.time ? time + 1 - from.time : time - from.time;
  // The duration is 0 at time 1 if the keys run from 0 to 1; the last value then holds.
  const float t = duration > 0 ? elapsed / duration : 0;
  return from.value + (to.value - from.value) * (m_isSteady ? t : t * t * (3 - 2 * t));
}

// The bone must be an index into GetBones(), since the entry after it is read too.
AnimationClip::Offset AnimationClip::GetOffset(size_t bone, float seconds) const {
  float fraction = seconds / m_length;
  // In a looping clip of .8 seconds, 2 seconds are 2.5 rounds and give .5. Other clips stop at
  // their end.
  fraction = m_isLooping ? fraction - std::floor(fraction) : clamp01(fraction);
  // Channels without a track stay 0, which leaves the rest pose unchanged.
  std::array<float, kChannels.size()> values{};
  for (size_t i = m_firstTracks[bone]; i < m_firstTracks[bone + 1]; i++)
    values[m_tracks[i].channel] = GetValue(m_tracks[i], fraction);
  const auto [x, y, z, pitch, yaw, roll] = values;
  return {{x, y, z}, {pitch, yaw, roll}};
}

// ---- files ----

static std::shared_ptr<const AnimationClipList> readClips(const std::string& file) {
  const auto clips = std::make_shared<AnimationClipList>();
  const auto add = [&](const std::shared_ptr<const AnimationClip>& clip) {
    const auto isSame = [&](auto& own) { return own->GetName() == clip->GetName(); };
    if (std::none_of(clips->begin(), clips->end(), isSame)) clips->push_back(clip);
  };
  // Included files wait until all own clips are read, so own clips win wherever the `also` line
  // stands. Among included files, the first to bring a name wins.
  std::vector<SourceLine> others;
  for (SourceLine& line : readSourceFile(file)) {
    if (line.word == "clip")
      add(std::make_shared<AnimationClip>(line));
    else if (line.word == "also")
      others.push_back(std::move(line));
    else
      throw SourceError(line, "expected a clip, not \"" + line.word + "\"");
  }
  for (const SourceLine& line : others) {
    const auto more = loadAnimationClips(line.Argument(0, "a path"));
    if (!more) throw SourceError(line, "there are no clips \"" + line.arguments[0] + "\"");
    for (auto& clip : *more) add(clip);
  }
  return clips;
}

std::shared_ptr<const AnimationClipList> loadAnimationClips(const std::string& path) {
  static ResourceCache<const AnimationClipList> cache({".clips"}, cache.eUntilReleased);
  static int s_depth = 0;  // the nesting depth of `also` files
  // Stops files that include each other in a circle. The null makes the including file fail as
  // well, and so on up the chain.
  if (s_depth > 4) return nullptr;
  s_depth++;
  const auto clips = cache.Get(path, [](const std::string& file) -> std::shared_ptr<const AnimationClipList> {
    // Catching the error inside the loader also makes sure that the depth is counted down again
    // below.
    try {
      return readClips(file);
    } catch (const SourceError& error) {
      logError(error.what());
      return nullptr;
    }
  });
  s_depth--;
  return clips;
}
