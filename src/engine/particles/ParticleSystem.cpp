/*
 * Connects an effect's simulation to a scene object. The effect's name comes from the scene source
 * or from SetEffect, which replaces the simulation and with it all live particles. OnStep then
 * advances it with the object's transform and a shared camera view. Stopping or pausing only holds
 * back emission, so stepping goes on and live particles run out.
 */
#include "engine/particles/ParticleSystem.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/drawing/ComponentRegistry.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/particles/ParticleRenderPass.h"
#include "engine/particles/ParticleSimulation.h"

namespace {

// The main camera's view, which is computed once per step for all systems.
const ParticleView* mainView() {
  static int64_t frame = -1;
  static ParticleView view;
  static bool hasView = false;
  // A missing view is remembered too, so the camera is looked up once per frame either way.
  if (frame == Clock::GetFrame()) return hasView ? &view : nullptr;
  frame = Clock::GetFrame();
  const Camera* camera = Camera::GetMain();
  // The view works with tangents of angles, which an orthographic camera does not have.
  hasView = camera && !camera->m_Orthographic;
  if (hasView) view = ParticleRenderPass::ViewOf(*camera);
  return hasView ? &view : nullptr;
}

}  // namespace

// Defined here because the header only declares ParticleSimulation, and unique_ptr needs the
// complete type to delete it.
ParticleSystem::ParticleSystem() = default;
ParticleSystem::~ParticleSystem() = default;

void ParticleSystem::ReadSource(const SourceLine& line) {
  m_effect = line.Get("effect");
  m_isPlaying = line.Get("playing", "1") != "0";
  if (m_effect.empty()) throw SourceError(line, "a particle system needs effect=NAME");
}

void ParticleSystem::OnCreate() {
  ComponentRegistry<ParticleSystem>::Add(*this);
  ParticleRenderPass::Prepare();
  if (!m_effect.empty()) SetEffect(m_effect);
}

void ParticleSystem::OnDestroy() { ComponentRegistry<ParticleSystem>::Remove(*this); }

void ParticleSystem::SetEffect(const std::string& name) {
  m_effect = name;
  m_simulation.reset();
  if (const auto effect = ParticleEffect::Find(name))
    m_simulation = std::make_unique<ParticleSimulation>(effect);
  else
    logError("there is no effect " + name);
}

void ParticleSystem::Play() {
  // An effect that has run to its end no longer counts as playing, so it restarts without a Stop.
  if (IsPlaying()) return;
  m_isPlaying = true;
  if (m_simulation) m_simulation->Restart();
}

void ParticleSystem::Stop() { m_isPlaying = false; }

bool ParticleSystem::IsPlaying() const { return m_isPlaying && m_simulation && m_simulation->HasMore(); }

void ParticleSystem::OnStep() {
  if (m_simulation) m_simulation->Step(GetObject().GetLocalToWorld(), mainView(), m_isPlaying && m_isEmitting);
}

bool ParticleSystem::HasLiveParticles() const {
  for (const ParticleSystem* system : GetObject().GetComponentsInTree<ParticleSystem>())
    if (system->GetParticleCount() > 0 || (system->m_isEmitting && system->IsPlaying())) return true;
  return false;
}

size_t ParticleSystem::GetParticleCount() const { return m_simulation ? m_simulation->GetCount() : 0; }
