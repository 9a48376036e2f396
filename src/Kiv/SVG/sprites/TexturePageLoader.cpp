/*
 * Turns XML descriptions of texture atlases into named pages and image mappings, and swaps the
 * pages' textures in and out. Files are listed first, by ReadSource or AddPageFile;
 * LoadTexturePages then walks their XML and hands each page element to ReadPage. A mapping holds
 * its page rather than a texture, so Unload and Reload change what an image draws without touching
 * its mapping. Standalone textures go through WrapTexture instead, which gives them a page outside
 * the loader's lists.
 */
#include "Kiv/SVG/sprites/TexturePageLoader.h"

#include <algorithm>
#include <unordered_map>

#include "core/framework/PlatformUtils.h"
#include "core/framework/TextureUtils.h"
#include "core/framework/config/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/base/SourceLines.h"
#include "engine/files/Resources.h"
#include "engine/files/Xml.h"

namespace {

const std::string& root() { return Kiv::EngineConfig::ASSET_MANAGER_ROOT; }

// Drops the folders before the last backslash and then the ending, so "UI\Icons\Wood.png" gives
// "Wood". Only a lower-case ending is found; without one the whole name stays.
std::string stemOf(std::string_view file) {
  file = TexturePageLoader::StripFileName(file);
  return std::string(file.substr(0, file.rfind(".png")));
}

char lowerCase(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

// Pages may be nested in elements of any name.
template <class Visit>
void forEachPage(const pugi::xml_node& node, const Visit& visit) {
  for (const pugi::xml_node& child : node.children())
    if (child.name() == std::string_view("texturepage"))
      visit(child);
    else
      forEachPage(child, visit);
}

}  // namespace

std::string_view imageNameOf(std::string_view file) {
  file.remove_prefix(file.rfind('/') + 1);
  if (file.find('.') == file.npos) return file;
  // An ending at position 0 does not count, so a file called ".png" keeps its name instead of
  // getting an empty one.
  for (const char* ending : {".png", ".PNG"})
    if (const size_t end = file.rfind(ending); end != file.npos && end > 0) return file.substr(0, end);
  return file;
}

void TexturePageLoader::ReadSource(const SourceLine& line) {
  for (const SourceLine& page : line.body) {
    TexturePageInspectable file;
    file.m_TexturePagePath = page.Argument(0, "the path of a page file");
    file.m_Tag = page.Get("tag");
    file.m_Shader = page.Get("shader", file.m_Shader);
    file.m_UnloadByDefault = page.KeyNumber("unloaded", 0) != 0;
    file.m_LoadFromBytes = page.KeyNumber("bytes", 0) != 0;
    AddPageFile(std::move(file));
  }
}

void TexturePageLoader::AddPageFile(TexturePageInspectable file) {
  m_TexturePageFiles.push_back(std::make_shared<TexturePageInspectable>(std::move(file)));
}

// Nothing is cleared first, so a second call would add the pages and mappings of the listed files
// again. Pages read before a failing file stay available.
void TexturePageLoader::LoadTexturePages() {
  for (const auto& file : m_TexturePageFiles) {
    const auto text = PlatformUtils::LoadResource(root() + file->m_TexturePagePath);
    pugi::xml_document document;
    if (!text || !readXml(*text, document)) {
      logError("Failed to load texture page " + file->m_TexturePagePath + " aborting");
      return;
    }
    forEachPage(document, [&](const pugi::xml_node& page) { ReadPage(page, file); });
  }
}

void TexturePageLoader::ReadPage(const pugi::xml_node& node, const std::shared_ptr<TexturePageInspectable>& file) {
  const float width = float(xmlInt(node, "width")), height = float(xmlInt(node, "height"));
  const std::string& path = file->m_TexturePagePath;
  if (width <= 0 || height <= 0) {
    logError("A texture page without a size in " + path);
    return;
  }
  auto page = std::make_shared<TexturePage>();
  // Joins the page file's folder and the stem of the source: "UI/Menus.xml" with "Menus0.png"
  // gives "UI/Menus0". Reload builds the texture's path from this name.
  page->m_Name = path.substr(0, path.rfind('/') + 1) + stemOf(node.attribute("source").value());
  page->m_Data = file;
  page->m_Material = Material::Create(file->m_Shader);
  file->m_UnloadByDefault ? Unload(*page) : Reload(*page);
  m_TexturePages[page->m_Name] = page;
  // A later page of the same name replaces the earlier one in the map, but the list keeps both, so
  // the bulk functions still reach a page that older mappings refer to.
  m_TexturePageList.push_back(page);

  for (const pugi::xml_node& image : node.children()) {
    if (image.type() != pugi::node_element) continue;
    auto mapping = std::make_shared<TextureMapping>();
    mapping->m_Name = stemOf(image.attribute("name").value());
    std::transform(mapping->m_Name.begin(), mapping->m_Name.end(), mapping->m_Name.begin(), lowerCase);
    mapping->m_TexturePageRef = page;
    const auto number = [&](const char* name) { return float(xmlInt(image, name)); };
    const float x = number("x"), y = number("y"), w = number("w"), h = number("h");
    // The XML measures y down from the top edge, while the range starts at the lower left corner.
    // On a 200 x 100 page, an image at x 50, y 20 with size 100 x 30 gets {0.25, 1 - 0.2 - 0.3 =
    // 0.5, 0.5, 0.3}.
    mapping->m_UVRange = {x / width, 1 - y / height - h / height, w / width, h / height};
    mapping->m_ImageSourceSize = {w, h};
    m_Textures[mapping->m_Name].push_back(mapping);
  }
}

std::shared_ptr<const TexturePageLoader::TextureMapping> TexturePageLoader::GetTextureMapping(
    std::string_view name) const {
  const auto* mappings = m_Textures.Find(name);
  if (!mappings) return nullptr;
  for (const auto& mapping : *mappings)
    if (!mapping->m_TexturePageRef->m_IsUnloaded) return mapping;
  // The list cannot be empty, since ReadPage adds a mapping as soon as it creates one. This image
  // shows the stub until its page is reloaded.
  return mappings->front();
}

std::shared_ptr<TexturePageLoader::TexturePage> TexturePageLoader::GetFirstTexturePage() const {
  return m_TexturePageList.empty() ? nullptr : m_TexturePageList.front();
}

void TexturePageLoader::Unload(TexturePage& page) {
  page.m_Texture = page.m_Material->m_Texture = m_StubTexture;
  page.m_IsUnloaded = true;
}

void TexturePageLoader::Reload(TexturePage& page) {
  const std::string path = root() + page.m_Name;
  auto texture = page.m_Data->m_LoadFromBytes ? nullptr : Resources::LoadTexture(path);
  // Reached when PNG bytes are requested or the normal load fails. Success sets the flag on the
  // record shared by the file's pages, so its other pages skip the first attempt.
  if (!texture) {
    texture = TextureUtils::LoadTextureFromPNGBytes(path + ".png", true);
    if (texture) page.m_Data->m_LoadFromBytes = true;
  }
  page.m_Texture = page.m_Material->m_Texture = std::move(texture);
  page.m_IsUnloaded = false;
}

void TexturePageLoader::UnloadTextures() {
  for (auto& page : m_TexturePageList)
    if (!page->m_IsUnloaded) Unload(*page);
  Resources::ReleaseUnused();
}

void TexturePageLoader::UnloadTextures(std::string_view tag) {
  for (auto& page : m_TexturePageList)
    if (!page->m_IsUnloaded && page->m_Data->m_Tag == tag) Unload(*page);
}

void TexturePageLoader::ReloadTextures() {
  for (auto& page : m_TexturePageList)
    if (page->m_IsUnloaded) Reload(*page);
  Resources::ReleaseUnused();
}

void TexturePageLoader::ReloadTextures(std::string_view tag) {
  for (auto& page : m_TexturePageList)
    if (page->m_IsUnloaded && page->m_Data->m_Tag == tag) Reload(*page);
}

// Unloads first and releases unused textures before loading anything, so that outgoing and
// incoming pages need not be in memory together.
void TexturePageLoader::ReloadTextures(const std::vector<std::string>& activeTags, bool /*unloadOthers*/) {
  const auto isActive = [&](const TexturePage& page) {
    return std::find(activeTags.begin(), activeTags.end(), page.m_Data->m_Tag) != activeTags.end();
  };
  bool isAnyGone = false;
  for (auto& page : m_TexturePageList) {
    if (page->m_IsUnloaded || isActive(*page)) continue;
    Unload(*page);
    isAnyGone = true;
  }
  if (isAnyGone) Resources::ReleaseUnused();
  for (auto& page : m_TexturePageList)
    if (page->m_IsUnloaded && isActive(*page)) Reload(*page);
}

std::shared_ptr<const TexturePageLoader::TextureMapping> TexturePageLoader::WrapTexture(
    const std::shared_ptr<Texture>& texture, const std::string& shader) {
  auto mapping = std::make_shared<TextureMapping>();
  mapping->m_Name = texture->GetName();
  mapping->m_ImageSourceSize = {texture->GetWidth(), texture->GetHeight()};
  // This page gets no m_Data and joins no list, so the bulk functions do not see it. It must not
  // be passed to Reload, which reads m_Data.
  mapping->m_TexturePageRef = std::make_shared<TexturePage>();
  mapping->m_TexturePageRef->m_Name = texture->GetName();
  mapping->m_TexturePageRef->m_Texture = texture;
  mapping->m_TexturePageRef->m_Material = Material::Create(shader, texture);
  return mapping;
}

std::shared_ptr<const TexturePageLoader::TextureMapping> TexturePageLoader::LoadLooseTexture(const std::string& path) {
  // Holds weak references only, so the cache does not keep a mapping alive once its users drop it.
  // An expired or failed entry is loaded again on the next call.
  static std::unordered_map<std::string, std::weak_ptr<const TextureMapping>> s_known;
  auto& known = s_known[path];
  if (auto mapping = known.lock()) return mapping;
  const auto texture = PlatformUtils::LoadTexture(root() + path, true);
  if (!texture) return nullptr;
  const auto mapping = WrapTexture(texture);
  known = mapping;
  return mapping;
}
