/*
 * Runs a group of particle emitters as one effect. The vector owns the emitters through unique
 * pointers, so a reference to one stays valid while others are added, but not after LoadSystem or
 * RemoveEmitter has dropped it. Update moves the particles on and Render draws them, both with the
 * same root offset and in the order of the vector. The render limit is static and therefore shared
 * by all systems.
 */
#include "Kiv/SVG/particles/Kiv2dParticleSystem.h"

#include <algorithm>

#include "core/framework/debug/Debug.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"
#include "engine/files/Resources.h"

// Clones each emitter, so the two systems share none. The opacity is not taken over and starts at
// 1.
Kiv2dParticleSystem::Kiv2dParticleSystem(const Kiv2dParticleSystem& source) : m_rootOffset(source.m_rootOffset) {
  for (auto& emitter : source.m_Emitters) AddEmitter(std::make_unique<Kiv2dParticleEmitter>(*emitter));
}

void Kiv2dParticleSystem::LoadSystem(const std::string& path, bool isSystemPath) {
  // Cleared before the read, so a failed load leaves an empty system and not the previous effect.
  m_Emitters.clear();
  const auto text = isSystemPath ? files::read(path) : Resources::LoadText(path);
  Kiv::Debug::Assert(text, "There is no effect ", path);
  const Json definition = Json::Parse(text.value_or(""));
  for (const auto& [name, settings] : definition["Emitters"].Members())
    m_Emitters.emplace_back(std::make_unique<Kiv2dParticleEmitter>())->Deserialise(settings);
}

bool Kiv2dParticleSystem::SaveSystem(const std::string& path) const {
  Json emitters = Json::Array();
  for (auto& emitter : m_Emitters) emitters.Add(emitter->Serialize());
  return files::replace(path, Json::Object().Set("Emitters", std::move(emitters)).WriteIndented());
}

void Kiv2dParticleSystem::Update(float deltaTime) {
  for (auto& emitter : m_Emitters) emitter->Update(deltaTime, m_rootOffset);
}

void Kiv2dParticleSystem::Render(TRWSpriteRenderer* renderer) {
  if (!renderer) {
    logError("No renderer set");
    return;
  }
  int left = PARTICLE_RENDER_CAP_PER_SYSTEM;
  // The smaller limit applies: with 40 particles left for all systems, this one may draw 40 and
  // not 300.
  if (s_ParticleRenderLimitEnabled) left = std::min(left, s_ParticleRenderLimitLeft);
  if (left <= 0) return;
  // The budget passes from emitter to emitter, each handing back the new remainder, so earlier
  // emitters are served first.
  for (auto& emitter : m_Emitters) left = emitter->Render(*renderer, m_rootOffset, m_opacity, left);
  if (s_ParticleRenderLimitEnabled) s_ParticleRenderLimitLeft += left - PARTICLE_RENDER_CAP_PER_SYSTEM;
}

void Kiv2dParticleSystem::TriggerEmitters() {
  for (auto& emitter : m_Emitters) emitter->Trigger();
}

void Kiv2dParticleSystem::EnableAllEmitters(bool enable) {
  for (auto& emitter : m_Emitters) emitter->m_EmissionEnabled = enable;
}

void Kiv2dParticleSystem::ClearAllParticles() {
  for (auto& emitter : m_Emitters) emitter->Clear();
}

bool Kiv2dParticleSystem::HasActiveEmitters() const {
  return std::any_of(m_Emitters.begin(), m_Emitters.end(), [](const auto& emitter) { return emitter->IsActive(); });
}

int Kiv2dParticleSystem::GetNumActiveParticles() const {
  int count = 0;
  for (auto& emitter : m_Emitters) count += emitter->GetNumActiveParticles();
  return count;
}

Kiv2dParticleEmitter& Kiv2dParticleSystem::CreateEmitter(const std::string& texturePath, bool useRawPath) {
  auto& emitter = *m_Emitters.emplace_back(std::make_unique<Kiv2dParticleEmitter>());
  emitter.SetTexture(texturePath, useRawPath);
  return emitter;
}

void Kiv2dParticleSystem::AddEmitter(std::unique_ptr<Kiv2dParticleEmitter> emitter) {
  if (emitter) m_Emitters.push_back(std::move(emitter));
}

// Compares addresses, so an emitter of another system removes nothing. A match is freed here,
// which leaves the caller's reference dangling.
void Kiv2dParticleSystem::RemoveEmitter(const Kiv2dParticleEmitter& emitter) {
  std::erase_if(m_Emitters, [&](const auto& one) { return one.get() == &emitter; });
}

// Nothing in this class refills the limit, so it has to be set again for each frame.
void Kiv2dParticleSystem::SetParticleRenderLimit(bool enable, int limit) {
  s_ParticleRenderLimitEnabled = enable;
  s_ParticleRenderLimitLeft = limit;
}
