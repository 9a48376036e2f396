#pragma once
#include <map>
#include <memory>
#include <pugixml.hpp>
#include <string>
#include <string_view>

#include "Kiv/SVG/SVGHierarchy.h"
#include "Kiv/SVG/SVGText.h"
#include "Kiv/SVG/SVGTexturedEntity.h"

namespace Aeb {
class StringTable;
struct AebEntity;
}  // namespace Aeb
class SVGAnimationResource;

// A scene of the interface, read from a file: the binary format if there is one, else one of two XML dialects. Without
// a readable file it is empty.
class SVGResource {
 public:
  SVGResource();
  ~SVGResource();

  bool Load(const std::string& fileName);  // relative to the folder of the scenes
  bool ParseAEB(std::string_view bytes);
  bool ParseUIT(const pugi::xml_node& root);
  bool Parse(const pugi::xml_node& root);

  SVGHierarchy& GetHierarchy() const { return *m_Hierarchy; }
  const std::string& GetName() const { return m_Name; }
  float GetWidth() const { return m_Width; }
  float GetHeight() const { return m_Height; }
  const Colour& GetClearColour() const { return m_ClearColour; }
  // The scene's origin is the middle of the canvas. So it is for all but scenes from SVG files.
  bool IsUIT() const { return m_isUIT; }
  // Animations that came in the same file, or null.
  SVGAnimationResource* GetAnimationResource() const { return m_SVGAnimationResource.get(); }

  SVGEntity* Find(std::string_view name) const { return m_Hierarchy->Find(name); }
  SVGImage* FindImage(std::string_view name) const { return m_Hierarchy->FindImage(name); }
  SVGText* FindText(std::string_view name) const { return m_Hierarchy->FindText(name); }
  SVGHitBox* FindHitBox(std::string_view name) const { return m_Hierarchy->FindHitBox(name); }
  SVGGroup* FindGroup(std::string_view name) const { return m_Hierarchy->FindGroup(name); }

  // Pictures that are loaded from now on in place of others.
  void SetTextureSubstitution(const std::string& oldTexture, const std::string& newTexture) {
    m_vTextureSubstitutions[oldTexture] = newTexture;
  }
  void ClearTextureSubstitutions() { m_vTextureSubstitutions.clear(); }
  void SetTextureFile(SVGTexturedEntity& entity, std::string_view fileName) const;

  std::string_view GetStringFromAEBTable(int startIndex) const;

  // Marks each entity that the animation binds: groups and images, in the order in which the scene has them.
  static void BindHierarchyToAnimation(SVGHierarchy& hierarchy, const SVGAnimationResource& animation);
  // What marks an entity as number `index`.
  static int BoundId(int index) { return int(0xFFFF0000u | uint32_t(index & 0xFFFF)); }

  // "#RRGGBB" or "#RRGGBBAA"; everything else is white.
  static Colour WebToRgb(std::string_view colour);

 private:
  static constexpr float kCornerShare = .333f;  // of a panel as it was drawn

  void StartScene(float width, float height);

  // ---- the binary format ----
  bool UnpackNextAEBEntity(SVGEntity* parent, std::string_view& entities, int depth);
  SVGEntity* MakeAEBEntity(const Aeb::AebEntity& record, SVGEntity& parent) const;

  // ---- after an SVG file ----
  void Optimize();
  static void OptimizeAnchors(SVGEntity* first);
  static void OptimizeImageGroups(SVGEntity* first);

  std::unique_ptr<Aeb::StringTable> m_AEBStringTable;  // holds the names of the entities
  std::unique_ptr<SVGHierarchy> m_Hierarchy;
  std::string m_Name;
  float m_Width = 0, m_Height = 0;
  Colour m_ClearColour;
  bool m_isUIT = false;
  std::map<std::string, std::string, std::less<>> m_vTextureSubstitutions;
  std::unique_ptr<SVGAnimationResource> m_SVGAnimationResource;
};

// The name of a picture's file as scenes refer to it: from "PNG/" on.
std::string ExtractFilename(std::string fileName);
