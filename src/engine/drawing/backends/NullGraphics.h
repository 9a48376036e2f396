/*
 * Accepts each call of the interface without a GL context: the Make methods hand out id 0, which
 * GpuResource treats as empty, and only ReadPixels produces output.
 */
#pragma once
#include "engine/drawing/backends/Graphics.h"

// A backend that draws nothing. It serves runs without rendering and the time before the window opens.
class NullGraphics : public Graphics {
 public:
  bool IsDrawing() const override { return false; }
  Id MakeTexture(const TextureDesc&) override { return 0; }
  void FillTexture(Id, int, const Area&, const void*) override {}
  void GenerateMipmaps(Id) override {}
  Id MakeBuffer() override { return 0; }
  void FillBuffer(Id, const void*, size_t) override {}
  Id MakeVertexArray(const Stream&, Id, const Stream&) override { return 0; }
  // Here 0 is no compile error and nothing is logged; IsDrawing tells the two cases apart.
  Id MakeProgram(const std::string&, const std::string&, const std::string&) override { return 0; }
  void SetFrameUniforms(const void*, size_t) override {}
  void SetGlobalTexture(const std::string&, Id) override {}
  Id MakeTarget(const TargetDesc&) override { return 0; }
  void SetTarget(Id, const Area&) override {}
  using Graphics::Clear;
  void Clear(int, const Colour&, const Area&) override {}
  void CopyTarget(Id, Id, int, int, int) override {}
  void CopyToTexture(Id, const Area&, Id, int, int) override {}
  // Zeroes the caller's buffer, which would otherwise stay unwritten: a 4 by 2 area sets 8 pixels.
  void ReadPixels(Id, const Area& area, uint32_t* pixels) override;
  void Draw(const DrawCall&) override {}

 protected:
  void Free(Kind, Id) override {}
};
