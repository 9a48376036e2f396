#include "presentation/Scenery.h"

#include <algorithm>
#include <cmath>

#include "core/shell/GameWorld.h"
#include "engine/base/SourceLines.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"
#include "presentation/FogOfWar.h"
#include "world/Building.h"

constexpr size_t kLooksAStep = 200;  // so that a change shows within a quarter of a second
constexpr float kLow = 1;            // units; taller things look out of the clouds

void Scenery::ReadSource(const SourceLine& line) {
  m_land = LandFile::Load(line.Get("land"));
  if (!m_land) throw Mistake(line, "there is no land \"" + line.Get("land") + "\"");
  m_covered.assign(m_land->closed.size(), false);
  for (const LandFile::Thing& thing : m_land->things) Make(thing);
}

void Scenery::Make(const LandFile::Thing& thing) {
  SceneObject& object = Scenes::CreateObject(m_land->models[thing.model], &GetObject());
  object.SetLocalPosition(thing.place);
  object.SetLocalRotation(fromEuler(0, thing.yaw, 0));
  object.SetLocalScale(Vector3(thing.size));
  object.SetActive(false);  // until the season is known
  auto& renderer = object.AddComponent<ModelRenderer>();
  renderer.m_Tone = thing.tone;
  m_renderers.emplace_back(&renderer);
}

void Scenery::OnStep() {
  if (!m_land) return;
  const WeatherManager::Season season = WeatherManager::Instance().GetCurrentSeason();
  const bool isNewSeason = season != m_season;
  if (isNewSeason) DressForSeason(season);
  if (m_next == 0 || isNewSeason) FindBuiltCells(), FindClouds();

  const size_t count = m_renderers.size(), end = isNewSeason ? count : std::min(m_next + kLooksAStep, count);
  for (size_t i = isNewSeason ? 0 : m_next; i < end; i++) {
    if (!m_renderers[i]) continue;
    SceneObject& object = m_renderers[i]->GetObject();
    if (const bool isShown = IsShown(i); isShown != object.IsActiveSelf()) object.SetActive(isShown);
  }
  m_next = end == count ? 0 : end;
}

void Scenery::DressForSeason(WeatherManager::Season season) {
  m_season = season;
  m_models.clear();
  for (const std::string& name : m_land->models) {
    auto model = season == WeatherManager::eWinter ? Resources::LoadModel("Models/" + name + "_Winter") : nullptr;
    m_models.push_back(model ? model : Resources::LoadModel("Models/" + name));
  }
  for (size_t i = 0; i < m_renderers.size(); i++)
    if (m_renderers[i]) m_renderers[i]->SetModel(m_models[m_land->things[i].model]);
}

// ---- what makes way ----

void Scenery::FindBuiltCells() {
  m_built.reset();
  GameWorld* world = GameWorld::GetInstance();
  if (!world) return;
  const auto cell = [](float place, float corner) {
    return std::clamp(int(std::floor(place - corner + .01f)), 0, kSide);
  };
  for (const Ref<Building>& building : world->GetAllBuildings()) {
    if (!building) continue;
    const Vector3 middle = building->GetPosition();
    const Vector2 half = building->GetGridSize() * .5f;
    const int right = cell(middle.x + half.x, LandFile::kCorner.x), high = cell(middle.z + half.y, LandFile::kCorner.y);
    for (int row = cell(middle.z - half.y, LandFile::kCorner.y); row < high; row++)
      for (int column = cell(middle.x - half.x, LandFile::kCorner.x); column < right; column++)
        m_built.set(size_t(row * kSide + column));
  }
}

void Scenery::FindClouds() {
  for (size_t i = 0; i < m_covered.size(); i++) {
    const auto& patches = FogOfWar::GetAll();
    m_covered[i] = std::any_of(patches.begin(), patches.end(), [&](const FogOfWar* patch) {
      return patch->GetOpacity() >= 1 && patch->GetObject().GetName() == m_land->closed[i].name;
    });
  }
}

bool Scenery::IsShown(size_t index) const {
  const LandFile::Thing& thing = m_land->things[index];
  if (!(thing.seasons >> int(m_season) & 1)) return false;
  const auto& model = m_models[thing.model];
  const bool isLow = model && model->high.y * thing.size < kLow;
  if (isLow && thing.below >= 0 && m_covered[size_t(thing.below)]) return false;
  const Vector2 cell = glm::floor(Vector2(thing.place.x, thing.place.z) - LandFile::kCorner);
  if (cell.x < 0 || cell.y < 0 || cell.x >= kSide || cell.y >= kSide) return true;
  return !m_built.test(size_t(int(cell.y) * kSide + int(cell.x)));
}
