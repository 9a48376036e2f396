#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/drawing/backends/Graphics.h"
#include "engine/drawing/textures/CompressedImage.h"

// A GPU texture, optionally with a CPU copy of its pixels. Rows run from the bottom up, like the v coordinate.
class Texture {
 public:
  using Pixel = uint32_t;  // bytes R, G, B, A

  static std::shared_ptr<Texture> Create(std::string name, int width, int height, Colour fill = {});
  // Takes ready pixels, bottom row first.
  static std::shared_ptr<Texture> Create(std::string name, int width, int height, std::vector<Pixel> pixels);
  // Decodes a PNG or a compressed pixel file. Returns null for anything else. With the path of that file, a compressed
  // one is kept in memory only until it is uploaded.
  static std::shared_ptr<Texture> Decode(std::string name, std::string bytes, std::string path = {});
  ~Texture();

  const std::string& GetName() const { return m_name; }
  int GetWidth() const { return m_width; }
  int GetHeight() const { return m_height; }

  // Access to the CPU copy. Apply uploads changes. Reads outside the texture clamp to the edge. A texture from a file
  // is decompressed on demand.
  bool HasPixels() const { return !m_pixels.empty() || m_compressed; }
  void SetPixel(int x, int y, const Colour& colour);
  Colour GetPixel(int x, int y) const;
  Colour Sample(float u, float v) const;  // bilinear
  std::vector<Pixel>& Pixels();
  void Apply(bool dropPixels = false);

  enum Wrap : uint8_t { eClamp, eRepeat };
  void SetWrap(Wrap wrap);
  // Call before the first upload, for textures that are drawn much smaller than their size.
  void EnableMipmaps() { m_hasMipmaps = true; }

  // For the renderer: uploads on first use, and returns 0 with the null backend. A caller that draws the texture at
  // half size or less passes eHalfSize, which skips the base level and saves three quarters of the memory.
  enum Resolution : uint8_t { eFullSize, eHalfSize };
  Graphics::Id GetGpuId(Resolution resolution = eFullSize) const;

 private:
  friend class RenderTarget;
  Texture(std::string name, int width, int height);
  Pixel PixelAt(int x, int y) const;
  void Allocate(const PixelLayout& layout) const;
  void UploadPixels() const;
  void UploadFile() const;

  std::string m_name;
  int m_width, m_height;
  Wrap m_wrap = eClamp;
  bool m_dropsPixels = false, m_hasMipmaps = false;
  // The source data: pixels set by the program, or else the compressed file.
  mutable std::vector<Pixel> m_pixels;
  std::optional<CompressedImage> m_compressed;

  mutable GpuResource m_gpuTexture;
  mutable bool m_isStale = true;
  mutable int m_firstLevel = 0;  // the file's largest mipmap level that is uploaded
};
