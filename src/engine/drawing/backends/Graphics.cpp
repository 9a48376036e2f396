#include "engine/drawing/backends/Graphics.h"

#include <algorithm>

#include "engine/drawing/backends/NullGraphics.h"

namespace {

// Lets a GpuResource detect that its backend is gone. This is a plain integer because static textures may be destroyed
// after the last backend.
uint32_t s_backendNumber = 1;

struct Holder {
  std::unique_ptr<Graphics> backend = std::make_unique<NullGraphics>();
  ~Holder() { s_backendNumber = 0; }
};
Holder& holder() {
  static Holder theHolder;
  return theHolder;
}

}  // namespace

Graphics& Graphics::Get() { return *holder().backend; }

void Graphics::Set(std::unique_ptr<Graphics> backend) {
  s_backendNumber++;
  holder().backend = backend ? std::move(backend) : std::make_unique<NullGraphics>();
}

void NullGraphics::ReadPixels(Id, const Area& area, uint32_t* pixels) {
  std::fill_n(pixels, size_t(area.width) * size_t(area.height), 0u);
}

GpuResource::GpuResource(Graphics::Kind kind, Graphics::Id id) : m_kind(kind), m_id(id), m_backend(s_backendNumber) {}

GpuResource& GpuResource::operator=(GpuResource&& other) noexcept {
  std::swap(m_kind, other.m_kind);
  std::swap(m_id, other.m_id);
  std::swap(m_backend, other.m_backend);
  return *this;
}

GpuResource::~GpuResource() {
  if (const Graphics::Id id = Get()) Graphics::Get().Free(m_kind, id);
}

Graphics::Id GpuResource::Get() const { return m_backend == s_backendNumber ? m_id : 0; }
