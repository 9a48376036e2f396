/*
 * Holds an image as plain pixels or as a compressed file and uploads it when GetGpuId is first
 * called. Reads go through PixelAt, which serves both sources, while write access through Pixels
 * converts a compressed image to plain pixels for good. Apply just marks the GPU copy as stale;
 * the next GetGpuId does the upload, through UploadFile or UploadPixels depending on the source.
 */
#include "engine/drawing/textures/Texture.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

#include "engine/base/ColourBytes.h"
#include "engine/drawing/textures/Png.h"

namespace {

Texture::Pixel pack(const Colour& colour) { return std::bit_cast<Texture::Pixel>(ColourBytes(colour)); }

// Packs a PNG in memory so that the rest of the class handles a single file format. Empty if the
// bytes aren't a readable PNG.
std::optional<CompressedImage> repackPng(std::string_view bytes) {
  PngImage png;
  if (!png.Read(bytes)) return {};
  return CompressedImage::Open(CompressedImage::Pack(PixelFile::From(png), CompressedImage::eQuick));
}

}  // namespace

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
  // Forces the vector to the texture's size: missing pixels become 0 and surplus ones are cut, so
  // indexing by width and height stays in range.
  texture->m_pixels.resize(size_t(texture->m_width) * size_t(texture->m_height));
  return texture;
}

std::shared_ptr<Texture> Texture::Decode(std::string name, std::string bytes, std::string path) {
  // PNG is tried first because it merely views the bytes, whereas the second attempt moves them
  // away. The path isn't passed for a PNG, whose packed form differs from the file's content.
  std::optional<CompressedImage> packed = repackPng(bytes);
  if (!packed) packed = CompressedImage::Open(std::move(bytes), std::move(path));
  if (!packed) return nullptr;
  std::shared_ptr<Texture> texture(new Texture(std::move(name), packed->GetLayout().width, packed->GetLayout().height));
  texture->m_compressed = std::move(packed);
  return texture;
}

// ---- pixels ----

Texture::Pixel Texture::PixelAt(int x, int y) const {
  // Coordinates must already be in range; GetPixel clamps them and Pixels loops within the size.
  if (!m_pixels.empty()) return m_pixels[size_t(y) * size_t(m_width) + size_t(x)];
  if (!m_compressed) return 0;
  const uint8_t* bytes = m_compressed->PixelAt(x, y);
  // A one-channel image stores just alpha, and the colour is white: byte 0x80 becomes 0x80ffffff.
  if (m_compressed->GetLayout().channels == 1) return 0xffffff | Pixel(*bytes) << 24;
  Pixel pixel;
  std::memcpy(&pixel, bytes, sizeof pixel);
  return pixel;
}

std::vector<Texture::Pixel>& Texture::Pixels() {
  if (!m_compressed) return m_pixels;
  // Collected in a separate vector because PixelAt prefers m_pixels as soon as it isn't empty, and
  // would read from the half-filled copy.
  std::vector<Pixel> pixels;
  pixels.reserve(size_t(m_width) * size_t(m_height));
  for (int y = 0; y < m_height; y++)
    for (int x = 0; x < m_width; x++) pixels.push_back(PixelAt(x, y));
  m_compressed.reset();
  m_gpuTexture = {};  // the GPU texture still has the file's format
  m_pixels = std::move(pixels);
  return m_pixels;
}

void Texture::SetPixel(int x, int y, const Colour& colour) {
  // Writes outside the texture, or after the pixels were dropped, are ignored.
  if (x < 0 || y < 0 || x >= m_width || y >= m_height || !HasPixels()) return;
  Pixels()[size_t(y) * size_t(m_width) + size_t(x)] = pack(colour);
}

Colour Texture::GetPixel(int x, int y) const {
  return std::bit_cast<ColourBytes>(PixelAt(std::clamp(x, 0, m_width - 1), std::clamp(y, 0, m_height - 1))).ToColour();
}

Colour Texture::Sample(float u, float v) const {
  // Texel centres lie at half coordinates. With width 4, u = 0.5 gives x = 1.5, an equal mix of
  // columns 1 and 2. At u = 0, left is -1 and GetPixel clamps it to the edge.
  const float x = u * float(m_width) - .5f, y = v * float(m_height) - .5f;
  const int left = toInt(std::floor(x)), low = toInt(std::floor(y));
  const float across = x - float(left), up = y - float(low);
  return lerp(lerp(GetPixel(left, low), GetPixel(left + 1, low), across),
              lerp(GetPixel(left, low + 1), GetPixel(left + 1, low + 1), across), up);
}

// ---- upload ----

void Texture::Apply(bool dropPixels) {
  m_isStale = true;
  m_dropsPixels = dropPixels;
}

void Texture::SetWrap(Wrap wrap) {
  if (m_wrap == wrap) return;
  m_wrap = wrap;
  // The wrap mode is passed when the GPU texture is made, so a change needs a new one.
  m_gpuTexture = {};
}

Graphics::Id Texture::GetGpuId(Resolution resolution) const {
  // Becomes 1 only for a compressed image that has a second level to start from.
  const int firstLevel = resolution == eHalfSize && m_compressed && m_compressed->GetLayout().levels > 1;
  // A full-size request replaces a half-size texture, but a half-size request keeps a full-size
  // one. Callers that alternate therefore don't cause repeated uploads.
  if (firstLevel < m_firstLevel) m_gpuTexture = {};
  if (!m_gpuTexture) m_firstLevel = firstLevel;
  if ((!m_gpuTexture || m_isStale) && HasPixels() && Graphics::Get().IsDrawing()) {
    if (m_compressed)
      UploadFile();
    else
      UploadPixels();
    m_isStale = false;
  }
  return m_gpuTexture.Get();
}

void Texture::Allocate(const PixelLayout& layout) const {
  // An existing texture is refilled in place, which keeps its id.
  if (m_gpuTexture) return;
  // With m_firstLevel 1, a 1024x512 image gets a 512x256 texture and one level fewer.
  m_gpuTexture = {Graphics::eTexture,
                  Graphics::Get().MakeTexture({.width = layout.LevelWidth(m_firstLevel),
                                               .height = layout.LevelHeight(m_firstLevel),
                                               .texels = layout.channels == 1 ? Graphics::eMask : Graphics::eColour,
                                               .levels = layout.levels - m_firstLevel,
                                               .repeats = m_wrap == eRepeat})};
}

void Texture::UploadPixels() const {
  // Counts the halvings down to one pixel: a longer side of 256 has bit width 9, for the levels
  // 256 to 1.
  const int levels = m_hasMipmaps ? std::bit_width(unsigned(std::max(m_width, m_height))) : 1;
  Allocate({.width = m_width, .height = m_height, .levels = levels});
  Graphics::Get().FillTexture(m_gpuTexture.Get(), 0, {0, 0, m_width, m_height}, m_pixels.data());
  if (levels > 1) Graphics::Get().GenerateMipmaps(m_gpuTexture.Get());
  // Assigning an empty vector releases the memory, which clear() would keep as capacity.
  if (m_dropsPixels) m_pixels = std::vector<Pixel>();
}

void Texture::UploadFile() const {
  const PixelLayout& layout = m_compressed->GetLayout();
  Allocate(layout);
  // Unpacks one band at a time, so the whole image is never expanded in memory at once. File
  // levels are shifted so that m_firstLevel lands on GPU level 0.
  for (const CompressedImage::Band& band : m_compressed->GetBands())
    if (band.level >= m_firstLevel)
      Graphics::Get().FillTexture(m_gpuTexture.Get(), band.level - m_firstLevel,
                                  {0, band.firstRow, layout.LevelWidth(band.level), band.rows},
                                  m_compressed->Unpack(band).data());
  m_compressed->Unload();
}
