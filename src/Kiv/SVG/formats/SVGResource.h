#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "Kiv/SVG/text/SVGText.h"

namespace pugi {
class xml_document;
class xml_node;
}  // namespace pugi

namespace Aeb {
class StringTable;
struct AebEntity;
}  // namespace Aeb
class SVGAnimationResource;

// An interface scene that is loaded from a file, either in the binary format or, if there is no such file, in one of
// two XML dialects. Each format has a source file of its own.
class SVGResource {
 public:
  static constexpr float SVG_ANIM_OPTIMIZED_SCALE = 1;  // scene units for each unit of an XML file

  SVGResource();
  ~SVGResource();

  // The path is relative to the scene folder. Returns false when the file is missing or damaged; the scene is then
  // empty or holds what was read before the damage.
  bool Load(const std::string& fileName);
  bool LoadUIT(const std::string& fileName);
  bool ParseAEB(std::string_view bytes);
  void UnLoad();  // unloads only the animations that came with the scene

  SVGHierarchy& GetHierarchy() const { return *m_Hierarchy; }
  const std::string& GetName() const { return m_Name; }
  float GetWidth() const { return m_Width; }
  float GetHeight() const { return m_Height; }
  const Colour& GetClearColour() const { return m_ClearColour; }
  // True when the scene's origin is the centre of the canvas, as it is for all formats except SVG.
  bool IsUIT() const { return m_isUIT; }
  // Animations that came in the same file, or null.
  SVGAnimationResource* GetAnimationResource() const { return m_SVGAnimationResource.get(); }
  std::string_view GetStringFromAEBTable(int startIndex) const;

  SVGEntity* Find(std::string_view name) const { return m_Hierarchy->Find(name); }
  SVGImage* FindImage(std::string_view name) const { return m_Hierarchy->FindImage(name); }
  SVGText* FindText(std::string_view name) const { return m_Hierarchy->FindText(name); }
  SVGHitBox* FindHitBox(std::string_view name) const { return m_Hierarchy->FindHitBox(name); }
  SVGGroup* FindGroup(std::string_view name) const { return m_Hierarchy->FindGroup(name); }

  // Replaces one texture with another in all scenes that this resource loads afterwards.
  void SetTextureSubstitution(const std::string& oldTex, const std::string& newTex) {
    m_vTextureSubstitutions[oldTex] = newTex;
  }
  void ClearTextureSubstitutions() { m_vTextureSubstitutions.clear(); }
  // Has an effect on images, panels and paths only.
  void SetTextureFile(SVGEntity& entity, std::string_view fileName) const;

  // Gives a binding id to each group and image that the animation binds, in scene order.
  static void BindHierarchyToAnimation(SVGHierarchy& hierarchy, const SVGAnimationResource& animation);
  void BindAnimation(const SVGAnimationResource& animation) { BindHierarchyToAnimation(*m_Hierarchy, animation); }
  // The animation id of the entity with that binding index.
  static int BoundId(int index) { return int(0xFFFF0000u | uint32_t(index & 0xFFFF)); }

  // Collapses each group that holds a single image into that image, as is done for SVG files.
  void Optimize();

  // The part from the last dot on, or the whole name when it has none.
  static std::string_view ExtractFileExtension(std::string_view fileName);
  // The path of a texture file from "PNG/" on.
  static std::string ExtractFilename(std::string fileName);
  // The value of the first two characters as hexadecimal digits.
  static int HexToDec(std::string_view digits);
  // Reads "#RRGGBB" or "#RRGGBBAA", up to a semicolon. Returns white without the "#", and nothing for invalid digits.
  static std::optional<Colour> WebToRgb(std::string_view colour);

 private:
  using Element = pugi::xml_node;
  static constexpr float kCornerShare = .333f;  // a panel's corners as a fraction of its authored size

  void StartScene(float width, float height);
  bool StartXmlScene(const std::string& fileName, pugi::xml_document& document);
  bool LoadSVG(const std::string& fileName);
  static void OptimizeAnchors(SVGEntity* first);
  static void OptimizeImageGroups(SVGEntity* first);

  // ---- the binary format ----
  bool UnpackNextAEBEntity(SVGEntity* parent, std::string_view& entities, int depth);
  SVGEntity* MakeAEBEntity(const Aeb::AebEntity& record, SVGEntity& parent) const;

  // ---- SVG. Returning false stops the reader ----
  bool Parse(const Element& root);
  bool RecurseParse(const Element& element, SVGEntity& parent);
  void ResetTextBox();
  bool ParseGroup(const Element& element, SVGEntity& parent);
  bool ParseImage(const Element& element, SVGEntity& parent) const;
  bool ParseRect(const Element& element, SVGEntity& parent);
  bool ParseText(const Element& element, SVGEntity& parent) const;
  static bool ParseCommon(const Element& element, SVGEntity& entity);
  static void ParseId(const Element& element, SVGEntity& entity);
  static bool ParseCoordinates(const Element& element, SVGEntity& entity);
  static bool ParseStyles(const Element& element, SVGEntity& entity);
  static void ParseShadow(const Element& element, SVGGroup& group);

  // ---- UIT. Returning false stops the reader ----
  bool ParseUIT(const Element& root);
  bool RecurseParseUIT(const Element& element, SVGEntity& parent) const;
  bool ParseGroupUIT(const Element& element, SVGEntity& parent) const;
  bool ParseImageUIT(const Element& element, SVGEntity& parent) const;
  bool Parse9BoxUIT(const Element& element, SVGEntity& parent) const;
  bool ParsePathUIT(const Element& element, SVGEntity& parent) const;
  bool ParseTextUIT(const Element& element, SVGEntity& parent) const;
  bool ParseTextureUIT(const Element& element, SVGEntity& entity) const;
  bool ParseCommonUIT(const Element& element, SVGEntity& entity) const;
  static void ParseIdUIT(const Element& element, SVGEntity& entity);
  void ParseCoordinatesUIT(const Element& element, SVGEntity& entity) const;
  static bool ParseStylesUIT(const Element& element, SVGEntity& entity);

  std::unique_ptr<Aeb::StringTable> m_AEBStringTable;  // holds the names of the entities
  std::unique_ptr<SVGHierarchy> m_Hierarchy;
  std::string m_Name;
  float m_Width = 0, m_Height = 0;
  Colour m_ClearColour;
  bool m_isUIT = false;
  std::map<std::string, std::string, std::less<>> m_vTextureSubstitutions;
  std::unique_ptr<SVGAnimationResource> m_SVGAnimationResource;

  // The text box for the following texts, while an SVG file is read.
  SVGTextBoxType m_TextBoxType = SVGTextBox_None;
  Vector2 m_TextBoxOrigin{0}, m_TextBoxSize{0};
};
