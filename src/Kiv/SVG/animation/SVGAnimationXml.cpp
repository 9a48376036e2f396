/*
 * Builds sequences from XML: Parse reads animation files, and ParseUIT reads the animations inside
 * a UIT scene. Both append to the resource's sequences and carry a pose from key to key, so a key
 * needs to state only what changes. Parse must read the bindings before the tracks, which refer to
 * them by number, while ParseUIT collects bindings as tracks name them. Parse stops at a damaged
 * track and reports failure, whereas ParseUIT always returns true.
 */
#include <algorithm>
#include <array>
#include <cmath>

#include "Kiv/SVG/animation/SVGAnimationResource.h"
#include "Kiv/SVG/formats/XmlValues.h"
#include "Kiv/SVG/scene/SVGGroup.h"
#include "core/framework/debug/Debug.h"
#include "engine/base/Numbers.h"
#include "engine/files/Xml.h"

namespace {

constexpr int kMaxBindings = 0x10000;  // an entity stores its binding in 16 bits

// Keeps the value when the attribute is missing. Returns false when the attribute is not a number.
template <class Number>
bool readOptional(const pugi::xml_node& node, const char* name, Number& value) {
  // The caller puts the default into `value` beforehand.
  const pugi::xml_attribute attribute = node.attribute(name);
  return !attribute || readNumber(attribute.value(), value);
}

// Returns the numbers in an element's text, or nothing unless there are exactly that many valid numbers.
template <size_t kCount>
std::optional<std::array<float, kCount>> numbersIn(const pugi::xml_node& node) {
  const auto parts = splitAt(" ,", node.child_value());
  // A missing element or a wrong count is passed over silently; only text that is not a number is
  // logged.
  if (!node || parts.size() != kCount) return std::nullopt;
  std::array<float, kCount> numbers{};
  for (size_t i = 0; i < kCount; i++) {
    if (readNumber(parts[i], numbers[i])) continue;
    Kiv::Debug::Log("Parse failed", parts[i]);
    return std::nullopt;
  }
  return numbers;
}

// Values that are missing or invalid in the frame keep their previous value.
void readPose(const pugi::xml_node& frame, SVGAnimationFrame& pose) {
  // The first three elements must hold three numbers, of which the third is dropped because the
  // pose is flat. Rotation is a single number in degrees.
  if (const auto a = numbersIn<3>(frame.child("a"))) pose.SetAnchor((*a)[0], (*a)[1]);
  if (const auto p = numbersIn<3>(frame.child("p"))) pose.SetPosition((*p)[0], (*p)[1]);
  if (const auto s = numbersIn<3>(frame.child("s"))) pose.SetScale((*s)[0], (*s)[1]);
  if (const auto r = numbersIn<1>(frame.child("r"))) pose.SetRotation((*r)[0] * kDegrees);
  readNumber(frame.child("o").child_value(), pose.m_Colour.a);
}

}  // namespace

// ---- animation files ----

bool SVGAnimationResource::Parse(const pugi::xml_node& root) {
  if (root.name() != std::string_view("animation")) return false;
  // A bad version is logged but does not stop the load. In a new resource it stays 0, so tracks
  // are then read by the rules for files without bindings.
  if (!readNumber(root.attribute("version").value(), m_Version)) Kiv::Debug::Log("Parse failed", "version");
  const pugi::xml_node meta = root.child("meta");
  float rate = SVGAnimation::kDefaultFrameRate;
  if (!meta || !readOptional(meta, "framerate", rate) || !ParseMarkers(meta.child("markers"))) return false;
  // Has to come before the sequences, since ParseTrack checks its ids against the bindings and
  // copies their names. ParseBinding walks the siblings itself, so it gets only the first child.
  if (m_Version > 1) ParseBinding(meta.child("binding").first_child());
  for (const pugi::xml_node& sequence : root.children("sequence"))
    if (!ParseSequence(sequence, rate)) return false;
  return true;
}

bool SVGAnimationResource::ParseMarkers(const pugi::xml_node& markers) {
  for (const pugi::xml_node& node : markers.children("marker")) {
    // A marker without a name goes by its id, and one with a non-empty event text is flagged as an
    // event.
    const std::string name = node.attribute("name").value(), event = node.attribute("event").value();
    float time = 0;
    if (!readOptional(node, "time", time)) return false;
    m_Markers.push_back({name.empty() ? node.attribute("id").value() : name, time, !event.empty(), event});
  }
  return true;
}

// Numbers the elements in document order, parents before children: an element A containing B,
// followed by C, gives 0, 1 and 2. Text and comments take no number, but an element without a name
// does, as an empty entry, because track ids count it too.
void SVGAnimationResource::ParseBinding(pugi::xml_node element) {
  for (; element; element = element.next_sibling()) {
    if (element.type() != pugi::node_element) continue;
    m_Bindings.emplace_back(element.attribute("name").value());
    ParseBinding(element.first_child());
  }
}

bool SVGAnimationResource::ParseSequence(const pugi::xml_node& node, float frameRate) {
  int tracks = 0;
  float duration = 0;
  // Checked before the sequence is added, so a bad attribute here leaves no empty sequence behind.
  if (!readOptional(node, "tracks", tracks) || !readOptional(node, "duration", duration)) return false;
  SVGAnimation& animation = m_pAnimations.emplace_back();
  animation.SetFrameRate(frameRate);
  animation.SetName(node.attribute("name").value());
  for (const pugi::xml_node& track : node.children("track"))
    if (!ParseTrack(track, animation, duration)) return false;
  return true;
}

bool SVGAnimationResource::ParseTrack(const pugi::xml_node& node, SVGAnimation& animation, float duration) {
  const bool hasBindings = m_Version > 1;
  // With bindings, "id" is an index into them. Without, "groupid" is the number and "id" holds the
  // entity's name.
  const char* const attribute = hasBindings ? "id" : "groupid";
  int binding = 0;
  if (!readOptional(node, attribute, binding)) return false;
  // With 5 bindings, ids 0 to 4 pass. A missing attribute counts as 0, so a file with an empty
  // list of bindings has every track refused.
  if (binding < 0 || binding >= (hasBindings ? GetNumBindings() : kMaxBindings)) return false;
  // Done before AddNode, while NumNodes is still the index that the new track will get. A track
  // without the attribute gets no remap.
  if (node.attribute(attribute)) animation.SetRemap(binding, animation.NumNodes());
  AnimNode& track = animation.AddNode();
  track.SetName(hasBindings ? GetBinding(binding) : node.attribute("id").value());

  // Lives outside the loop so that each frame starts from the one before. If the first frame sets
  // the position to 10, 20 and the second only a rotation, the second key is still at 10, 20. The
  // time carries over in the same way.
  AnimKey key;
  key.Data.SetIdentity();
  for (const pugi::xml_node& frame : node.children("frame")) {
    if (!readOptional(frame, "time", key.Time)) return false;
    readPose(frame, key.Data);
    track.AddKey(key);
  }
  track.Close(duration);
  return true;
}

// ---- animations in UIT scenes ----

bool SVGAnimationResource::ParseUIT(const pugi::xml_node& root, SVGGroup* sourceHierarchy) {
  // A scene without this element yields no sequences but still counts as parsed.
  const pugi::xml_node animations = root.child("animations");
  const float rate = SVGAnimation::ValidFrameRate(xmlFloat(animations, "fps", SVGAnimation::kDefaultFrameRate));
  for (const pugi::xml_node& node : animations.children("anim")) {
    SVGAnimation& animation = m_pAnimations.emplace_back();
    animation.SetFrameRate(rate);
    animation.SetName(node.attribute("name").value());
    int tracks = 0;
    for (const pugi::xml_node& entity : node.children("e")) {
      // Any non-empty value excludes the entity, even "0" or "false".
      if (*entity.attribute("nobind").value()) continue;
      // Entities without keys are counted too. If the second of three has none, the first and
      // third become tracks 0 and 1, and an empty track 2 is added after them.
      tracks++;
      if (entity.child("k")) ParseTrackUIT(entity, animation, numberOrZero(node, "length") / rate, sourceHierarchy);
    }
    while (animation.NumNodes() < tracks) animation.AddNode();  // empty tracks come last
  }
  // Also turns HasBindings off, whatever the version.
  m_UITParsed = true;
  return true;
}

void SVGAnimationResource::ParseTrackUIT(const pugi::xml_node& node, SVGAnimation& animation, float duration,
                                         SVGGroup* sourceHierarchy) {
  const std::string name = node.attribute("name").value();
  // A name has the same binding in all sequences of the file, so an entity needs to be bound only
  // once. NumNodes is read before AddNode to give the index of the new track.
  animation.SetRemap(BindingOf(name), animation.NumNodes());
  AnimNode& track = animation.AddNode();
  track.SetName(name);

  SVGAnimationFrame pose;
  pose.SetIdentity();
  // Without a matching entity, the track starts from the identity pose.
  if (SVGEntity* entity = sourceHierarchy ? sourceHierarchy->Find(name) : nullptr) {
    const Quaternion& rotation = entity->GetRotation();
    pose.m_Position = Vector2(entity->GetPosition());
    pose.m_Scale = Vector2(entity->GetScale());
    // Recovers the angle of a turn about the z axis in radians: for 90 degrees, z and w are both
    // about 0.707, atan2 gives 45 degrees, and doubling restores 90.
    pose.m_Rotation = 2 * std::atan2(rotation.z, rotation.w);
    pose.SetOpacity(entity->GetOpacity());
  }
  float time = 0;
  for (const pugi::xml_node& key : node.children("k")) {
    // Times are in frames: 45 at 30 per second is 1.5 seconds. A key without a time shares that of
    // the key before it, or 0 if it is the first.
    if (!textOf(key, "t").empty()) time = numberOrZero(key, "t") / animation.GetFrameRate();
    // Values interpolated by a tool have the prefix "i-"; authored values override them.
    for (const std::string prefix : {"i-", ""}) {
      const auto called = [&](const char* value) { return prefix + value; };
      // Values that this pass does not find stay as they are. The temporary strings last until the
      // end of the statement, so the pointers are valid during the call.
      pose.m_Position = pairOf(key, called("dx").c_str(), called("dy").c_str()).value_or(pose.m_Position);
      pose.m_Scale = pairOf(key, called("sx").c_str(), called("sy").c_str()).value_or(pose.m_Scale);
      if (const auto degrees = numberOf(key, called("r").c_str())) pose.m_Rotation = *degrees * kDegrees;
      if (const auto opacity = numberOf(key, called("o").c_str())) pose.SetOpacity(*opacity);
    }
    track.AddKey({time, pose});
  }
  track.Close(duration);
}
