#include "engine/drawing/backends/Graphics.h"

#include <algorithm>

#include "engine/drawing/backends/NullGraphics.h"

namespace {

// Counts the machines, so that things know whether theirs is still there. It outlives the last one: textures in static
// variables may end after it.
uint32_t s_machineNumber = 1;

struct Holder {
  std::unique_ptr<Graphics> machine = std::make_unique<NullGraphics>();
  ~Holder() { s_machineNumber = 0; }
};
Holder& holder() {
  static Holder theHolder;
  return theHolder;
}

}  // namespace

Graphics& Graphics::Get() { return *holder().machine; }

void Graphics::Set(std::unique_ptr<Graphics> machine) {
  s_machineNumber++;
  holder().machine = machine ? std::move(machine) : std::make_unique<NullGraphics>();
}

void NullGraphics::ReadPixels(Id, const Area& area, uint32_t* pixels) {
  std::fill_n(pixels, size_t(area.width) * size_t(area.height), 0u);
}

GraphicsThing::GraphicsThing(Graphics::Kind kind, Graphics::Id id)
    : m_kind(kind), m_id(id), m_machine(s_machineNumber) {}

GraphicsThing& GraphicsThing::operator=(GraphicsThing&& other) noexcept {
  std::swap(m_kind, other.m_kind);
  std::swap(m_id, other.m_id);
  std::swap(m_machine, other.m_machine);
  return *this;
}

GraphicsThing::~GraphicsThing() {
  if (const Graphics::Id id = Get()) Graphics::Get().Free(m_kind, id);
}

Graphics::Id GraphicsThing::Get() const { return m_machine == s_machineNumber ? m_id : 0; }
