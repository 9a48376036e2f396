/*
 * Fills the resource from a file and answers questions about what was read. Load prefers the
 * binary file and turns to XML only when there is none; the ending of the name then chooses
 * between the two dialects. ParseAEB reads the shared tables of frames and layers first, because
 * tracks refer to them by index, and then the sequences. Results are added to the sequences
 * already held, so a resource is meant to be loaded once.
 */
#include "Kiv/SVG/SVGAnimationResource.h"

#include <algorithm>

#include "Kiv/SVG/Aeb.h"
#include "Kiv/SVG/SVGGroup.h"
#include "Kiv/SVG/XmlValues.h"
#include "core/framework/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/files/Resources.h"
#include "engine/files/Xml.h"

void SVGAnimationResource::Load(const std::string& fileName, SVGGroup* sourceHierarchy) {
  const std::string& root = Kiv::EngineConfig::ASSET_MANAGER_ROOT;
  // A leading slash means a path from the root of the assets, anything else one below SVG/. The
  // name is cut at its first dot: "menu/intro.xml" leads to "SVG/menu/intro.aeb".
  const std::string path = fileName.starts_with('/') ? fileName.substr(1) : "SVG/" + fileName;
  if (const auto bytes = Resources::LoadBytes(root + path.substr(0, path.find('.')) + ".aeb")) {
    if (!ParseAEB(*bytes)) logError("Damaged animation: " + fileName);
    // A damaged binary file ends the loading too; the XML is not tried in its place.
    return;
  }
  const bool isUIT = fileName.rfind(".uit") != fileName.npos;
  const auto text =
      Resources::LoadText(root + "SVG/" + (isUIT ? fileName : fileName.substr(0, fileName.rfind(".xml"))));
  // The ending .xml is cut off before loading, while a .uit name is used whole.
  pugi::xml_document document;
  if (!text || !readXml(*text, document)) return;
  if (isUIT)
    ParseUIT(document.document_element(), sourceHierarchy);
  else
    Parse(document.document_element());
}

// ---- the binary format ----

bool SVGAnimationResource::ParseAEB(std::string_view bytes) {
  const Aeb::Reader file(bytes);
  if (!file.IsGood()) return false;
  const Aeb::AebHeader& header = file.GetHeader();
  const Aeb::StringTable strings(file);
  const float rate = SVGAnimation::SoundFrameRate(header.framerate);
  std::vector<Aeb::AebFrame> frames;
  // Reading stops at the first record that cannot be read, so the list may be shorter than the
  // header says. The range check on each track below relies on the size of this list, not on the
  // header.
  for (auto table = file.GetTable(header.frametable); const auto frame = Aeb::AebFrame::ReadFrame(table);)
    frames.push_back(*frame);
  std::vector<std::string> bindings;
  for (auto table = file.GetTable(header.layertable); const auto layer = Aeb::AebLayer::ReadLayer(table);)
    bindings.emplace_back(strings.Get(layer->name));

  // Sequences are gathered here and handed over at the end, so a file that turns out damaged
  // halfway leaves the members untouched.
  std::vector<SVGAnimation> animations;
  // One view serves both loops, since the tracks of a sequence follow directly behind its own
  // record. Each read moves it on, so no record may be skipped.
  std::string_view records = file.GetTable(header.sequencetable);
  for (int i = 0; i < header.sequencetable.count; i++) {
    const auto sequence = Aeb::AebSequence::ReadSequence(records);
    if (!sequence) return false;
    SVGAnimation& animation = animations.emplace_back();
    animation.SetFrameRate(rate);
    animation.SetName(strings.Get(sequence->name));
    for (int local = 0; local < sequence->numTracks; local++) {
      const auto track = Aeb::AebTrack::ReadTrack(records);
      // The signs are checked before the casts, as a negative number would become a huge size.
      // With 10 frames, a track from frame 8 may have 2 frames but not 3.
      if (!track || track->layerId < 0 || size_t(track->layerId) >= bindings.size() || track->frameId < 0 ||
          track->numFrames < 0 || size_t(track->frameId) + size_t(track->numFrames) > frames.size())
        return false;
      // Here local equals the index that AddNode gives next. If two tracks name the same layer,
      // the later one wins.
      animation.SetRemap(track->layerId, local);
      AnimNode& node = animation.AddNode();
      node.SetName(bindings[size_t(track->layerId)]);
      for (int k = 0; k < track->numFrames; k++) {
        const Aeb::AebFrame& key = frames[size_t(track->frameId + k)];
        // Times in the file count frames: 15 at a rate of 30 becomes 0.5 seconds. Of the colour
        // only the alpha is used, as the opacity.
        node.AddKey(key.t / rate, {.m_Position = {key.px, key.py},
                                   .m_Anchor = {key.ax, key.ay},
                                   .m_Scale = {key.sx, key.sy},
                                   .m_Rotation = key.r,
                                   .m_Opacity = Aeb::toColour(key.c).a});
      }
      node.Close(sequence->duration / rate);
    }
  }
  for (auto table = file.GetTable(header.markertable); const auto marker = Aeb::AebMarker::ReadMarker(table);) {
    const std::string_view name = strings.Get(marker->name);
    // A marker without a name goes by its id.
    m_Markers.push_back({std::string(name.empty() ? strings.Get(marker->id) : name), marker->time, false, ""});
  }
  // Nothing can fail from here on. Version 2 makes HasBindings() true, so entities are bound by
  // the list of layers.
  m_Version = 2;
  m_Bindings = std::move(bindings);
  std::move(animations.begin(), animations.end(), std::back_inserter(m_pAnimations));
  return true;
}

// ---- questions ----

const SVGAnimation* SVGAnimationResource::GetSequence(int index) const {
  // The pointer holds only until another sequence is added, which may move them all.
  return index >= 0 && index < GetNumSequences() ? &m_pAnimations[size_t(index)] : nullptr;
}

const SVGAnimation* SVGAnimationResource::FindSequence(std::string_view name) const {
  const auto found = std::find_if(m_pAnimations.begin(), m_pAnimations.end(),
                                  [&](const SVGAnimation& animation) { return isSameWord(animation.GetName(), name); });
  return found == m_pAnimations.end() ? nullptr : &*found;
}

const SVGAnimationMarker* SVGAnimationResource::FindMarker(std::string_view name) const {
  const auto found = std::find_if(m_Markers.begin(), m_Markers.end(),
                                  [&](const SVGAnimationMarker& marker) { return marker.m_Name == name; });
  return found == m_Markers.end() ? nullptr : &*found;
}

void SVGAnimationResource::ClearRemaps() {
  // The tracks stay; GetRemap just answers -1 for every binding until SetRemap is called again.
  for (SVGAnimation& animation : m_pAnimations) animation.ClearRemap();
}

int SVGAnimationResource::BindingOf(const std::string& name) {
  const auto known = std::find(m_Bindings.begin(), m_Bindings.end(), name);
  // The place is worked out before the push, which may invalidate the iterator. With the names a
  // and b known, b gives 1, and c gives 2 and is appended.
  const int binding = int(known - m_Bindings.begin());
  if (known == m_Bindings.end()) m_Bindings.push_back(name);
  return binding;
}
