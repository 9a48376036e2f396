#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/drawing/backends/Graphics.h"
#include "engine/drawing/textures/CompressedImage.h"

// A picture on the graphics card, perhaps with its pixels still at hand. Rows run from the bottom up, as texture v
// does.
class Texture {
 public:
  using Pixel = uint32_t;  // bytes R, G, B, A

  static std::shared_ptr<Texture> Create(std::string name, int width, int height, Colour fill = {});
  // Takes ready pixels, bottom row first.
  static std::shared_ptr<Texture> Create(std::string name, int width, int height, std::vector<Pixel> pixels);
  // From the bytes of a PNG or of a packed pixel file; null when they are neither.
  static std::shared_ptr<Texture> Decode(std::string name, std::string bytes);
  ~Texture();

  const std::string& GetName() const { return m_name; }
  int GetWidth() const { return m_width; }
  int GetHeight() const { return m_height; }

  // Pixels in memory; changed ones reach the card with Apply. Reading outside gives the nearest edge. What came from a
  // file is unpacked when somebody asks for it and costs next to nothing before.
  bool HasPixels() const { return !m_pixels.empty() || m_packed; }
  void SetPixel(int x, int y, const Colour& colour);
  Colour GetPixel(int x, int y) const;
  Colour Sample(float u, float v) const;  // mixed from the four nearest
  std::vector<Pixel>& Pixels();
  void Apply(bool dropPixels = false);

  enum Wrap : uint8_t { eClamp, eRepeat };
  void SetWrap(Wrap wrap);
  // For pixels that are drawn much smaller than they are: the card keeps smaller copies, too. Before the first upload.
  void EnableMipmaps() { m_hasMipmaps = true; }

  // For the renderer: uploads at first use. 0 without a card.
  // Who shows all of it at half its size or less says so, and spares the card the largest level: three quarters of it.
  enum Shown : uint8_t { eFullSize, eHalfSize };
  Graphics::Id GetGpuId(Shown shown = eFullSize) const;

 private:
  friend class RenderTarget;
  Texture(std::string name, int width, int height);
  Pixel PixelAt(int x, int y) const;
  void Allocate(const PixelLayout& form) const;
  void UploadPixels() const;
  void UploadFile() const;

  std::string m_name;
  int m_width, m_height;
  Wrap m_wrap = eClamp;
  bool m_dropsPixels = false, m_hasMipmaps = false;
  // Pixels made or changed by the program, or else the file.
  mutable std::vector<Pixel> m_pixels;
  std::optional<CompressedImage> m_packed;

  mutable GpuResource m_gpuTexture;
  mutable bool m_isStale = true;
  mutable int m_firstLevel = 0;  // of the file, on the card
};
