#include "presentation/weather/ScrollingClouds.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/files/Resources.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/SceneObject.h"
#include "presentation/camera/LODManager.h"
#include "world/WeatherManager.h"

constexpr const char* kUsualClouds = "WorldEffects/CloudMap";
constexpr float kFadeSpeed = .25f;  // opacity per second

Vector2 ScrollingClouds::m_offset{0};

void ScrollingClouds::Describe(ComponentFields<ScrollingClouds>& fields) {
  fields.Add("m_ScrollDir", &ScrollingClouds::m_ScrollDir)
      .Add("m_ScrollSpeed", &ScrollingClouds::m_ScrollSpeed)
      .Add("m_SecondaryClouds", &ScrollingClouds::m_SecondaryClouds);
}

void ScrollingClouds::OnStart() {
  m_ScrollDir = normalised(m_ScrollDir);
  m_Clouds = GetObject().GetComponent<Renderer>();
  const SceneObject* parent = GetObject().GetParent();
  const SceneObject* secondary = parent ? parent->FindPath(m_SecondaryClouds) : nullptr;
  if (secondary) m_Secondary = secondary->GetComponent<Renderer>();
}

void ScrollingClouds::OnStep() {
  if (!m_Clouds || !m_Clouds->GetOwnMaterial()) return;
  m_Clouds->SetEnabled(LODManager::Instance().GetPostEnabled());
  if (!m_Clouds->IsEnabled()) return;
  Scroll();
  ChangeClouds();
  Fade();
}

void ScrollingClouds::Scroll() {
  const WeatherEvent* weather = WeatherManager::Instance().GetCurrentWeather();
  if (weather) m_ScrollSpeed = weather->m_CloudShadowSpeed;
  m_offset += m_ScrollDir * (m_ScrollSpeed * Clock::GetDelta());
  for (int axis = 0; axis < 2; axis++) {
    if (m_offset[axis] > 1) m_offset[axis] -= 1;
    if (m_offset[axis] < -1) m_offset[axis] += 1;
  }
  m_Clouds->GetOwnMaterial()->m_TextureOffset = m_offset;
  if (m_Secondary && m_Secondary->GetOwnMaterial()) m_Secondary->GetOwnMaterial()->m_TextureOffset = m_offset;
}

// A further weather change waits until the current cross-fade ends.
void ScrollingClouds::ChangeClouds() {
  const WeatherEvent* weather = WeatherManager::Instance().GetCurrentWeather();
  if (!weather || weather->m_ID == m_WeatherID || m_secondaryFade > 0) return;
  Material& clouds = *m_Clouds->GetOwnMaterial();
  if (m_Secondary && m_Secondary->GetOwnMaterial()) m_Secondary->GetOwnMaterial()->m_Texture = clouds.m_Texture;
  auto texture = weather->m_CloudShadow.empty() ? nullptr : Resources::LoadTexture(weather->m_CloudShadow);
  if (!texture) texture = Resources::LoadTexture(kUsualClouds);
  if (texture) texture->SetWrap(Texture::eRepeat);
  clouds.m_Texture = texture;
  m_WeatherID = weather->m_ID;
  m_secondaryFade = 1;
}

void ScrollingClouds::Fade() {
  m_Clouds->GetOwnMaterial()->m_Colour.a = 1 - m_secondaryFade;
  if (!m_Secondary || !m_Secondary->GetOwnMaterial()) {
    m_secondaryFade = 0;
    return;
  }
  m_Secondary->GetOwnMaterial()->m_Colour.a = m_secondaryFade;
  m_secondaryFade = std::max(m_secondaryFade - kFadeSpeed * Clock::GetDelta(), 0.f);
  m_Secondary->GetObject().SetActive(m_secondaryFade > 0);
}
