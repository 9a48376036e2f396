#pragma once
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "Kiv/SVG/SVGAnimation.h"

class SVGGroup;

// The animations of one file: sequences by name, and the entities that they move. It is read from the binary format, or
// else from one of two XML dialects.
//
// Entities are bound by the place of their name in the list of bindings, or, for the dialects without such a list, by
// the names of the tracks.
class SVGAnimationResource {
 public:
  // Relative to the folder of the scenes. What is missing or damaged leaves this empty.
  void Load(const std::string& fileName, SVGGroup* sourceHierarchy = nullptr);
  bool ParseAEB(std::string_view bytes);
  // Takes what a track does not tell from the entities of `sourceHierarchy`, if there is one.
  bool ParseUIT(const pugi::xml_node& root, SVGGroup* sourceHierarchy);
  bool Parse(const pugi::xml_node& root);

  int GetNumSequences() const { return int(m_pAnimations.size()); }
  const SVGAnimation* GetSequence(int index) const;               // null for an index that there is not
  const SVGAnimation* FindSequence(std::string_view name) const;  // whatever its letters' case
  int GetNumMarkers() const { return int(m_Markers.size()); }
  const SVGAnimationMarker& GetMarker(int index) const { return m_Markers[size_t(index)]; }
  const SVGAnimationMarker* FindMarker(std::string_view name) const;
  int GetNumBindings() const { return int(m_Bindings.size()); }
  const std::string& GetBinding(int index) const { return m_Bindings[size_t(index)]; }
  int GetVersion() const { return m_Version; }
  bool IsLoadedUIT() const { return m_UITParsed; }
  // Whether entities are bound by the list of bindings.
  bool HasBindings() const { return m_Version > 1 && !m_UITParsed; }
  // From then on tracks are found by their own numbers, for everybody who plays this.
  void ClearRemaps();

 private:
  void ParseMarkers(const pugi::xml_node& markers);
  void ParseBinding(const pugi::xml_node& parent);
  void ParseSequence(const pugi::xml_node& node, float frameRate);
  void ParseTrack(const pugi::xml_node& node, SVGAnimation& animation, float duration);
  void ParseTrackUIT(const pugi::xml_node& node, SVGAnimation& animation, float duration, SVGGroup* sourceHierarchy);
  int BindingOf(const std::string& name);

  int m_Version = 0;
  std::vector<SVGAnimation> m_pAnimations;
  std::vector<SVGAnimationMarker> m_Markers;
  std::vector<std::string> m_Bindings;
  bool m_UITParsed = false;
};
