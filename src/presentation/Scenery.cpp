/*
 * Places the things of a land file as objects and decides which of them show, by season, clouds
 * and buildings. ReadSource creates them all, inactive. OnStep then spreads two jobs over many
 * steps: Dress loads the season's models, and a sweep with m_next asks IsShown about each thing.
 * The sweep works on m_built and m_covered, which are gathered anew at its start. Things and
 * renderers share their index, so m_renderers must keep the order of the land file.
 */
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

// What is done in a step, so that no step takes long: a change shows within a quarter of a second, a season within half
// a one.
constexpr size_t kLooksAStep = 200, kModelsAStep = 4;
constexpr float kLow = 1;  // units; taller things look out of the clouds

void Scenery::ReadSource(const SourceLine& line) {
  m_land = LandFile::Load(line.Get("land"));
  if (!m_land) throw Mistake(line, "there is no land \"" + line.Get("land") + "\"");
  m_covered.assign(m_land->closed.size(), false);
  m_models.resize(m_land->models.size());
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
  // Starts the dressing over, even if the former season's was not finished; until its turn comes,
  // a kind keeps its old model.
  if (season != m_season) m_season = season, m_dressed = 0;
  for (size_t i = 0; i < kModelsAStep && m_dressed < m_models.size(); i++) Dress(m_dressed++);

  // Only at the start of a sweep, so that all things in it are judged by the same buildings and
  // clouds. With 450 things a sweep takes three steps: 200, 200 and 50.
  if (m_next == 0) FindBuiltCells(), FindClouds();
  const size_t end = std::min(m_next + kLooksAStep, m_renderers.size());
  for (; m_next < end; m_next++) {
    // The entry stays in the list though its renderer is gone, because removing it would shift the
    // indices.
    if (!m_renderers[m_next]) continue;
    SceneObject& object = m_renderers[m_next]->GetObject();
    if (const bool isShown = IsShown(m_next); isShown != object.IsActiveSelf()) object.SetActive(isShown);
  }
  if (m_next == m_renderers.size()) m_next = 0;
}

// Gives all things of one kind their look for the season.
void Scenery::Dress(size_t number) {
  const std::string path = "Models/" + m_land->models[number];
  auto& model = m_models[number];
  model = m_season == WeatherManager::eWinter ? Resources::LoadModel(path + "_Winter") : nullptr;
  // Kinds without a winter model wear their usual one in winter too.
  if (!model) model = Resources::LoadModel(path);
  for (size_t i = 0; i < m_renderers.size(); i++)
    if (m_land->things[i].model == number && m_renderers[i]) m_renderers[i]->SetModel(model);
}

// ---- what makes way ----

void Scenery::FindBuiltCells() {
  m_built.reset();
  GameWorld* world = GameWorld::GetInstance();
  if (!world) return;
  const auto cell = [](float place, float corner) {
    // The small addition keeps rounding from losing a cell: an edge at 7.9999 counts as 8. The
    // result may be kSide itself, because the loops below stop before their upper end. A building
    // 3 wide with its middle at 9.5 from the corner fills columns 8, 9 and 10.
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
      // A patch that has begun to fade no longer covers, so low things are back before it is gone.
      return patch->GetOpacity() >= 1 && patch->GetObject().GetName() == m_land->closed[i].name;
    });
  }
}

bool Scenery::IsShown(size_t index) const {
  const LandFile::Thing& thing = m_land->things[index];
  // One bit for each season: the season with the value 2 tests the bit worth 4.
  if (!(thing.seasons >> int(m_season) & 1)) return false;
  const auto& model = m_models[thing.model];
  // A model 0.8 high at size 1.5 reaches 1.2 and is not low. A kind not yet dressed has no model
  // and counts as tall.
  const bool isLow = model && model->high.y * thing.size < kLow;
  if (isLow && thing.below >= 0 && m_covered[size_t(thing.below)]) return false;
  const Vector2 cell = glm::floor(Vector2(thing.place.x, thing.place.z) - LandFile::kCorner);
  // Beyond the grid no building can be marked, and the index below would be out of range.
  if (cell.x < 0 || cell.y < 0 || cell.x >= kSide || cell.y >= kSide) return true;
  return !m_built.test(size_t(int(cell.y) * kSide + int(cell.x)));
}
