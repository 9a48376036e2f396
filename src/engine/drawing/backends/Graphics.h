#pragma once
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "engine/base/Maths.h"

// The graphics backend interface, implemented by OpenGL ES, by a recorder for tests and by a null backend.
//
// Resources are identified by ids, with 0 for none; GpuResource owns an id and frees it. A draw call carries all of its
// state, so callers never depend on earlier draws.
class Graphics {
 public:
  using Id = uint32_t;
  enum Kind : uint8_t { eTexture, eBuffer, eVertexArray, eProgram, eTarget };

  virtual ~Graphics() = default;
  Graphics() = default;
  Graphics(const Graphics&) = delete;
  Graphics& operator=(const Graphics&) = delete;

  // The current backend. It is the null backend until one is set, and after null is set.
  static Graphics& Get();
  static void Set(std::unique_ptr<Graphics> backend);

  // False for the null backend, so that callers can skip their work.
  virtual bool IsDrawing() const { return true; }
  // True for a software rasteriser, where shading is slow but blits are fast.
  virtual bool IsSoftware() const { return false; }

  // ---- textures ----
  // eColour is RGBA8, eMask is white with an 8-bit alpha, and eDepth is a depth buffer for shadow maps.
  enum Texels : uint8_t { eColour, eMask, eDepth };
  struct TextureDesc {
    int width = 1, height = 1;
    Texels texels = eColour;
    int levels = 1;        // mipmap levels, including the base level
    bool repeats = false;  // otherwise clamps to the edge
    bool isSmooth = true;  // linear filtering, otherwise nearest
  };
  struct Area {
    int x = 0, y = 0, width = 0, height = 0;
  };
  virtual Id MakeTexture(const TextureDesc& desc) = 0;
  virtual void FillTexture(Id texture, int level, const Area& area, const void* texels) = 0;
  // Generates all mipmap levels from the base level.
  virtual void GenerateMipmaps(Id texture) = 0;

  // ---- buffers and vertex arrays ----
  virtual Id MakeBuffer() = 0;
  virtual void FillBuffer(Id buffer, const void* bytes, size_t size) = 0;
  template <class T>
  void FillBuffer(Id buffer, std::span<const T> items) {
    FillBuffer(buffer, items.data(), items.size_bytes());
  }

  enum AttributeType : uint8_t { eFloat, eByte, eUnorm8, eSnorm8 };  // the last two are normalised bytes
  // Offsets and strides are multiples of 4. Some GPUs cannot read others, and the driver then converts every vertex.
  struct Attribute {
    int location;
    int count;
    AttributeType type;
    size_t offset;
  };
  // The layout of a buffer of per-vertex or per-instance attributes.
  struct Stream {
    Id buffer = 0;
    size_t stride = 0;
    std::span<const Attribute> attributes{};
  };
  // Pass 0 as `indices` for non-indexed drawing.
  virtual Id MakeVertexArray(const Stream& vertices, Id indices, const Stream& instances) = 0;

  // ---- programs ----
  // Compiles and links complete shader sources. An empty fragment shader writes depth only. On an error it logs and
  // returns 0.
  virtual Id MakeProgram(const std::string& name, const std::string& vertex, const std::string& fragment) = 0;
  // Set the uniform block "Frame" and the textures that every program can sample.
  virtual void SetFrameUniforms(const void* bytes, size_t size) = 0;
  virtual void SetGlobalTexture(const std::string& name, Id texture) = 0;

  // ---- render targets (framebuffers) ----
  struct TargetDesc {
    int width = 1, height = 1;
    Id colour = 0, depth = 0;                // texture attachments
    bool hasColour = true, hasDepth = true;  // renderbuffers, where no texture is attached
    int samples = 1;
  };
  virtual Id MakeTarget(const TargetDesc& desc) = 0;
  // Binds a framebuffer and sets the viewport. 0 is the window.
  virtual void SetTarget(Id target, const Area& area) = 0;
  enum BufferBits : uint8_t { eColourBuffer = 1, eDepthBuffer = 2, eStencilBuffer = 4 };
  // `what` is a mask of BufferBits. An empty scissor rectangle clears the whole target.
  virtual void Clear(int what, const Colour& colour, const Area& scissor) = 0;
  void Clear(int what, const Colour& colour = {0, 0, 0, 0}) { Clear(what, colour, Area()); }
  // Blits, resolving MSAA if needed. Depth can only be copied between targets of the same format.
  virtual void CopyTarget(Id from, Id to, int width, int height, int what = eColourBuffer) = 0;
  virtual void CopyToTexture(Id fromTarget, const Area& area, Id texture, int x, int y) = 0;
  // Rows from the bottom up; bytes R, G, B, A.
  virtual void ReadPixels(Id target, const Area& area, uint32_t* pixels) = 0;

  // ---- drawing ----
  // ePremultiplied is for colours that are already multiplied by their alpha.
  enum Blend : uint8_t { eOpaque, eMix, eAdd, eMultiply, eScreen, ePremultiplied };
  struct State {
    Blend blend = eOpaque;
    bool testsDepth = true, writesDepth = true;
    bool isTwoSided = false;
    bool hasDepthBias = false;  // polygon offset, for shadow maps
    bool usesStencil = false;   // draws each pixel at most once until the stencil is cleared
    bool operator==(const State&) const = default;
  };
  struct Uniform {
    std::string_view name;
    const float* numbers;
    int count;  // number of floats
    Uniform(std::string_view theName, const float* theNumbers, int theCount)
        : name(theName), numbers(theNumbers), count(theCount) {}
    Uniform(std::string_view theName, const Vector4& v) : Uniform(theName, &v.x, 4) {}
    Uniform(std::string_view theName, const Vector3& v) : Uniform(theName, &v.x, 3) {}
    Uniform(std::string_view theName, const Vector2& v) : Uniform(theName, &v.x, 2) {}
    Uniform(std::string_view theName, const float& v) : Uniform(theName, &v, 1) {}
    Uniform(std::string_view theName, const Matrix4& m) : Uniform(theName, &m[0].x, 16) {}
  };
  struct NamedTexture {
    std::string_view name;
    Id texture;
  };
  // Inputs that a call omits get defaults: 0 for uniforms, white for textures, fully lit for shadow maps.
  struct DrawCall {
    Id program = 0;
    Id vertexArray = 0;  // 0: the shader derives its vertices from gl_VertexID
    uint32_t first = 0, count = 0;
    uint32_t firstInstance = 0, instances = 1;
    bool isStrip = false;
    Area scissor{};  // empty: no scissor test
    State state{};
    std::span<const Uniform> values{};
    std::span<const NamedTexture> textures{};
  };
  virtual void Draw(const DrawCall& call) = 0;

 protected:
  friend class GpuResource;
  virtual void Free(Kind kind, Id id) = 0;
};

// An owning handle to a backend resource. It becomes empty when the backend is replaced, because the resource is
// destroyed with it.
class GpuResource {
 public:
  GpuResource() = default;
  GpuResource(Graphics::Kind kind, Graphics::Id id);
  GpuResource(GpuResource&& other) noexcept { *this = std::move(other); }
  GpuResource& operator=(GpuResource&& other) noexcept;
  ~GpuResource();

  Graphics::Id Get() const;
  explicit operator bool() const { return Get() != 0; }

 private:
  Graphics::Kind m_kind = Graphics::eTexture;
  Graphics::Id m_id = 0;
  uint32_t m_backend = 0;  // serial number of the backend that created it
};
