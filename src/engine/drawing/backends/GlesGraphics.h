#pragma once
#include <array>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/drawing/backends/Graphics.h"

// The OpenGL ES 3.0 backend, for a GPU or a software rasteriser. A GL context must be current throughout its lifetime.
class GlesGraphics : public Graphics {
 public:
  // A software rasteriser is recognised by its name and gets a rendering path of its own, unless `alwaysGpuPath`.
  explicit GlesGraphics(bool alwaysGpuPath = false);

  bool IsSoftware() const override { return m_isSoftware; }
  // The driver's own name, for the log.
  std::string GetName() const;

  Id MakeTexture(const TextureDesc& desc) override;
  void FillTexture(Id texture, int level, const Area& area, const void* texels) override;
  void GenerateMipmaps(Id texture) override;
  Id MakeBuffer() override;
  void FillBuffer(Id buffer, const void* bytes, size_t size) override;
  Id MakeVertexArray(const Stream& vertices, Id indices, const Stream& instances) override;
  Id MakeProgram(const std::string& name, const std::string& vertex, const std::string& fragment) override;
  void SetFrameUniforms(const void* bytes, size_t size) override;
  void SetGlobalTexture(const std::string& name, Id texture) override;
  Id MakeTarget(const TargetDesc& desc) override;
  void SetTarget(Id target, const Area& area) override;
  using Graphics::Clear;
  void Clear(int what, const Colour& colour, const Area& scissor) override;
  void CopyTarget(Id from, Id to, int width, int height, int what) override;
  void CopyToTexture(Id fromTarget, const Area& area, Id texture, int x, int y) override;
  void ReadPixels(Id target, const Area& area, uint32_t* pixels) override;
  void Draw(const DrawCall& call) override;

 protected:
  void Free(Kind kind, Id id) override;

 private:
  static constexpr int kUnits = 12;  // texture units available to a program

  // A uniform of a program, with its last value so that redundant updates are skipped.
  struct Input {
    std::string name;
    int location;
    int size;  // array length
    uint32_t type;
    std::vector<float> numbers;
  };
  struct Sampler {
    std::string name;
    bool isShadow;
  };
  struct Program {
    std::vector<Input> inputs;
    std::vector<Sampler> samplers;  // indexed by texture unit
  };
  struct VertexArray {
    bool hasIndices = false;
    // OpenGL ES 3.0 has no base instance, so the instance attributes are bound again when the first instance changes.
    Id instances = 0;
    size_t stride = 0;
    std::vector<Attribute> instanceAttributes;
    uint32_t firstInstance = 0;
  };
  struct Target {
    std::vector<Id> buffers;  // the renderbuffers that it owns
  };

  void FindUniforms(Id program, const std::string& name);
  void Bind(int unit, Id texture);
  void BindForChange(Id texture);
  void Apply(const State& state);
  void SetScissor(const Area& scissor);
  void SetUniforms(Program& program, std::span<const Uniform> values);
  void BindTextures(const Program& program, std::span<const NamedTexture> textures);
  void BindInstances(VertexArray& vertexArray, uint32_t firstInstance);
  void FlushQueuedVertices();

  bool m_isSoftware = false;
  Id m_white = 0, m_noShadow = 0, m_frame = 0, m_emptyVertexArray = 0;
  std::unordered_map<Id, TextureDesc> m_textures;
  std::unordered_map<Id, Program> m_programs;
  std::unordered_map<Id, VertexArray> m_vertexArrays;
  std::unordered_map<Id, Target> m_targets;
  std::vector<std::pair<std::string, Id>> m_globalTextures;

  // Cached GL state.
  std::array<Id, kUnits + 1> m_bound{};
  Id m_program = 0, m_vertexArray = 0;
  State m_state;
  bool m_hasScissor = false;
  int m_drawsUntilRelease = 0;         // draw calls until the idle shader compiler is released; 0: it is released
  size_t m_queuedVertices = 0;         // submitted since the last flush
  struct __GLsync* m_fence = nullptr;  // signals when the last flushed batch is rasterised
};
