/*
 * Samples eased curves frame by frame and reduces them to few linear keys. bakeTrack starts each
 * frame from the rest pose, lets valueAt and set overwrite the animated values, and then drops the
 * keys that isStraight finds redundant. Tweens need at least one point and strictly ascending
 * frames.
 */
#include "Tween.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Maths.h"

namespace screens {
namespace {

// An unknown channel changes nothing, so this list and isChannel must agree. When two tweens write
// the same value, such as scale and sx, the later one wins.
void set(Key& key, const std::string& channel, float value) {
  if (channel == "x") key.x = value;
  if (channel == "y") key.y = value;
  if (channel == "scale") key.sx = key.sy = value;
  if (channel == "sx") key.sx = value;
  if (channel == "sy") key.sy = value;
  if (channel == "turn") key.rotation = value * kDegrees;
  if (channel == "alpha") key.alpha = value;
}

// Returns whether linear interpolation from `a` to `c` reproduces `b` without a visible error.
bool isStraight(const Key& a, const Key& b, const Key& c) {
  const float ratio = (b.time - a.time) / (c.time - a.time);
  auto error = [ratio](float from, float mid, float to) { return std::abs(from + (to - from) * ratio - mid); };
  // Every value has its own tolerance because the units differ: x may be off by almost half a
  // unit, scale only by .002.
  return error(a.x, b.x, c.x) < .5f && error(a.y, b.y, c.y) < .5f && error(a.sx, b.sx, c.sx) < .002f &&
         error(a.sy, b.sy, c.sy) < .002f && error(a.rotation, b.rotation, c.rotation) < .003f &&
         error(a.alpha, b.alpha, c.alpha) < .005f;
}

}  // namespace

bool isChannel(const std::string& name) {
  static const std::vector<std::string> all{"x", "y", "scale", "sx", "sy", "turn", "alpha"};
  return std::find(all.begin(), all.end(), name) != all.end();
}

float valueAt(const Tween& tween, float frame) {
  auto& p = tween.points;
  // These two returns also cover a single point, and they guarantee that the search below finds a
  // segment.
  if (frame <= p.front().first) return p.front().second;
  if (frame >= p.back().first) return p.back().second;
  size_t i = 0;
  while (p[i + 1].first < frame) i++;
  const float length = p[i + 1].first - p[i].first, t = (frame - p[i].first) / length;
  if (tween.ease == Ease::Linear) return p[i].second + (p[i + 1].second - p[i].second) * t;

  // A cubic curve through the points. Its slope is 0 at turning points; at the ends it depends on the easing.
  auto averageSlope = [&](size_t k) { return (p[k + 1].second - p[k].second) / (p[k + 1].first - p[k].first); };
  // Between points this is the harmonic mean, which keeps the curve from overshooting: slopes 1
  // and 3 give 1.5, 2 and -1 give 0. At an end, 3 times the average makes a two-point Out curve 1
  // - (1 - t)^3, which is at .875 halfway.
  auto slope = [&](size_t k) {
    if (k == 0) return tween.ease == Ease::Out ? 3 * averageSlope(0) : 0;
    if (k + 1 == p.size()) return tween.ease == Ease::In ? 3 * averageSlope(k - 1) : 0;
    const float before = averageSlope(k - 1), after = averageSlope(k);
    return before * after <= 0 ? 0 : 2 * before * after / (before + after);
  };
  // Slopes are per frame, but the cubic runs over t from 0 to 1, hence the factor.
  const float a = p[i].second, b = p[i + 1].second, va = slope(i) * length, vb = slope(i + 1) * length;
  const float t2 = t * t, t3 = t2 * t;
  return a * (2 * t3 - 3 * t2 + 1) + va * (t3 - 2 * t2 + t) + b * (3 * t2 - 2 * t3) + vb * (t3 - t2);
}

Track bakeTrack(const Entity& rest, const std::vector<Tween>& tweens, float length) {
  std::vector<Key> all;
  for (float frame = 0; frame <= length; frame++) {
    Key key{frame, rest.x, rest.y, rest.sx, rest.sy, rest.rotation, float(rest.tint.a) / 255.f};
    for (auto& tween : tweens) set(key, tween.channel, valueAt(tween, frame));
    all.push_back(key);
  }
  Track track{rest.name, {all.front()}};
  // From each kept key, reach as far as all skipped keys stay on the line. The next key is always
  // reachable, so every round advances, and the last frame is kept. A linear move over 10 frames
  // leaves keys 0 and 10.
  for (size_t from = 0; from + 1 < all.size();) {
    auto reaches = [&](size_t end) {
      for (size_t k = from + 1; k < end; k++)
        if (!isStraight(all[from], all[k], all[end])) return false;
      return true;
    };
    size_t to = from + 1;
    while (to + 1 < all.size() && reaches(to + 1)) to++;
    track.keys.push_back(all[to]);
    from = to;
  }
  return track;
}

}  // namespace screens
