/*
 * Fills the resource from an animation file and answers lookups of its sequences, markers and
 * bindings. LoadInner tries the binary file first and turns to XML only when there is none.
 * ParseAEB loads the shared tables before the sequences, because tracks refer to keys and names by
 * position in those tables. It gathers the result in local variables and moves it into the members
 * once all sequences are read, so a damaged binary file changes nothing.
 */
#include "Kiv/SVG/animation/SVGAnimationResource.h"

#include <algorithm>

#include "Kiv/SVG/formats/XmlValues.h"
#include "Kiv/SVG/scene/SVGGroup.h"
#include "core/framework/config/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/files/Resources.h"

namespace {

// The tables of a binary file that its sequences refer to.
struct AebTables {
  explicit AebTables(const Aeb::Reader& file)
      : strings(file), frameRate(SVGAnimation::ValidFrameRate(file.GetHeader().framerate)) {
    // Reads until ReadFrame finds no further record. Frame numbers become seconds here: frame 15
    // at 30 frames per second gets the time 0.5.
    for (auto table = file.GetTable(file.GetHeader().frametable); const auto frame = Aeb::AebFrame::ReadFrame(table);)
      keys.push_back({frame->t / frameRate,
                      {.m_Position = {frame->px, frame->py},
                       .m_Anchor = {frame->ax, frame->ay},
                       .m_Scale = {frame->sx, frame->sy},
                       .m_Rotation = frame->r,
                       .m_Colour = Aeb::toColour(frame->c)}});
    // The order of the layers must be kept, because a track's layerId is an index into this list.
    for (auto table = file.GetTable(file.GetHeader().layertable); const auto layer = Aeb::AebLayer::ReadLayer(table);)
      bindings.emplace_back(strings.Get(layer->name));
  }

  Aeb::StringTable strings;
  float frameRate;
  // The keys of all tracks in one list; a track owns the run of numFrames keys that starts at
  // frameId.
  std::vector<AnimKey> keys;
  std::vector<std::string> bindings;
};

// Removes a sequence and its tracks from the front of `records`. Returns false when the records end too early or refer
// to entries that the tables do not have.
bool readSequence(std::string_view& records, const AebTables& tables, SVGAnimation& animation) {
  const auto sequence = Aeb::AebSequence::ReadSequence(records);
  if (!sequence || sequence->numTracks < 0) return false;
  animation.SetFrameRate(tables.frameRate);
  animation.SetName(tables.strings.Get(sequence->name));
  for (int local = 0; local < sequence->numTracks; local++) {
    const auto track = Aeb::AebTrack::ReadTrack(records);
    // The signs are tested before the casts, since a negative number would turn into a huge
    // size_t. With 10 keys, a track at frameId 8 may have 2 frames (8 + 2 = 10) but not 3.
    if (!track || track->layerId < 0 || size_t(track->layerId) >= tables.bindings.size() || track->frameId < 0 ||
        track->numFrames < 0 || size_t(track->frameId) + size_t(track->numFrames) > tables.keys.size())
      return false;
    // An entity bound to this layer finds its track at position `local`, which is also the index
    // of the node added next.
    animation.SetRemap(track->layerId, local);
    AnimNode& node = animation.AddNode();
    node.SetName(tables.bindings[size_t(track->layerId)]);
    node.NumKeys(track->numFrames + 1);
    for (int k = 0; k < track->numFrames; k++) node.AddKey(tables.keys[size_t(track->frameId + k)]);
    // The duration is counted in frames like the key times, so 60 frames at 30 per second close
    // the track at 2 seconds.
    node.Close(sequence->duration / tables.frameRate);
  }
  return true;
}

}  // namespace

bool SVGAnimationResource::LoadInner(const std::string& fileName, SVGGroup* sourceHierarchy) {
  // A leading slash means a path from the asset root instead of the scene folder. The binary name
  // is cut at the first dot: "menu/intro.xml" is looked up as "SVG/menu/intro.aeb".
  const std::string path = fileName.starts_with('/') ? fileName.substr(1) : "SVG/" + fileName;
  const auto bytes =
      Resources::LoadBytes(Kiv::EngineConfig::ASSET_MANAGER_ROOT + path.substr(0, path.find('.')) + ".aeb");
  if (!bytes && fileName.rfind(".uit") != fileName.npos) return LoadUIT(fileName, sourceHierarchy, nullptr);
  pugi::xml_document document;
  // A name without ".xml" is passed on whole, because substr accepts npos as a length.
  if (!bytes && !loadXmlAsset("SVG/" + fileName.substr(0, fileName.rfind(".xml")), document)) return false;
  if (bytes ? ParseAEB(*bytes) : Parse(document.document_element())) return true;
  logError("Damaged animation: " + fileName);
  return false;
}

bool SVGAnimationResource::LoadUIT(const std::string& fileName, SVGGroup* sourceHierarchy,
                                   const pugi::xml_document* document) {
  // Must outlive the ParseUIT call, because pugi nodes are only handles into their document. It
  // stays empty when the caller supplies a document.
  pugi::xml_document own;
  if (!document && !loadXmlAsset("SVG/" + fileName, own)) return false;
  return ParseUIT((document ? *document : own).document_element(), sourceHierarchy);
}

// ---- the binary format ----

bool SVGAnimationResource::ParseAEB(std::string_view bytes) {
  const Aeb::Reader file(bytes);
  const Aeb::AebHeader& header = file.GetHeader();
  if (!file.IsGood() || header.sequencetable.count < 0) return false;
  AebTables tables(file);
  std::vector<SVGAnimation> animations;
  std::string_view records = file.GetTable(header.sequencetable);
  // Each sequence is followed directly by its tracks, so a record can be found only by reading all
  // those before it.
  for (int i = 0; i < header.sequencetable.count; i++)
    if (!readSequence(records, tables, animations.emplace_back())) return false;

  // Any version above 1 makes HasBindings true unless a UIT file has been parsed.
  m_Version = 2;
  m_AEBStringTable = std::move(tables.strings);
  m_Bindings = std::move(tables.bindings);
  std::move(animations.begin(), animations.end(), std::back_inserter(m_pAnimations));
  // Has to follow the assignment of m_AEBStringTable, through which the marker names are looked
  // up.
  ReadMarkers(file.GetTable(header.markertable));
  return true;
}

void SVGAnimationResource::ReadMarkers(std::string_view records) {
  while (const auto marker = Aeb::AebMarker::ReadMarker(records)) {
    // A marker whose name is empty goes by its id. Binary markers carry no event.
    const std::string_view name = GetStringFromAEBTable(marker->name);
    m_Markers.push_back(
        {std::string(name.empty() ? GetStringFromAEBTable(marker->id) : name), marker->time, false, ""});
  }
}

// Gives an empty view as long as no binary file has been loaded.
std::string_view SVGAnimationResource::GetStringFromAEBTable(int startIndex) const {
  return m_AEBStringTable ? m_AEBStringTable->Get(startIndex) : std::string_view();
}

// ---- queries ----

const SVGAnimation* SVGAnimationResource::GetSequence(int index) const {
  return index >= 0 && index < GetNumSequences() ? &m_pAnimations[size_t(index)] : nullptr;
}

// When names are repeated, the sequence loaded first wins.
const SVGAnimation* SVGAnimationResource::FindSequence(std::string_view name) const {
  const auto found = std::find_if(m_pAnimations.begin(), m_pAnimations.end(),
                                  [&](const SVGAnimation& animation) { return isSameWord(animation.GetName(), name); });
  return found == m_pAnimations.end() ? nullptr : &*found;
}

// Unlike FindSequence, this respects case. The result points into a vector, so loading more
// markers may invalidate it.
const SVGAnimationMarker* SVGAnimationResource::FindMarker(std::string_view name) const {
  const auto found = std::find_if(m_Markers.begin(), m_Markers.end(),
                                  [&](const SVGAnimationMarker& marker) { return marker.m_Name == name; });
  return found == m_Markers.end() ? nullptr : &*found;
}

// Affects the sequences loaded so far; a later load sets remaps for its own.
void SVGAnimationResource::ClearRemaps() {
  for (SVGAnimation& animation : m_pAnimations) animation.ClearRemap();
}

int SVGAnimationResource::BindingOf(const std::string& name) {
  const auto known = std::find(m_Bindings.begin(), m_Bindings.end(), name);
  // For an unknown name this is the old size, which is the index that push_back then fills: "c"
  // added to {"a", "b"} gets 2.
  const int binding = int(known - m_Bindings.begin());
  if (known == m_Bindings.end()) m_Bindings.push_back(name);
  return binding;
}
