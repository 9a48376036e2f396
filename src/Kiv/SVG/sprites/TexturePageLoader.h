#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Kiv/SVG/CaselessMap.h"
#include "core/framework/OrderedMap.h"
#include "engine/drawing/materials/Material.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/objects/SceneObject.h"

namespace pugi {
class xml_node;
}

// Loads texture atlases (pages) and maps an image's name to its page and its rectangle on that page.
//
// Pages have tags, by which those not needed can be unloaded and later reloaded. An unloaded page draws as plain green;
// mappings stay valid throughout.
class TexturePageLoader : public Component {
 public:
  // One file that describes pages, as the scene lists it:  page UI/Menus.xml tag=Menus shader=... unloaded=1 bytes=1
  struct TexturePageInspectable {
    std::string m_TexturePagePath;  // its textures are in the same folder
    std::string m_Tag;
    std::string m_Shader = "Custom/SpriteShader";
    bool m_UnloadByDefault = false;
    bool m_LoadFromBytes = false;  // its textures are stored as PNG bytes; detected when not set
  };
  struct TexturePage {
    std::string m_Name;
    std::shared_ptr<Texture> m_Texture;  // null when it could not be loaded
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
  // Reads all listed files and stops at the first missing one.
  void LoadTexturePages();
  bool AreAnyTexturePagesLoaded() const { return !m_TexturePages.IsEmpty() && !m_Textures.IsEmpty(); }

  // Finds an image, ignoring case and preferring a loaded page; returns null when no page has it.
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

  // Returns what follows the last backslash, since page files can hold paths with backslash separators.
  static std::string_view StripFileName(std::string_view path) { return path.substr(path.rfind('\\') + 1); }

  // Wraps a standalone texture as a page of its own.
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

// The image name in a file path: "Icons/Wood.png" gives "Wood".
std::string_view imageNameOf(std::string_view file);
