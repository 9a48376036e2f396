#include "RecordingGraphics.h"

#include <algorithm>

std::vector<RecordingGraphics::Call> RecordingGraphics::GetDraws(std::string_view program) const {
  std::vector<Call> draws;
  std::copy_if(m_calls.begin(), m_calls.end(), std::back_inserter(draws),
               [&](const Call& call) { return call.kind == Call::eDraw && call.program.starts_with(program); });
  return draws;
}

Graphics::Id RecordingGraphics::MakeProgram(const std::string& name, const std::string&, const std::string&) {
  m_programs[++m_lastId] = name;
  return m_lastId;
}

void RecordingGraphics::Clear(int, const Colour&, const Area& scissor) {
  m_calls.push_back({.kind = Call::eClear, .target = m_target, .scissor = scissor, .values = {}, .textures = {}});
}

void RecordingGraphics::CopyTarget(Id, Id to, int, int, int) {
  m_calls.push_back({.kind = Call::eCopy, .target = to, .values = {}, .textures = {}});
}

void RecordingGraphics::ReadPixels(Id, const Area& area, uint32_t* pixels) {
  std::fill_n(pixels, size_t(area.width) * size_t(area.height), 0u);
}

void RecordingGraphics::Draw(const DrawCall& call) {
  Call& made = m_calls.emplace_back();
  made.target = m_target;
  made.program = m_programs[call.program];
  made.count = call.count;
  made.instances = call.instances;
  made.state = call.state;
  made.scissor = call.scissor;
  for (const Uniform& value : call.values) {
    Vector4& known = made.values[std::string(value.name)] = Vector4(0);
    for (int i = 0; i < std::min(value.count, 4); i++) known[i] = value.numbers[i];
  }
  for (const NamedTexture& texture : call.textures) made.textures[std::string(texture.name)] = texture.texture;
}
