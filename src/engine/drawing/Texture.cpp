/*
 * Holds a picture in up to three forms and brings it to the graphics card when it is first needed.
 * Decoded textures keep their packed bytes and unpack them on demand; the first call of Pixels
 * turns them into plain editable pixels, which then are the only source. Changes reach the card in
 * two steps: Apply marks the texture as stale, and the next GetCardId uploads it.
 */
#include "engine/drawing/Texture.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

#include "engine/drawing/Png.h"

namespace {

// Red is in the lowest byte, and adding .5 rounds to the nearest step: (1, .5, 0, 1) becomes
// 0xFF0080FF.
Texture::Pixel pack(const Colour& colour) {
  const auto part = [](float x) { return uint32_t(clamp01(x) * 255 + .5f); };
  return part(colour.r) | part(colour.g) << 8 | part(colour.b) << 16 | part(colour.a) << 24;
}

Colour unpack(Texture::Pixel pixel) {
  const auto part = [&](int shift) { return float(pixel >> shift & 255) / 255; };
  return {part(0), part(8), part(16), part(24)};
}

}  // namespace

// A side is at least one pixel, so that clamping coordinates to the size always has a valid range.
Texture::Texture(std::string name, int width, int height)
    : m_name(std::move(name)), m_width(std::max(width, 1)), m_height(std::max(height, 1)) {}

Texture::~Texture() = default;

std::shared_ptr<Texture> Texture::Create(std::string name, int width, int height, Colour fill) {
  std::shared_ptr<Texture> texture(new Texture(std::move(name), width, height));
  texture->m_pixels.assign(size_t(texture->m_width) * size_t(texture->m_height), pack(fill));
  return texture;
}

std::shared_ptr<Texture> Texture::Create(std::string name, int width, int height, std::vector<Pixel> pixels) {
  std::shared_ptr<Texture> texture(new Texture(std::move(name), width, height));
  texture->m_pixels = std::move(pixels);
  // Missing pixels become transparent black and surplus ones are cut off.
  texture->m_pixels.resize(size_t(texture->m_width) * size_t(texture->m_height));
  return texture;
}

std::shared_ptr<Texture> Texture::Decode(std::string name, std::string_view bytes) {
  // The size is unknown until the bytes are unpacked, so it starts as 1x1. Null is returned if
  // neither format fits.
  std::shared_ptr<Texture> texture(new Texture(std::move(name), 1, 1));
  texture->m_packed = bytes;
  texture->Unpack();
  if (texture->m_unpacked.pixels.empty()) return nullptr;
  texture->m_width = texture->m_unpacked.width;
  texture->m_height = texture->m_unpacked.height;
  return texture;
}

void Texture::Unpack() const {
  // Does nothing if the pixels are there already. Otherwise the engine's own format is tried
  // first; its Read clears m_unpacked on failure, so the PNG path starts from default fields.
  if (!m_unpacked.pixels.empty() || m_packed.empty() || m_unpacked.Read(m_packed)) return;
  PngPicture png;
  if (!png.Read(m_packed)) return;
  m_unpacked.width = png.width, m_unpacked.height = png.height;
  m_unpacked.pixels.resize(png.pixels.size() * sizeof(Pixel));
  std::memcpy(m_unpacked.pixels.data(), png.pixels.data(), m_unpacked.pixels.size());
}

// ---- pixels ----

std::vector<Texture::Pixel>& Texture::Pixels() {
  // Only the largest level is taken over. A mask byte becomes the alpha of a white pixel, for
  // example 0x80 becomes 0x80FFFFFF.
  if (!m_pixels.empty() || m_packed.empty()) return m_pixels;
  Unpack();
  m_pixels.resize(size_t(m_width) * size_t(m_height));
  for (size_t i = 0; i < m_pixels.size(); i++)
    if (m_unpacked.channels == 1)
      m_pixels[i] = 0xffffff | uint32_t(m_unpacked.pixels[i]) << 24;
    else
      std::memcpy(&m_pixels[i], &m_unpacked.pixels[i * sizeof(Pixel)], sizeof(Pixel));
  // The packed bytes no longer match once a caller writes to the pixels, so both older forms are
  // given up.
  m_packed = {};
  m_unpacked = {};
  return m_pixels;
}

// Points outside are ignored. The card sees the change only after Apply.
void Texture::SetPixel(int x, int y, const Colour& colour) {
  if (x < 0 || y < 0 || x >= m_width || y >= m_height || !HasPixels()) return;
  Pixels()[size_t(y) * size_t(m_width) + size_t(x)] = pack(colour);
}

Colour Texture::GetPixel(int x, int y) const {
  // Points outside read the nearest edge pixel.
  const size_t at = size_t(std::clamp(y, 0, m_height - 1)) * size_t(m_width) + size_t(std::clamp(x, 0, m_width - 1));
  if (!m_pixels.empty()) return unpack(m_pixels[at]);
  Unpack();
  if (m_unpacked.pixels.empty()) return {0, 0, 0, 0};
  if (m_unpacked.channels == 1) return {1, 1, 1, float(m_unpacked.pixels[at]) / 255};
  Pixel pixel;
  std::memcpy(&pixel, &m_unpacked.pixels[at * sizeof(Pixel)], sizeof pixel);
  return unpack(pixel);
}

Colour Texture::Sample(float u, float v) const {
  // Pixel centres lie at halves: with a width of 4, u = .5 gives x = 1.5, an equal mix of pixels 1
  // and 2. Beyond the edge GetPixel clamps, whatever the wrap mode.
  const float x = u * float(m_width) - .5f, y = v * float(m_height) - .5f;
  const int left = toInt(std::floor(x)), low = toInt(std::floor(y));
  const float across = x - float(left), up = y - float(low);
  return lerp(lerp(GetPixel(left, low), GetPixel(left + 1, low), across),
              lerp(GetPixel(left, low + 1), GetPixel(left + 1, low + 1), across), up);
}

// ---- the card ----

void Texture::Apply(bool dropPixels) {
  m_isStale = true;
  m_dropsPixels = dropPixels;
}

void Texture::SetWrap(Wrap wrap) {
  if (m_wrap == wrap) return;
  m_wrap = wrap;
  // The wrap mode is fixed when the card's texture is made, so the next GetCardId has to make a
  // new one.
  m_card = {};
}

Graphics::Id Texture::GetCardId() const {
  if (!m_card || m_isStale) Upload();
  return m_card.Get();
}

void Texture::Upload() const {
  Graphics& graphics = Graphics::Get();
  // m_isStale stays set here, so the upload is tried again at the next request.
  if (!HasPixels() || !graphics.IsDrawing()) return;
  m_isStale = false;
  if (m_pixels.empty()) Unpack();
  const bool isMask = m_pixels.empty() && m_unpacked.channels == 1;
  // Packed pictures bring their own levels. For plain pixels a full chain goes down to 1x1: a
  // longer side of 256 has a bit width of 9, hence 9 levels.
  const int levels = m_pixels.empty()     ? m_unpacked.levels
                     : m_hasSmallerCopies ? std::bit_width(unsigned(std::max(m_width, m_height)))
                                          : 1;
  if (!m_card)
    m_card =
        GraphicsThing(Graphics::eTexture, graphics.MakeTexture({.width = m_width,
                                                                .height = m_height,
                                                                .texels = isMask ? Graphics::eMask : Graphics::eColour,
                                                                .levels = levels,
                                                                .repeats = m_wrap == eRepeat}));
  if (!m_pixels.empty()) {
    graphics.FillTexture(m_card.Get(), 0, {0, 0, m_width, m_height}, m_pixels.data());
    if (levels > 1) graphics.MakeLevels(m_card.Get());
    // Frees the memory once the card has its copy.
    if (m_dropsPixels) m_pixels = {};
    return;
  }
  for (int level = 0; level < levels; level++)
    graphics.FillTexture(m_card.Get(), level, {0, 0, m_unpacked.LevelWidth(level), m_unpacked.LevelHeight(level)},
                         m_unpacked.Level(level));
  // The packed bytes remain, so the picture can be unpacked again.
  m_unpacked = {};
}
