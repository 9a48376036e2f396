/*
 * Turns an XML atlas description into glyph records, a lookup table per font index, metrics and
 * textures. LoadPlain picks the XML document and Read fills the sheet from it in a fixed order:
 * fonts, then duplicates that copy glyphs already stored, then textures and metrics. Glyphs from
 * both sources pass through AddGlyph, which keeps m_glyphs and m_numbers in step. Lookups go from
 * Find through FindInAny to FindExactly, widening the search at each stage, and ComputeMetrics
 * uses the same path.
 */
#include "engine/drawing/textures/GlyphSheet.h"

#include <algorithm>

#include "engine/drawing/textures/Texture.h"
#include "engine/files/Resources.h"
#include "engine/files/Xml.h"

namespace {

constexpr const char* kFolder = "AssetManager/";
constexpr int64_t kLastCharacter = 0xFFFF;  // text is UTF-16
constexpr int kMaxTextures = 99;
// Glyph numbers are 1-based and stored in 16 bits, so 0xFFFF is the largest count that fits.
constexpr int kMaxGlyphs = 0xFFFF;

// A name without ".xml" comes back whole, because substr accepts npos as its length.
std::string withoutEnding(const std::string& file) { return file.substr(0, file.rfind(".xml")); }

// Shifts by one so that index -1 gets slot 0 and index 0 gets slot 1. The mask keeps the result
// below 16, and indices 16 apart share a slot.
size_t slotOf(int fontIndex) { return (size_t(fontIndex) + 1) & 15; }

std::shared_ptr<Texture> loadTexture(const std::string& name, int number) {
  std::string path = kFolder + name;
  // Number 0 means the bare name, 1 appends "01" and 12 appends "12".
  if (number > 0) path += (number < 10 ? "0" : "") + std::to_string(number);
  return Resources::LoadTexture(path);
}

}  // namespace

std::shared_ptr<const GlyphSheet> GlyphSheet::LoadPlain(const std::string& font) {
  const auto load = [](const std::string& name, pugi::xml_document& document) {
    const auto text = Resources::LoadText(kFolder + name);
    return text && readXml(*text, document);
  };
  std::string name = "Fonts/" + font;
  // Both documents must outlive root, which is a handle into one of them.
  pugi::xml_document list, layer;
  if (!load(name, list)) return nullptr;
  // If no fill layer is listed, root stays here and the font's own document is read as the atlas.
  pugi::xml_node root = list.document_element();
  for (const pugi::xml_node& node : root.children("FontLayer")) {
    if (node.attribute("type").value() != std::string("fill")) continue;
    name = "Fonts/" + withoutEnding(node.attribute("file").value());
    if (!load(name, layer)) return nullptr;
    root = layer.document_element();
    break;
  }
  const auto sheet = std::make_shared<GlyphSheet>();
  return sheet->Read(root, name) ? sheet : nullptr;
}

bool GlyphSheet::Read(const pugi::xml_node& root, const std::string& name) {
  *this = {};
  const pugi::xml_node header = root.child("Header");
  // A missing count becomes -1 and fails the check below, before the sheet takes in any glyph.
  const int textures = std::min(xmlInt(header.child("Bitmap"), "Count", -1), kMaxTextures);
  const int maxGlyphs = std::min(xmlInt(header.child("Stats"), "Entries", -1), kMaxGlyphs);
  if (textures < 1 || maxGlyphs < 1) return false;

  const pugi::xml_node first = root.child("Font");
  // Several textures are taken to be numbered from 1. A single one is too if the first font says
  // BitmapIndex 1; otherwise it is number 0 and its file has no suffix.
  m_BitmapIndexAdjust = first && (textures != 1 || xmlInt(first, "BitmapIndex") == 1);
  for (const pugi::xml_node& font : root.children("Font")) AddFont(font, textures, maxGlyphs);
  for (const pugi::xml_node& duplicates : root.children("Duplicates")) AddDuplicates(duplicates, maxGlyphs);

  // Atlases may share a texture; by default it is named after the atlas.
  const char* file = header.child("Bitmap").attribute("File").value();
  // A File attribute replaces the part after the last slash: "Fonts/a" with File "b" gives
  // "Fonts/b".
  const std::string texture = *file ? name.substr(0, name.rfind('/') + 1) + file : name;
  for (int i = 0; i < textures; i++) m_textures.push_back(loadTexture(texture, i + m_BitmapIndexAdjust ? i + 1 : 0));
  // Has to follow the glyphs, since the metrics are measured from them.
  for (int i = 0; i < kFontIndices; i++) m_metrics[size_t(i)] = ComputeMetrics(i);
  return true;
}

void GlyphSheet::AddFont(const pugi::xml_node& font, int textures, int maxGlyphs) {
  // Widened to 64 bits so that subtracting from the lowest int can't overflow.
  const int64_t texture = int64_t(xmlInt(font, "BitmapIndex")) - m_BitmapIndexAdjust;
  if (texture < 0 || texture >= textures) return;
  const float width = float(xmlInt(font, "BitmapWidth")), height = float(xmlInt(font, "BitmapHeight"));
  for (const pugi::xml_node& node : font.children("Char")) {
    const auto number = [&](const char* name) { return int16_t(xmlInt(node, name)); };
    const int x = xmlInt(node, "BX"), y = xmlInt(node, "BY"), w = xmlInt(node, "BW"), h = xmlInt(node, "BH");
    Glyph glyph;
    glyph.m_Width = number("W");
    glyph.m_Height = number("H");
    glyph.m_OffsetX = number("OX");
    glyph.m_OffsetY = number("OY");
    // The drawn size defaults to the size of the bitmap rectangle.
    glyph.m_SizeX = int16_t(xmlInt(node, "SX", w));
    glyph.m_SizeY = int16_t(xmlInt(node, "SY", h));
    glyph.m_FontIndex = int16_t(xmlInt(font, "Index"));
    glyph.m_BitmapIndex = int16_t(texture);
    // Without a positive bitmap size there is nothing to divide by, and the UV fields keep their
    // -1.
    if (width > 0) {
      glyph.m_U = float(x) / width;
      // The extent gets an extra half texel: BX 64 and BW 20 in a 256 wide bitmap give m_U = 0.25
      // and m_DU = 20.5 / 256.
      glyph.m_DU = (float(w) + .5f) / width;
    }
    if (height > 0) {
      glyph.m_V = float(y) / height;
      glyph.m_DV = (float(h) + .5f) / height;
    }
    // A missing character code becomes -1, which AddGlyph rejects.
    AddGlyph(glyph, xmlInt(node, "C", -1), maxGlyphs);
  }
}

void GlyphSheet::AddDuplicates(const pugi::xml_node& duplicates, int maxGlyphs) {
  const int fontIndex = xmlInt(duplicates, "FontIndex");
  for (const pugi::xml_node& node : duplicates.children("Char")) {
    // Looks in this font index alone and without the "%" fallback, so an unknown source is skipped
    // instead of spreading a substitute.
    const Glyph* source = FindExactly(char16_t(xmlInt(node, "From")), fontIndex);
    if (!source) continue;
    // This must be a copy: AddGlyph appends to m_glyphs, which may reallocate and leave source
    // dangling.
    Glyph glyph = *source;
    glyph.m_OffsetX = int16_t(xmlInt(node, "OX", glyph.m_OffsetX));
    glyph.m_OffsetY = int16_t(xmlInt(node, "OY", glyph.m_OffsetY));
    // The range is half open and cut off after the last UTF-16 unit. C 65 with Count 3 fills 65,
    // 66 and 67.
    const int64_t from = xmlInt(node, "C"), end = std::min(from + xmlInt(node, "Count", 1), kLastCharacter + 1);
    for (int64_t character = from; character < end; character++) AddGlyph(glyph, character, maxGlyphs);
  }
}

// If a character has two glyphs, the first wins.
void GlyphSheet::AddGlyph(const Glyph& glyph, int64_t character, int maxGlyphs) {
  if (character < 0 || character > kLastCharacter || int(m_glyphs.size()) >= maxGlyphs) return;
  std::vector<uint16_t>& numbers = m_numbers[slotOf(glyph.m_FontIndex)];
  // New entries are zero, which stands for "no glyph".
  if (numbers.size() <= size_t(character)) numbers.resize(size_t(character) + 1);
  uint16_t& number = numbers[size_t(character)];
  if (number) return;
  m_glyphs.push_back(glyph);
  m_glyphs.back().m_Char = int(character);
  // Taken after the push, so the third glyph gets number 3 and sits at m_glyphs[2].
  number = uint16_t(m_glyphs.size());
}

// The pointer goes into m_glyphs and stays valid only until a glyph is added or the sheet is read
// again.
const GlyphSheet::Glyph* GlyphSheet::FindExactly(char16_t character, int fontIndex) const {
  const std::vector<uint16_t>& numbers = m_numbers[slotOf(fontIndex)];
  return character < numbers.size() && numbers[character] ? &m_glyphs[numbers[character] - 1u] : nullptr;
}

// Index 0 also tries 1, 2 and 3, in that order; other indices get no such help.
const GlyphSheet::Glyph* GlyphSheet::FindInAny(char16_t character, int fontIndex) const {
  const Glyph* found = FindExactly(character, fontIndex);
  if (fontIndex == 0)
    for (int other = 1; other <= 3 && !found; other++) found = FindExactly(character, other);
  return found;
}

const GlyphSheet::Glyph* GlyphSheet::Find(char16_t character, int fontIndex) const {
  const Glyph* found = FindInAny(character, fontIndex);
  return found ? found : FindInAny(u'%', fontIndex);
}

// Measures digits and Latin letters, skipping the punctuation between them in the code table. Find
// may supply a borrowed glyph or "%" for a missing character, and that counts too. With a widest
// glyph of 30, the space is 30 in a monospaced font and 10 otherwise.
GlyphSheet::Metrics GlyphSheet::ComputeMetrics(int fontIndex) const {
  Metrics metrics;
  int firstWidth = 0;
  bool isMonospaced = true;
  for (char16_t c = u'0'; c <= u'z'; c++) {
    const bool isDigit = c <= u'9', isLetter = (c >= u'A' && c <= u'Z') || c >= u'a';
    const Glyph* glyph = isDigit || isLetter ? Find(c, fontIndex) : nullptr;
    if (!glyph) continue;
    metrics.m_FixedW = std::max(metrics.m_FixedW, float(glyph->m_Width));
    if (isDigit) metrics.m_NumberFixedW = std::max(metrics.m_NumberFixedW, float(glyph->m_Width));
    metrics.m_LineH = std::max(metrics.m_LineH, float(glyph->m_Height));
    metrics.m_SideLine = std::min(metrics.m_SideLine, float(glyph->m_OffsetX));
    metrics.m_BaseLine = std::min(metrics.m_BaseLine, float(glyph->m_OffsetY));
    if (firstWidth == 0) firstWidth = glyph->m_Width;
    isMonospaced = isMonospaced && glyph->m_Width == firstWidth;
  }
  // In a monospaced font the space is as wide as the glyphs.
  metrics.m_SpaceW = metrics.m_FixedW / (isMonospaced ? 1 : 3);
  return metrics;
}

const GlyphSheet::Metrics& GlyphSheet::GetMetrics(int fontIndex) const {
  // Static because the method returns a reference, which must outlive the call.
  static const Metrics none;
  return fontIndex >= 0 && fontIndex < kFontIndices ? m_metrics[size_t(fontIndex)] : none;
}
