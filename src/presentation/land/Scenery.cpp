#include "presentation/land/Scenery.h"

#include <algorithm>
#include <cmath>

#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "engine/base/SourceLines.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"
#include "presentation/land/FogOfWar.h"
#include "world/Building.h"

constexpr size_t kModelsAStep = 4;         // loaded per step after a season change
constexpr int64_t kStepsBetweenLooks = 4;  // between scans for new buildings
constexpr float kCircles = 32;             // degrees a second
constexpr float kLow = 1;                  // units; taller models show above the fog of war

void Scenery::ReadSource(const SourceLine& line) {
  m_land = LandFile::Load(line.Get("land"));
  if (!m_land) throw SourceError(line, "there is no land \"" + line.Get("land") + "\"");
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
  renderer.m_Warmth = thing.warmth;
  m_renderers.emplace_back(&renderer);
}

// Every static change bakes the ground again, so all changes are applied in the same step.
void Scenery::OnStep() {
  if (!m_land) return;
  const bool isDressed = LoadLooks();
  if (isDressed)
    for (size_t i = 0; i < m_renderers.size(); i++)
      if (m_renderers[i]) Dress(*m_renderers[i], m_models[m_land->things[i].model]);

  Circle();

  const bool isTime = Clock::GetFrame() % kStepsBetweenLooks == 0 && !m_models.empty();
  const bool hasChanged = isTime && (FindBuiltCells() | FindClouds());
  if (isDressed || hasChanged) ShowAndHide();
}

// Loads a few of the new season's models per step. Returns true when all are loaded.
bool Scenery::LoadLooks() {
  const WeatherManager::Season season = WeatherManager::Instance().GetCurrentSeason();
  if (season != m_season) m_season = season, m_coming.clear(), m_isDressing = true;
  if (!m_isDressing) return false;
  for (size_t i = 0; i < kModelsAStep && m_coming.size() < m_land->models.size(); i++) {
    const std::string path = "Models/" + m_land->models[m_coming.size()];
    auto model = season == WeatherManager::eWinter ? Resources::LoadModel(path + "_Winter") : nullptr;
    m_coming.push_back(model ? model : Resources::LoadModel(path));
  }
  m_isDressing = m_coming.size() < m_land->models.size();
  if (m_isDressing) return false;
  m_models.swap(m_coming);
  m_shownSeason = season;
  return true;
}

// Assigns a model and adds its extras: gulls circle, and waterfalls emit spray.
void Scenery::Dress(ModelRenderer& renderer, const std::shared_ptr<const ModelMesh>& model) {
  renderer.SetModel(model);
  SceneObject& object = renderer.GetObject();
  if (model && model->marks.contains("circles") && renderer.m_IsStatic) {
    renderer.m_IsStatic = renderer.m_CastsShadow = false;
    m_circling.emplace_back(&object);
  }
  if (!model || !model->marks.contains("spray") || object.GetChildCount()) return;
  for (const Vector3& position : model->marks.at("spray"))
    if (SceneObject* effect = Scenes::Instantiate("Prefabs/Effects/Waterfall", &object))
      effect->SetLocalPosition(position);
}

void Scenery::Circle() {
  const Quaternion turn = fromEuler(0, kCircles * Clock::GetDelta(), 0);
  for (const Ref<SceneObject>& bird : m_circling)
    if (bird) bird->SetLocalRotation(glm::normalize(turn * bird->GetLocalRotation()));
}

void Scenery::ShowAndHide() {
  for (size_t i = 0; i < m_renderers.size(); i++) {
    if (!m_renderers[i]) continue;
    SceneObject& object = m_renderers[i]->GetObject();
    if (const bool isShown = IsShown(i); isShown != object.IsActiveSelf()) object.SetActive(isShown);
  }
}

// ---- visibility ----

bool Scenery::FindBuiltCells() {
  GameWorld* world = GameWorld::GetInstance();
  if (!world) return false;
  const auto before = m_built;
  m_built.reset();
  const auto cell = [](float position, float corner) {
    return std::clamp(int(std::floor(position - corner + .01f)), 0, kSide);
  };
  for (const Ref<Building>& building : world->GetAllBuildings()) {
    if (!building || building->IsBeingDragged()) continue;
    const Vector3 middle = building->GetPosition();
    const Vector2 half = building->GetGridSize() * .5f;
    const int right = cell(middle.x + half.x, LandFile::kCorner.x), high = cell(middle.z + half.y, LandFile::kCorner.y);
    for (int row = cell(middle.z - half.y, LandFile::kCorner.y); row < high; row++)
      for (int column = cell(middle.x - half.x, LandFile::kCorner.x); column < right; column++)
        m_built.set(size_t(row * kSide + column));
  }
  return m_built != before;
}

bool Scenery::FindClouds() {
  bool hasChanged = false;
  for (size_t i = 0; i < m_covered.size(); i++) {
    const auto& patches = FogOfWar::GetAll();
    const bool isCovered = std::any_of(patches.begin(), patches.end(), [&](const FogOfWar* patch) {
      return patch->GetOpacity() >= 1 && patch->GetObject().GetName() == m_land->closed[i].name;
    });
    hasChanged |= isCovered != m_covered[i];
    m_covered[i] = isCovered;
  }
  return hasChanged;
}

bool Scenery::IsShown(size_t index) const {
  const LandFile::Thing& thing = m_land->things[index];
  if (!(thing.seasons >> int(m_shownSeason) & 1)) return false;
  const auto& model = m_models[thing.model];
  const bool isLow = model && model->high.y * thing.size < kLow;
  if (isLow && thing.below >= 0 && m_covered[size_t(thing.below)]) return false;
  const Vector2 cell = glm::floor(Vector2(thing.place.x, thing.place.z) - LandFile::kCorner);
  if (cell.x < 0 || cell.y < 0 || cell.x >= kSide || cell.y >= kSide) return true;
  return !m_built.test(size_t(int(cell.y) * kSide + int(cell.x)));
}
