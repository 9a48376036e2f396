#pragma once
#include <memory>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "Kiv/SVG/CaselessMap.h"
#include "core/framework/OrderedMap.h"
#include "engine/drawing/materials/Material.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/objects/ComponentTypes.h"

// Large textures on which many pictures stand. Whoever draws a picture asks by its name for the page and the place on
// it.
//
// Pages carry a tag. Those of screens that are far away can be unloaded, which shows plain green, and come back later;
// every mapping stays good through that.
class TexturePageLoader : public Component {
 public:
  // One file that describes pages, as the scene lists it:  page UI/Menus.xml tag=Menus shader=... unloaded=1 bytes=1
  struct TexturePageInspectable {
    std::string m_TexturePagePath;  // its textures lie beside it
    std::string m_Tag;
    std::string m_Shader = "Custom/SpriteShader";
    bool m_UnloadByDefault = false;
    bool m_LoadFromBytes = false;  // its textures lie there as the bytes of PNG files; found out if it is not told
  };
  struct TexturePage {
    std::string m_Name;
    std::shared_ptr<Texture> m_Texture;  // null when there is none
    std::shared_ptr<Material> m_Material;
    bool m_IsUnloaded = false;
    std::shared_ptr<TexturePageInspectable> m_Data;
  };
  struct TextureMapping {
    std::string m_Name;
    std::shared_ptr<TexturePage> m_TexturePageRef;
    Vector4 m_UVRange{0, 0, 1, 1};  // lower left corner, width, height
    Vector2 m_ImageSourceSize{0};   // pixels
  };

  void ReadSource(const SourceLine& line);
  void AddPageFile(TexturePageInspectable file);
  // Reads all listed files; a missing one ends it.
  void LoadTexturePages();
  bool AreAnyTexturePagesLoaded() const { return !m_TexturePages.IsEmpty() && !m_Textures.IsEmpty(); }

  // Where a picture lies, on a loaded page if there is one; null when no page has it. Upper and lower case are the
  // same.
  std::shared_ptr<const TextureMapping> GetTextureMapping(std::string_view name) const;
  bool DoesTextureExist(std::string_view name) const { return GetTextureMapping(name) != nullptr; }
  const OrderedMap<std::shared_ptr<TexturePage>>& GetTexturePages() const { return m_TexturePages; }
  std::shared_ptr<TexturePage> GetFirstTexturePage() const;

  void Unload(TexturePage& page);
  void UnloadTextures();
  void UnloadTextures(std::string_view tag);
  void ReloadTextures();
  void ReloadTextures(std::string_view tag);
  // Leaves exactly the pages of these tags loaded, whatever `unloadOthers` says.
  void ReloadTextures(const std::vector<std::string>& activeTags, bool unloadOthers = true);

  // What follows the last backslash: pages were named on machines whose folders end in one.
  static std::string_view StripFileName(std::string_view path) { return path.substr(path.rfind('\\') + 1); }

  // A picture that stands on no page: a whole texture as a page of its own.
  static std::shared_ptr<const TextureMapping> WrapTexture(const std::shared_ptr<Texture>& texture,
                                                           const std::string& shader = "Custom/SpriteShader");
  // The same for a texture file below the asset folder; null when it is missing.
  static std::shared_ptr<const TextureMapping> LoadLooseTexture(const std::string& path);

 private:
  void ReadPage(const pugi::xml_node& node, const std::shared_ptr<TexturePageInspectable>& file);
  void Reload(TexturePage& page);

  std::vector<std::shared_ptr<TexturePageInspectable>> m_TexturePageFiles;
  std::vector<std::shared_ptr<TexturePage>> m_TexturePageList;
  OrderedMap<std::shared_ptr<TexturePage>> m_TexturePages;
  CaselessMap<std::vector<std::shared_ptr<const TextureMapping>>> m_Textures;
  std::shared_ptr<Texture> m_StubTexture = Texture::Create("Stub", 16, 16, Colour{0, 1, 0, 1});
};

// The name of a picture within the path of its file: "Icons/Wood.png" is "Wood".
std::string_view pictureName(std::string_view file);
