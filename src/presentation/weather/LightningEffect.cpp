/*
 * Creates bursts of lightning bolts and draws all living bolts as one mesh. A burst picks a place,
 * turns the object to the camera and sets off the flash, shake and thunder; its strikes then
 * follow one by one. A bolt is a jagged line in the object's local xy plane, widened into a strip.
 * Its shape stays as it was created, and only its opacity changes until its time is up.
 */
#include "presentation/weather/LightningEffect.h"

#include <algorithm>
#include <numeric>

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/SourceLines.h"
#include "engine/drawing/Drawing.h"
#include "engine/files/Resources.h"
#include "engine/objects/SceneObject.h"
#include "presentation/camera/CameraController.h"
#include "presentation/camera/ScreenGround.h"
#include "presentation/weather/SkyLight.h"
#include "services/audio/AudioManager.h"
#include "world/WeatherManager.h"

void LightningEffect::ReadSource(const SourceLine& line) {
  m_Material = Resources::LoadMaterial(line.Get("m_Material"));
}

void LightningEffect::OnCreate() { m_Mesh = Mesh::Create(); }

void LightningEffect::OnStep() {
  const bool isKnown = WeatherManager::IsInstanced() && WeatherManager::Instance().GetCurrentWeather();
  // Only new strikes depend on the weather; bolts that already exist still fade out after it
  // changes.
  if (isKnown && WeatherManager::Instance().GetCurrentWeather()->m_Lightning) ProcessStrikes();
  if (m_LightningSections.empty()) return;
  UpdateMeshData();
  Drawing::DrawMesh(m_Mesh, GetObject().GetLocalToWorld(), m_Material, GetObject().GetLayer());
}

// ---- when and where ----

void LightningEffect::ProcessStrikes() {
  m_Timer -= Clock::GetDelta();
  if (m_Timer < 0 && m_numStrikes > 0) {
    m_numStrikes--;
    // In local space: from 30 units up down to the object's position, with four forks.
    AddLightning({0, 30, 0}, {0, 0, 0}, 4, 1, 4, .25f);
    m_Timer = Random::Range(.05f, .1f);
  }
  m_BurstTimer -= Clock::GetDelta();
  if (m_BurstTimer < 0) StartBurst();
}

void LightningEffect::StartBurst() {
  m_BurstTimer = Random::Range(3.f, 6.f);
  m_numStrikes = Random::Range(2, 4);
  m_Timer = Random::Range(.05f, .1f);

  if (const std::optional<Vector3> position = pickRandomVisibleGround({.2f, .3f}, {.8f, .9f}))
    GetObject().SetPosition(*position);
  if (SkyLight* sky = SkyLight::GetInstance()) sky->TriggerLightning();
  if (CameraController* camera = CameraController::GetInstance()) {
    // Needs the new position, so it comes after the move. The height is left out to keep the bolt
    // upright while its flat side faces the camera.
    const Vector3 way = camera->GetObject().GetPosition() - GetObject().GetPosition();
    GetObject().SetRotation(lookRotation({way.x, 0, way.z}));
    camera->TriggerCameraShake(.15f, 1, false);
  }

  PlayThunder();
}

void LightningEffect::PlayThunder() {
  struct Thunder {
    const char* sound;
    float soonest, latest;  // seconds
    int upToChance;         // percent
  };
  // The chances are cumulative: 45 is past 30 but below 60 and picks the second sound. The last
  // limit has to lie above any chance drawn, because it ends the search.
  static constexpr Thunder kThunders[] = {
      {"SFX_Ligtning1", .3f, .6f, 30}, {"SFX_Ligtning2", .3f, .5f, 60}, {"SFX_Ligtning3", .5f, .8f, 100}};
  AudioManager& audio = AudioManager::Instance();
  const int chance = Random::Range(0, 100);
  size_t index = 0;
  while (chance >= kThunders[index].upToChance) index++;
  // Thunder may outlast the time to the next burst, and playing the same sound again would cut it off.
  for (size_t others = std::size(kThunders) - 1; others > 0 && audio.IsSFXPlaying(kThunders[index].sound); others--)
    index = (index + 1) % std::size(kThunders);
  // The search above moves on at most twice, so it also ends when all three sounds are playing.
  const Thunder& thunder = kThunders[index];
  audio.PlayDelayedSX(thunder.sound, Random::Range(thunder.soonest, thunder.latest), 1);
}

// ---- the shape of a bolt ----

LightningEffect::LightningSection& LightningEffect::AddLightning(Vector3 startPos, Vector3 endPos, int numForks,
                                                                 float currentOpacity, int numDivisions, float width) {
  std::vector<Vector3> positions{startPos, endPos};
  // Lies across the bolt and in the plane that faces the camera, so displacements and forks stay
  // visible from there.
  const Vector3 side = glm::cross(kForward, normalised(endPos - startPos));
  const float length = distance(startPos, endPos);
  float maxDisp = .2f * length;
  // Each round doubles the segments and halves the displacement. Four rounds turn 2 points into
  // 17, with limits of 6, 3, 1.5 and .75 for a bolt of 30 units.
  for (int i = 0; i < numDivisions; i++, maxDisp /= 2) positions = AddMiddPointDisplacements(maxDisp, positions, side);

  LightningSection& bolt = m_LightningSections.emplace_back();
  bolt.m_Opacity = currentOpacity;
  bolt.m_TimeLeft = Random::Range(.1f, .3f);
  AddStrip(positions, width, bolt);

  const int count = int(positions.size());
  for (; numForks > 0; numForks--) {
    // Leaves out the first quarter: with 17 points a fork starts at point 4 or later.
    const auto from = size_t(Random::Range(count / 4, count - 2));
    if (from + 1 >= positions.size()) break;
    // Mostly along the bolt and partly sideways, so that the fork leaves it at an angle.
    const Vector3 way = lerp(side, normalised(positions[from + 1] - positions[from]), .7f);
    const Vector3 end = positions[from] + way * (.25f * length * Random::Range(1.f, 2.f));
    // Forks get no forks of their own, which ends the recursion. They take over the bolt's
    // remaining time so that they vanish together with it.
    AddLightning(positions[from], end, 0, currentOpacity * .7f, numDivisions / 2, width * .5f).m_TimeLeft =
        bolt.m_TimeLeft;
  }
  return bolt;
}

std::vector<Vector3> LightningEffect::AddMiddPointDisplacements(float maxDisp, const std::vector<Vector3>& positions,
                                                                Vector3 dir) {
  std::vector<Vector3> finer{positions.front()};
  for (size_t i = 0; i + 1 < positions.size(); i++) {
    // A quarter of the segment's length is the limit, so that short segments do not turn into
    // spikes.
    maxDisp = std::min(maxDisp, .25f * distance(positions[i], positions[i + 1]));
    finer.push_back((positions[i] + positions[i + 1]) * .5f + dir * (maxDisp * Random::Range(-1.f, 1.f)));
    finer.push_back(positions[i + 1]);
  }
  return finer;
}

// Half as wide at both ends.
void LightningEffect::AddStrip(const std::vector<Vector3>& positions, float width, LightningSection& section) {
  // The edge that ends one segment begins the next, so the strip has no gaps at its bends.
  Vector3 left(0), right(0);
  for (size_t i = 0; i + 1 < positions.size(); i++) {
    // The width is applied to both sides: .25 makes the strip .5 units wide, and .25 at its ends.
    const Vector3 aside = normalised(glm::cross(kForward, positions[i + 1] - positions[i])) * width;
    if (i == 0) {
      left = positions[0] + aside * .5f;
      right = positions[0] - aside * .5f;
    }
    const Vector3 end = i + 2 == positions.size() ? aside * .5f : aside;
    const Vector3 newLeft = positions[i + 1] + end, newRight = positions[i + 1] - end;
    section.m_pos.insert(section.m_pos.end(), {left, newLeft, right, newLeft, newRight, right});
    section.m_uvs.insert(section.m_uvs.end(), {{0, 1}, {1, 1}, {0, 0}, {1, 1}, {1, 0}, {0, 0}});
    left = newLeft;
    right = newRight;
  }
}

void LightningEffect::UpdateMeshData() {
  constexpr float kFadeTime = .1f;  // seconds, at the end
  // The test also counts the time down, so this must run only once per step.
  std::erase_if(m_LightningSections,
                [](LightningSection& bolt) { return (bolt.m_TimeLeft -= Clock::GetDelta()) <= 0; });
  m_Vertices.clear();
  m_UVs.clear();
  m_Color.clear();
  for (const LightningSection& bolt : m_LightningSections) {
    m_Vertices.insert(m_Vertices.end(), bolt.m_pos.begin(), bolt.m_pos.end());
    m_UVs.insert(m_UVs.end(), bolt.m_uvs.begin(), bolt.m_uvs.end());
    // resize fills only the new elements, so each bolt colours its own vertices. With .05 s left
    // it has half its opacity.
    m_Color.resize(m_Vertices.size(), {1, 1, 1, bolt.m_Opacity * std::min(bolt.m_TimeLeft / kFadeTime, 1.f)});
  }
  // Triangles share no vertices, so the indices simply count up.
  m_TriIndices.resize(m_Vertices.size());
  std::iota(m_TriIndices.begin(), m_TriIndices.end(), 0u);
  m_Mesh->Set(m_Vertices, m_TriIndices, {}, m_UVs, m_Color);
}
