/*
 * Reads the two XML dialects into sequences, tracks and keys. Parse handles the one with a
 * version, whose times are in seconds; ParseUIT handles animations inside a scene, whose times
 * count frames and are divided by the rate. In both, a pose is carried from key to key, so a key
 * needs to give only what changes. Each track is entered in the remap table of its sequence just
 * before it is added, while the number of nodes is still its index to be.
 */
#include <algorithm>
#include <cmath>

#include "Kiv/SVG/SVGAnimationResource.h"
#include "Kiv/SVG/SVGGroup.h"
#include "Kiv/SVG/XmlValues.h"
#include "engine/base/Numbers.h"
#include "engine/files/Xml.h"

namespace {

constexpr int kMostGroups = 4096;  // numbers of groups that a file may give

// The first two of exactly three numbers; anything else leaves the value as it is.
void readPair(const pugi::xml_node& node, Vector2& value) {
  if (!node) return;
  const auto parts = splitAt(" ,", node.child_value());
  float x = 0, y = 0, unused = 0;
  // The third number is not used, but it has to be there and be readable, or the pair is refused
  // as a whole.
  if (parts.size() == 3 && readNumber(parts[0], x) && readNumber(parts[1], y) && readNumber(parts[2], unused))
    value = {x, y};
}

}  // namespace

// ---- the dialect with a version ----

bool SVGAnimationResource::Parse(const pugi::xml_node& root) {
  if (root.name() != std::string_view("animation")) return false;
  m_Version = xmlInt(root, "version", m_Version);
  const pugi::xml_node meta = root.child("meta");
  ParseMarkers(meta.child("markers"));
  // The bindings must be read before the sequences, because ParseTrack checks ids against them and
  // takes the names of its tracks from them.
  if (m_Version > 1) ParseBinding(meta.child("binding"));
  const float rate = xmlFloat(meta, "framerate", SVGAnimation::kUsualFrameRate);
  for (const pugi::xml_node& sequence : root.children("sequence")) ParseSequence(sequence, rate);
  return true;
}

void SVGAnimationResource::ParseMarkers(const pugi::xml_node& markers) {
  for (const pugi::xml_node& node : markers.children("marker")) {
    const std::string name = node.attribute("name").value(), event = node.attribute("event").value();
    // An id stands in for a missing name, and a marker counts as an event when its event text is
    // not empty.
    m_Markers.push_back(
        {name.empty() ? node.attribute("id").value() : name, xmlFloat(node, "time"), !event.empty(), event});
  }
}

// Numbers the elements in the order in which they open, parents before their children: if a holds
// b and c follows a, they get 0, 1 and 2. The ids of the tracks count in this order, so the
// recursion must come after the push.
void SVGAnimationResource::ParseBinding(const pugi::xml_node& parent) {
  for (const pugi::xml_node& node : parent.children()) {
    if (node.type() != pugi::node_element) continue;
    m_Bindings.emplace_back(node.attribute("name").value());
    ParseBinding(node);
  }
}

void SVGAnimationResource::ParseSequence(const pugi::xml_node& node, float frameRate) {
  SVGAnimation& animation = m_pAnimations.emplace_back();
  animation.SetFrameRate(frameRate);
  animation.SetName(node.attribute("name").value());
  for (const pugi::xml_node& track : node.children("track")) ParseTrack(track, animation, xmlFloat(node, "duration"));
}

void SVGAnimationResource::ParseTrack(const pugi::xml_node& node, SVGAnimation& animation, float duration) {
  // From version 2 on, "id" is a number in the list of bindings. Before that, "groupid" is the
  // number and "id" is the name of the track.
  const bool hasBindings = m_Version > 1;
  const int binding = xmlInt(node, hasBindings ? "id" : "groupid", -1);
  // The limit keeps a single large number from growing the remap table without bound. With
  // bindings it is the length of their list; without them the numbers 0 to 4095 pass. A track
  // outside the limit is still added, but no binding leads to it.
  if (binding >= 0 && size_t(binding) < std::max(m_Bindings.size(), size_t(hasBindings ? 0 : kMostGroups)))
    animation.SetRemap(binding, animation.NumNodes());
  AnimNode& track = animation.AddNode();
  if (!hasBindings)
    track.SetName(node.attribute("id").value());
  else if (const size_t named = size_t(std::max(binding, 0)); named < m_Bindings.size())
    track.SetName(m_Bindings[named]);

  // Lives outside the loop so that each frame starts from the one before it. Until a frame sets a
  // part, the default pose holds.
  SVGAnimationFrame pose;
  float time = 0;
  for (const pugi::xml_node& frame : node.children("frame")) {
    // A frame without a time falls on the time of the previous one.
    time = xmlFloat(frame, "time", time);
    readPair(frame.child("a"), pose.m_Anchor);
    readPair(frame.child("p"), pose.m_Position);
    readPair(frame.child("s"), pose.m_Scale);
    float degrees = 0;
    if (readNumber(frame.child("r").child_value(), degrees)) pose.m_Rotation = degrees * kDegrees;
    readNumber(frame.child("o").child_value(), pose.m_Opacity);
    track.AddKey(time, pose);
  }
  track.Close(duration);
}

// ---- the animations within a scene ----

bool SVGAnimationResource::ParseUIT(const pugi::xml_node& root, SVGGroup* sourceHierarchy) {
  const pugi::xml_node animations = root.child("animations");
  // The rate is made sound before it is used, because the lengths below are divided by it.
  const float rate = SVGAnimation::SoundFrameRate(xmlFloat(animations, "fps", SVGAnimation::kUsualFrameRate));
  for (const pugi::xml_node& node : animations.children("anim")) {
    SVGAnimation& animation = m_pAnimations.emplace_back();
    animation.SetFrameRate(rate);
    animation.SetName(node.attribute("name").value());
    for (const pugi::xml_node& entity : node.children("e"))
      if (!*entity.attribute("nobind").value() && entity.child("k"))
        ParseTrackUIT(entity, animation, xmlFloat(node, "length") / rate, sourceHierarchy);
  }
  // Set even when the scene has no animations. It makes HasBindings() false, whatever the version
  // is.
  m_UITParsed = true;
  return true;
}

void SVGAnimationResource::ParseTrackUIT(const pugi::xml_node& node, SVGAnimation& animation, float duration,
                                         SVGGroup* sourceHierarchy) {
  const std::string name = node.attribute("name").value();
  // The list of bindings is shared by all sequences of the file, so an entity has the same number
  // in each of them, while its track may have a different index.
  animation.SetRemap(BindingOf(name), animation.NumNodes());
  AnimNode& track = animation.AddNode();
  track.SetName(name);

  SVGAnimationFrame pose;
  // What no key mentions keeps the value that the entity has in the scene, instead of jumping to
  // the default pose.
  if (SVGEntity* entity = sourceHierarchy ? sourceHierarchy->Find(name) : nullptr) {
    const Quaternion& turn = entity->GetRotation();
    pose.m_Position = Vector2(entity->GetPosition());
    pose.m_Scale = Vector2(entity->GetScale());
    // Gets the angle back from a turn about the z axis: z and w both near 0.707 give half of pi, a
    // quarter turn.
    pose.m_Rotation = 2 * std::atan2(turn.z, turn.w);
    pose.m_Opacity = entity->GetOpacity();
  }
  float time = 0;
  for (const pugi::xml_node& key : node.children("k")) {
    // At 30 frames a second, a "t" of 45 becomes 1.5 seconds. A key without one keeps the time of
    // the key before.
    if (const auto frames = numberOf(key, "t")) time = *frames / animation.GetFrameRate();
    // Values that a tool worked out in between stand behind "i-"; those that somebody set count more.
    for (const std::string prefix : {"i-", ""}) {
      const auto called = [&](const char* value) { return prefix + value; };
      // A value that is absent falls back to the pose so far, first that of the previous key and
      // then that of the "i-" pass.
      pose.m_Position = pairOf(key, called("dx").c_str(), called("dy").c_str()).value_or(pose.m_Position);
      pose.m_Scale = pairOf(key, called("sx").c_str(), called("sy").c_str()).value_or(pose.m_Scale);
      if (const auto degrees = numberOf(key, called("r").c_str())) pose.m_Rotation = *degrees * kDegrees;
      pose.m_Opacity = numberOf(key, called("o").c_str()).value_or(pose.m_Opacity);
    }
    track.AddKey(time, pose);
  }
  track.Close(duration);
}
