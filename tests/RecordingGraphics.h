#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/drawing/backends/Graphics.h"

// A backend that records calls instead of drawing, so that tests can check what a frame draws and in which order.
class RecordingGraphics : public Graphics {
 public:
  struct Call {
    enum Kind { eDraw, eClear, eCopy } kind = eDraw;
    Id target = 0;
    std::string program{};  // its name
    uint32_t count = 0, instances = 0;
    State state{};
    Area scissor{};
    std::map<std::string, Vector4> values;  // the first four floats of each uniform
    std::map<std::string, Id> textures;
  };
  // In call order. Tests may clear it.
  std::vector<Call> m_calls;
  // The draw calls of all programs whose name starts with `program`.
  std::vector<Call> GetDraws(std::string_view program) const;

  Id MakeTexture(const TextureDesc&) override { return ++m_lastId; }
  void FillTexture(Id, int, const Area&, const void*) override {}
  void GenerateMipmaps(Id) override {}
  Id MakeBuffer() override { return ++m_lastId; }
  void FillBuffer(Id, const void*, size_t) override {}
  Id MakeVertexArray(const Stream&, Id, const Stream&) override { return ++m_lastId; }
  Id MakeProgram(const std::string& name, const std::string& vertex, const std::string& fragment) override;
  void SetFrameUniforms(const void*, size_t) override {}
  void SetGlobalTexture(const std::string&, Id) override {}
  Id MakeTarget(const TargetDesc&) override { return ++m_lastId; }
  void SetTarget(Id target, const Area&) override { m_target = target; }
  using Graphics::Clear;
  void Clear(int what, const Colour& colour, const Area& scissor) override;
  void CopyTarget(Id from, Id to, int width, int height, int what) override;
  void CopyToTexture(Id, const Area&, Id, int, int) override {}
  void ReadPixels(Id, const Area& area, uint32_t* pixels) override;
  void Draw(const DrawCall& call) override;

 protected:
  void Free(Kind, Id) override {}

 private:
  Id m_lastId = 0, m_target = 0;
  std::map<Id, std::string> m_programs;
};
