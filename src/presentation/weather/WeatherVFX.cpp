#include "presentation/weather/WeatherVFX.h"

#include <algorithm>

#include "core/framework/debug/Debug.h"
#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/drawing/Drawing.h"
#include "engine/objects/Scenes.h"
#include "engine/particles/ParticleSystem.h"
#include "presentation/camera/CameraController.h"
#include "presentation/effects/BillboadManager.h"
#include "world/WeatherManager.h"

constexpr int kMaxDropsPerFrame = 10;

void WeatherVFX::OnStep() {
  FollowCamera();
  const WeatherEvent* weather = WeatherManager::Instance().GetCurrentWeather();
  if (weather && weather->m_ID != m_CurrentWeather) ChangeWeather();
  ProcessRainDrops();
}

void WeatherVFX::FollowCamera() {
  const CameraController* camera = CameraController::GetInstance();
  if (!camera) return;
  const Vector3 ahead = camera->GetObject().GetForward();
  GetObject().SetPosition(camera->GetObject().GetPosition() + kUp +
                          normalised(Vector3(ahead.x, 0, ahead.z)) * m_ForwardOffset);
}

void WeatherVFX::ChangeWeather() {
  const WeatherEvent& weather = *WeatherManager::Instance().GetCurrentWeather();
  m_CurrentWeather = weather.m_ID;
  m_ForwardOffset = weather.m_VFXCameraOffset;
  m_RainImpactRate = weather.m_RainImpactRate;

  if (m_ToRemoveVFX) m_ToRemoveVFX->Destroy();
  m_ToRemoveVFX = m_WeatherVFX;
  m_WeatherVFX = weather.m_VFX.empty() ? nullptr : Scenes::Instantiate(weather.m_VFX, &GetObject());
  Kiv::Debug::Assert(m_WeatherVFX || weather.m_VFX.empty(), "There is no effect ", weather.m_VFX);
  if (m_WeatherVFX) m_WeatherVFX->SetLocalPosition(Vector3(0));
  if (!m_ToRemoveVFX) return;
  for (ParticleSystem* system : m_ToRemoveVFX->GetComponentsInTree<ParticleSystem>()) system->SetEmitting(false);
}

// Accumulates time at the impact rate and spawns a splash for each elapsed interval.
void WeatherVFX::ProcessRainDrops() {
  if (m_RainImpactRate <= 0) return;
  m_RainDropTimer += Clock::GetDelta() * m_RainImpactRate;
  for (int drops = 0; drops < kMaxDropsPerFrame && m_RainDropTimer > m_NextRainDropTime; drops++) {
    m_RainDropTimer -= m_NextRainDropTime;
    m_NextRainDropTime = Random::Range(.001f, .01f);
    const float x = Random::Range(0.f, float(Drawing::GetWidth())), y = Random::Range(0.f, float(Drawing::GetHeight()));
    SpawnRainDrop(x, y);
  }
}

void WeatherVFX::SpawnRainDrop(float xPos, float zPos) {
  const GameWorld* world = GameWorld::GetInstance();
  const auto& billboards = BillboadManager::s_BillboadManager;
  if (!world || !billboards) return;
  Vector3 position = world->GetTerrainPosUnderTouch({xPos, zPos});
  position.y = std::max(position.y, 0.f);  // on the sea, not on its bed
  const Vector2 size(Random::Range(.1f, 1.f));
  const float lifeTime = .1f + .9f * Random::Range(0.f, 1.f);
  billboards->AddBillboard(std::make_shared<BillboadManager::Billboard>(position + kUp * .1f, size, "RainSplash",
                                                                        lifeTime, 15, 1, kUp, false, Colour()));
}
