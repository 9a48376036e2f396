#pragma once
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "engine/base/Maths.h"

// The machine that draws: a graphics card, a recorder for tests, or nobody. Everything above it says what is to be
// drawn and never asks who does it.
//
// What the machine keeps for its callers has a number, 0 is none; GpuResource owns one and gives it back. A draw call
// carries all it needs, so no caller has to know what was drawn before.
class Graphics {
 public:
  using Id = uint32_t;
  enum Kind : uint8_t { eTexture, eBuffer, eVertexArray, eProgram, eTarget };

  virtual ~Graphics() = default;
  Graphics() = default;
  Graphics(const Graphics&) = delete;
  Graphics& operator=(const Graphics&) = delete;

  // The machine that everybody draws with. Until one is set, and after none is, nobody draws.
  static Graphics& Get();
  static void Set(std::unique_ptr<Graphics> backend);

  // False when nothing ever becomes visible, so that callers may spare themselves the work.
  virtual bool IsDrawing() const { return true; }
  // Drawn by the processor. Such a machine fills slowly but copies fast.
  virtual bool IsSoftware() const { return false; }

  // ---- textures ----
  enum Texels : uint8_t { eColour, eMask, eDepth };  // four bytes; one byte, as the opacity of white; depth
  struct TextureDesc {
    int width = 1, height = 1;
    Texels texels = eColour;
    int levels = 1;        // with those that are half as large each
    bool repeats = false;  // else its edge goes on for ever
    bool isSmooth = true;  // mixed from the nearest texels
  };
  struct Area {
    int x = 0, y = 0, width = 0, height = 0;
  };
  virtual Id MakeTexture(const TextureDesc& form) = 0;
  virtual void FillTexture(Id texture, int level, const Area& area, const void* texels) = 0;
  // Makes all smaller levels from the first.
  virtual void GenerateMipmaps(Id texture) = 0;

  // ---- shapes: corners, and how they join ----
  virtual Id MakeBuffer() = 0;
  virtual void FillBuffer(Id buffer, const void* bytes, size_t size) = 0;
  template <class T>
  void FillBuffer(Id buffer, std::span<const T> items) {
    FillBuffer(buffer, items.data(), items.size_bytes());
  }

  enum AttributeType : uint8_t { eFloat, eByte, eUnorm8, eSnorm8 };  // the last two: a byte as 0..1, as -1..1
  struct Attribute {
    int location;
    int count;
    AttributeType number;
    size_t offset;
  };
  // What one buffer tells, corner by corner or copy by copy.
  struct Stream {
    Id buffer = 0;
    size_t stride = 0;
    std::span<const Attribute> attributes{};
  };
  // Without indices the corners are taken as they come.
  virtual Id MakeVertexArray(const Stream& vertices, Id indices, const Stream& instances) = 0;

  // ---- programs ----
  // Complete texts of both shaders; an empty fragment shader draws depth alone. 0, and a line in the log, when one is
  // wrong.
  virtual Id MakeProgram(const std::string& name, const std::string& vertex, const std::string& fragment) = 0;
  // The block "Frame" and further textures that every program may read.
  virtual void SetFrameUniforms(const void* bytes, size_t size) = 0;
  virtual void SetGlobalTexture(const std::string& name, Id texture) = 0;

  // ---- targets ----
  struct TargetDesc {
    int width = 1, height = 1;
    Id colour = 0, depth = 0;                // textures to draw into, or else
    bool hasColour = true, hasDepth = true;  // buffers that only copying can reach
    int samples = 1;
  };
  virtual Id MakeTarget(const TargetDesc& form) = 0;
  // Everything that follows is drawn here; 0 is the window.
  virtual void SetTarget(Id target, const Area& area) = 0;
  enum BufferBits : uint8_t { eColourBuffer = 1, eDepthBuffer = 2, eStencilBuffer = 4 };
  // An empty window is the whole target.
  virtual void Clear(int what, const Colour& colour, const Area& scissor) = 0;
  void Clear(int what, const Colour& colour = {0, 0, 0, 0}) { Clear(what, colour, Area()); }
  // Joins samples on the way. Depth can only be copied between targets of one form.
  virtual void CopyTarget(Id from, Id to, int width, int height, int what = eColourBuffer) = 0;
  virtual void CopyToTexture(Id fromTarget, const Area& area, Id texture, int x, int y) = 0;
  // Rows from the bottom up; bytes R, G, B, A.
  virtual void ReadPixels(Id target, const Area& area, uint32_t* pixels) = 0;

  // ---- drawing ----
  enum Blend : uint8_t { eOpaque, eMix, eAdd, eMultiply, eScreen, eShine };  // shine: adds and dims, each as told
  struct State {
    Blend blend = eOpaque;
    bool testsDepth = true, writesDepth = true;
    bool isTwoSided = false;
    bool hasDepthBias = false;  // a little deeper than it is, for shadow maps
    bool usesStencil = false;   // draws every pixel once, until the marks are wiped
    bool operator==(const State&) const = default;
  };
  struct Uniform {
    std::string_view name;
    const float* numbers;
    int count;  // of numbers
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
  // A value that a program reads and nobody names is 0, a texture white, a shadow map without shadow.
  struct DrawCall {
    Id program = 0;
    Id vertexArray = 0;  // none: the program makes its corners from their numbers
    uint32_t first = 0, count = 0;
    uint32_t firstInstance = 0, instances = 1;
    bool isStrip = false;
    Area scissor{};  // pixels outside stay as they are; an empty one is the whole target
    State state{};
    std::span<const Uniform> values{};
    std::span<const NamedTexture> textures{};
  };
  virtual void Draw(const DrawCall& call) = 0;

 protected:
  friend class GpuResource;
  virtual void Free(Kind kind, Id id) = 0;
};

// Owns one thing that the machine keeps and gives it back at its end. When the machine was exchanged meanwhile, the
// thing went with it and this is empty.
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
  uint32_t m_backend = 0;  // how many machines there had been when it was made
};
