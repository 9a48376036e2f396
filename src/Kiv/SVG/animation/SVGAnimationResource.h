#pragma once
#include <deque>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Kiv/SVG/animation/SVGAnimation.h"
#include "Kiv/SVG/formats/Aeb.h"

namespace pugi {
class xml_document;
class xml_node;
}  // namespace pugi

class SVGGroup;

// The animation sequences of one file, in the binary format or in one of two XML dialects.
//
// Tracks find their entities through the file's list of bindings, which holds the entities' names. Files without such a
// list name the entity in each track.
class SVGAnimationResource {
 public:
  // Loads a file relative to the scene folder and adds its sequences. Returns false for a missing or damaged file:
  // nothing is kept of a binary file, while an XML file keeps what came before the damage.
  bool Load(const std::string& fileName) { return LoadInner(fileName, nullptr); }
  // In the UIT dialect, values that a track omits are taken from the entities of `sourceHierarchy`, which may be null.
  bool LoadInner(const std::string& fileName, SVGGroup* sourceHierarchy);
  // Reads `document` if it is given, else the file.
  bool LoadUIT(const std::string& fileName, SVGGroup* sourceHierarchy, const pugi::xml_document* document);
  void UnLoad() {}  // keeps the sequences, because players may still point at them
  bool IsLoadedUIT() const { return m_UITParsed; }
  bool IsLoaded() const { return m_UITParsed; }  // only the UIT format sets this

  bool ParseAEB(std::string_view bytes);
  bool ParseUIT(const pugi::xml_node& root, SVGGroup* sourceHierarchy);
  bool Parse(const pugi::xml_node& root);
  // Adds the names of an element, its descendants and its later siblings to the bindings.
  void ParseBinding(pugi::xml_node element);
  std::string_view GetStringFromAEBTable(int startIndex) const;  // empty for an offset outside the table

  int GetNumSequences() const { return int(m_pAnimations.size()); }
  const SVGAnimation* GetSequence(int index) const;               // null when the index is out of range
  const SVGAnimation* FindSequence(std::string_view name) const;  // ignores case
  int GetNumMarkers() const { return int(m_Markers.size()); }
  const SVGAnimationMarker& GetMarker(int index) const { return m_Markers[size_t(index)]; }
  const SVGAnimationMarker* FindMarker(std::string_view name) const;
  int GetNumBindings() const { return int(m_Bindings.size()); }
  const std::string& GetBinding(int index) const { return m_Bindings[size_t(index)]; }
  int GetVersion() const { return m_Version; }
  // True when entities are bound through the list of bindings.
  bool HasBindings() const { return m_Version > 1 && !m_UITParsed; }
  // From then on all players use the bound ids as track indices.
  void ClearRemaps();

 private:
  void ReadMarkers(std::string_view records);
  bool ParseMarkers(const pugi::xml_node& markers);
  bool ParseSequence(const pugi::xml_node& node, float frameRate);
  bool ParseTrack(const pugi::xml_node& node, SVGAnimation& animation, float duration);
  void ParseTrackUIT(const pugi::xml_node& node, SVGAnimation& animation, float duration, SVGGroup* sourceHierarchy);
  int BindingOf(const std::string& name);

  int m_Version = 0;
  std::deque<SVGAnimation> m_pAnimations;  // a deque keeps their addresses stable when more are loaded
  std::vector<SVGAnimationMarker> m_Markers;
  std::vector<std::string> m_Bindings;
  bool m_UITParsed = false;
  std::optional<Aeb::StringTable> m_AEBStringTable;
};
