/*
 * Loads fonts made of one or more glyph layers and finds glyphs by character. FontResource::Load
 * reads the font's settings and adds its layers in file order; each layer reads a glyph sheet,
 * creates a material for each of its textures and builds lookup tables over the glyphs.
 * FontManager keeps fonts by name and falls back to the first one.
 */
#include "Kiv/SVG/text/FontResource.h"

#include <algorithm>

#include "Kiv/SVG/formats/XmlValues.h"
#include "core/framework/debug/Debug.h"
#include "engine/files/Xml.h"

namespace {

std::string withoutEnding(const std::string& path) { return path.substr(0, path.rfind(".xml")); }

FontLayerType layerTypeOf(std::string type) {
  // Setting this bit lowers ASCII letters. It can garble other characters, which does not matter
  // because unknown types become Fill.
  for (char& c : type) c = char(c | 0x20);  // to lower case
  return type == "shadow" ? FontLayerType_Shadow : type == "stroke" ? FontLayerType_Stroke : FontLayerType_Fill;
}

}  // namespace

bool FontLayer::Parse(const pugi::xml_node& root, const std::string& name) {
  *this = FontLayer(m_Type);
  if (!m_sheet.Read(root, name)) return false;
  const char* shader = FontResource::FORCE_ALPHA_FONT_RENDERING ? "Custom/A8SpriteShader" : "Custom/SpriteShader";
  for (size_t i = 0; i < m_sheet.GetTextureCount(); i++)
    m_Textures.push_back(Material::Create(shader, m_sheet.GetTexture(i)));
  BuildGlyphTable();
  // The height of the slash serves as the font size. The lookup goes through the entries, so the
  // glyph table must be built first; without a slash the size is 0.
  m_fontSize = int(GetCharHeight(u'/'));
  return true;
}

void FontLayer::BuildGlyphTable() {
  const auto& glyphs = m_sheet.GetGlyphs();
  m_mFontEntries.reserve(glyphs.size());
  int last = 0;
  for (const GlyphSheet::Glyph& glyph : glyphs) {
    last = std::max(last, glyph.m_Char);
    m_mFontEntries.emplace_back(glyph);
  }
  // A glyph's number is its position in the sheet plus one, which leaves 0 for a character without
  // a glyph.
  const auto numberOf = [&](int character) {
    const GlyphSheet::Glyph* glyph = m_sheet.Find(char16_t(character));
    return uint16_t(glyph ? glyph - glyphs.data() + 1 : 0);
  };
  m_missingGlyph = numberOf(u'%');
  // Characters without a glyph get the number of the percent sign: if that is the third glyph, the
  // gaps hold 3.
  m_glyphNumbers.assign(size_t(last) + 1, m_missingGlyph);
  // Looks the character up instead of using the loop position, so glyphs that share a character
  // agree on the one that Find returns.
  for (const GlyphSheet::Glyph& glyph : glyphs) m_glyphNumbers[size_t(glyph.m_Char)] = numberOf(glyph.m_Char);
}

const FontEntry* FontLayer::FindEntry(char16_t character, int fontIndex) const {
  const GlyphSheet::Glyph* glyph = m_sheet.Find(character, fontIndex);
  // Entries were added in the order of the sheet's glyphs, so a glyph's position is also the index
  // of its entry.
  return glyph ? &m_mFontEntries[size_t(glyph - m_sheet.GetGlyphs().data())] : nullptr;
}

float FontLayer::GetCharWidth(char16_t character, int fontIndex) const {
  const FontEntry* entry = FindEntry(character, fontIndex);
  return entry ? float(entry->GetWidth()) : 0;
}

float FontLayer::GetCharHeight(char16_t character, int fontIndex) const {
  const FontEntry* entry = FindEntry(character, fontIndex);
  return entry ? float(entry->GetHeight()) : 0;
}

const std::shared_ptr<Material>& FontLayer::GetFontTexture(int bitmapIndex) const {
  static const std::shared_ptr<Material> none;
  return bitmapIndex >= 0 && size_t(bitmapIndex) < m_Textures.size() ? m_Textures[size_t(bitmapIndex)] : none;
}

bool FontResource::Load(const std::string& path) {
  m_Name = withoutEnding(path);
  pugi::xml_document document;
  if (!loadXmlAsset(m_Name, document)) return false;
  const pugi::xml_node root = document.document_element();
  if (const pugi::xml_node properties = root.child("Properties")) {
    m_FontScaling = xmlFloat(properties, "fontScaling", m_FontScaling);
    m_FontSpacing = xmlFloat(properties, "fontSpacing", m_FontSpacing);
    m_LineSpacing = xmlFloat(properties, "lineSpacing", m_LineSpacing);
  }
  for (const pugi::xml_node& node : root.children("FontLayer")) {
    const std::string name = "Fonts/" + withoutEnding(node.attribute("file").value());
    pugi::xml_document layer;
    if (loadXmlAsset(name, layer))
      AddLayer(layerTypeOf(node.attribute("type").value()), layer.document_element(), name);
  }
  // A font file can be a layer itself, in which case its root is parsed as a fill layer after the
  // listed ones.
  if (root.child("Header")) AddLayer(FontLayerType_Fill, root, m_Name);
  return true;
}

void FontResource::AddLayer(FontLayerType type, const pugi::xml_node& root, const std::string& name) {
  // The layer is added before it is parsed, so one whose sheet cannot be read still takes up an
  // index.
  m_Layers.emplace_back(type).Parse(root, name);
}

const FontLayer& FontResource::GetLayer(int index) const {
  Kiv::Debug::Assert(index >= 0 && index < NumLayers(), "FontResource: Trying to Get invalid layer");
  return m_Layers[size_t(index)];
}

FontResource* FontManager::LoadFont(const std::string& name) {
  if (!m_Fonts.Has(name)) {
    auto font = std::make_unique<FontResource>();
    // A font that fails to load is not stored, so the next call tries again, and GetFont returns
    // the first font or null.
    if (font->Load("Fonts/" + name)) m_Fonts[name] = std::move(font);
  }
  return GetFont(name);
}

FontResource* FontManager::GetFont(std::string_view name) const {
  const auto* font = m_Fonts.Find(name);
  if (font) return font->get();
  return m_Fonts.IsEmpty() ? nullptr : m_Fonts.begin()->second.get();
}
