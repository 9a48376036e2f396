/*
 * Places the land's scenery and keeps its models and visibility up to date. ReadSource creates one
 * inactive object per item; OnStep then loads the season's models over several steps, assigns them
 * together, and shows or hides objects by season, fog and buildings. An index means the same item
 * in m_renderers and in the land's scenery, and an item's model number indexes m_models. While a
 * new season loads, the old models and m_shownSeason stay in use.
 */
#include "presentation/land/Scenery.h"

#include <algorithm>
#include <cmath>

#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "engine/base/SourceLines.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"
#include "presentation/characters/MeshSequence.h"
#include "presentation/characters/MeshSequencer.h"
#include "presentation/land/FogOfWar.h"
#include "world/Building.h"
#include "world/WeatherManager.h"

constexpr size_t kModelsPerStep = 4;        // loaded per step after a season change
constexpr int64_t kStepsBetweenChecks = 8;  // between scans for new buildings
constexpr float kCirclingSpeed = 32;        // degrees per second
constexpr float kHiddenHeight = 1;          // units; taller models show above the fog of war

void Scenery::ReadSource(const SourceLine& line) {
  m_land = LandFile::Load(line.Get("land"));
  if (!m_land) throw SourceError(line, "there is no land \"" + line.Get("land") + "\"");
  // One flag per locked area, because IsShown looks them up by the item's lockedArea.
  m_coveredAreas.assign(m_land->lockedAreas.size(), false);
  m_wingBeats = LoadWingBeats();
  for (const LandFile::SceneryItem& item : m_land->scenery) AddItem(item);
}

void Scenery::AddItem(const LandFile::SceneryItem& item) {
  SceneObject& object = Scenes::CreateObject(m_land->models[item.model], &GetObject());
  object.SetLocalPosition(item.position);
  object.SetLocalRotation(fromEuler(0, item.yaw, 0));
  object.SetLocalScale(Vector3(item.size));
  object.SetActive(false);  // until the season is known
  auto& renderer = object.AddComponent<ModelRenderer>();
  renderer.m_Tone = item.tone;
  renderer.m_Warmth = item.warmth;
  // Must append exactly one entry per item, in order, or later lookups by index would pair a
  // renderer with the wrong item.
  m_renderers.emplace_back(&renderer);
}

// Every static change bakes the ground again, so all changes are applied in the same step.
void Scenery::OnStep() {
  if (!m_land) return;
  const bool hasNewModels = LoadSeasonModels();
  if (hasNewModels)
    for (size_t i = 0; i < m_renderers.size(); i++)
      if (m_renderers[i]) SetUpModel(*m_renderers[i], m_models[m_land->scenery[i].model]);

  Circle();

  // IsShown reads m_models, so nothing is checked until the first set has loaded.
  const bool isTime = Clock::GetFrame() % kStepsBetweenChecks == 0 && !m_models.empty();
  // The single | makes both updates run. With || a change in the built cells would skip the fog
  // check and leave its flags stale.
  const bool hasChanged = isTime && (UpdateBuiltCells() | UpdateCoveredAreas());
  if (hasNewModels || hasChanged) ShowAndHide();
}

// Loads a few of the new season's models per step. Returns true when all are loaded.
bool Scenery::LoadSeasonModels() {
  const WeatherManager::Season season = WeatherManager::Instance().GetCurrentSeason();
  // A season change during loading drops the partial list and starts again with the new season.
  if (season != m_season) {
    m_season = season;
    m_loadingModels.clear();
    m_isLoadingModels = true;
  }
  if (!m_isLoadingModels) return false;
  // The list's size is also the index of the next model. Ten models load as 4, 4 and 2, and the
  // third step returns true.
  for (size_t i = 0; i < kModelsPerStep && m_loadingModels.size() < m_land->models.size(); i++) {
    const std::string path = "Models/" + m_land->models[m_loadingModels.size()];
    // Winter falls back to the normal model where there is no snowy one.
    auto model = season == WeatherManager::eWinter ? Resources::LoadModel(path + "_Winter") : nullptr;
    // A null result is stored too, so that later models keep their index.
    m_loadingModels.push_back(model ? model : Resources::LoadModel(path));
  }
  m_isLoadingModels = m_loadingModels.size() < m_land->models.size();
  if (m_isLoadingModels) return false;
  m_models.swap(m_loadingModels);
  m_shownSeason = season;
  return true;
}

// Assigns a model and adds its extras: gulls fly in circles, and waterfalls emit spray.
void Scenery::SetUpModel(ModelRenderer& renderer, const std::shared_ptr<const ModelMesh>& model) {
  SceneObject& object = renderer.GetObject();
  if (model && model->anchors.contains("circles")) {
    // The renderer is disabled just below, so this is true only the first time. Later season
    // changes would otherwise add a second sequencer.
    if (renderer.IsEnabled()) AddFlying(object);
    renderer.SetEnabled(false);  // the MeshSequencer draws the bird
    return;
  }
  renderer.SetModel(model);
  // An object that already has children keeps them, so a season change does not add the spray
  // again.
  if (!model || !model->anchors.contains("spray") || object.GetChildCount()) return;
  for (const Vector3& position : model->anchors.at("spray"))
    if (SceneObject* effect = Scenes::Instantiate("Prefabs/Effects/Waterfall", &object))
      effect->SetLocalPosition(position);
}

void Scenery::AddFlying(SceneObject& object) {
  m_circling.emplace_back(&object);
  auto& sequencer = object.AddComponent<MeshSequencer>();
  sequencer.SetAnimationSet(m_wingBeats);
  sequencer.PlayAnimation(0, true);
  // Shadows of moving models lie at the height of their object, which is in the air here.
  for (ModelRenderer* renderer : object.GetComponentsInTree<ModelRenderer>()) renderer->m_CastsShadow = false;
}

// Gulls glide, and now and then beat their wings.
std::shared_ptr<const MeshSequenceAnimationSet> Scenery::LoadWingBeats() {
  enum Frame { eGlide, eUp, eDown };
  // Thirteen frames at 14 per second last about .93 seconds. The sequence starts and ends with a
  // glide, so the bird looks at rest between replays. The values are also the numbers in the model
  // names.
  constexpr Frame kFrames[] = {eGlide, eUp, eUp, eGlide, eDown, eDown, eGlide, eUp, eUp, eGlide, eDown, eDown, eGlide};
  auto layer = std::make_unique<MeshSequenceLayer>();
  for (const Frame frame : kFrames)
    layer->m_Frames.push_back(Resources::LoadModel("Models/gull_" + std::to_string(int(frame))));
  auto animation = std::make_unique<MeshSequenceAnimation>();
  animation->m_MeshSequenceLayers.push_back(std::move(layer));
  animation->m_FPS = 14;
  animation->m_LoopAnim = false;
  animation->m_RandomReplay = true;
  animation->m_RandomReplayMinDelay = 1.5f;
  animation->m_RandomReplayMaxDelay = 7;
  auto set = std::make_shared<MeshSequenceAnimationSet>();
  set->m_Animations.push_back(std::move(animation));
  return set;
}

void Scenery::Circle() {
  // A full circle takes 360 / 32 = 11.25 seconds.
  const Quaternion turn = fromEuler(0, kCirclingSpeed * Clock::GetDelta(), 0);
  // Normalising stops rounding errors from building up over many small turns.
  for (const Ref<SceneObject>& bird : m_circling)
    if (bird) bird->SetLocalRotation(glm::normalize(turn * bird->GetLocalRotation()));
}

void Scenery::ShowAndHide() {
  for (size_t i = 0; i < m_renderers.size(); i++) {
    if (!m_renderers[i]) continue;
    SceneObject& object = m_renderers[i]->GetObject();
    // Compares first, because a needless SetActive could count as a static change.
    if (const bool isShown = IsShown(i); isShown != object.IsActiveSelf()) object.SetActive(isShown);
  }
}

// ---- visibility ----

bool Scenery::UpdateBuiltCells() {
  GameWorld* world = GameWorld::GetInstance();
  if (!world) return false;
  const auto before = m_builtCells;
  // Built anew from all buildings, so cells of moved or removed ones become free without any
  // tracking.
  m_builtCells.reset();
  // Adding .01 keeps an edge at 4.995 in cell 5 instead of 4. The result may be kSide, since right
  // and high are exclusive ends; a building off the grid gives an empty loop.
  const auto cell = [](float position, float corner) { return std::clamp(int(position - corner + .01f), 0, kSide); };
  for (const Ref<Building>& building : world->GetAllBuildings()) {
    // A building hides plants only once it has been put down.
    if (!building || building->IsBeingDragged()) continue;
    const Vector3 middle = building->GetPosition();
    const Vector2 half = building->GetGridSize() * .5f;
    // A building 3 wide whose middle is 6.5 from the corner spans 5 to 8 and fills columns 5, 6
    // and 7.
    const int right = cell(middle.x + half.x, LandFile::kCorner.x), high = cell(middle.z + half.y, LandFile::kCorner.y);
    for (int row = cell(middle.z - half.y, LandFile::kCorner.y); row < high; row++)
      for (int column = cell(middle.x - half.x, LandFile::kCorner.x); column < right; column++)
        m_builtCells.set(size_t(row * kSide + column));
  }
  return m_builtCells != before;
}

bool Scenery::UpdateCoveredAreas() {
  bool hasChanged = false;
  for (size_t i = 0; i < m_coveredAreas.size(); i++) {
    const auto& patches = FogOfWar::GetAll();
    const bool isCovered = std::any_of(patches.begin(), patches.end(), [&](const FogOfWar* patch) {
      // Only full opacity counts: plants return as soon as the clouds begin to clear, and stay
      // visible until returning clouds are complete.
      return patch->GetOpacity() >= 1 && patch->GetObject().GetName() == m_land->lockedAreas[i].name;
    });
    hasChanged |= isCovered != m_coveredAreas[i];
    m_coveredAreas[i] = isCovered;
  }
  return hasChanged;
}

bool Scenery::IsShown(size_t index) const {
  const LandFile::SceneryItem& item = m_land->scenery[index];
  // The mask has one bit per season. For a season of value 2, a mask of 4 passes and a mask of 3
  // does not.
  if (!(item.seasons >> int(m_shownSeason) & 1)) return false;
  const auto& model = m_models[item.model];
  // A model 1.5 high at size .5 reaches .75 and is low; at size 1 it is not. A missing model does
  // not count as low.
  const bool isLow = model && model->high.y * item.size < kHiddenHeight;
  if (isLow && item.lockedArea >= 0 && m_coveredAreas[size_t(item.lockedArea)]) return false;
  // Rounds down instead of towards zero, so -.5 becomes -1 and is off the grid, not in cell 0.
  const Vector2 cell = glm::floor(Vector2(item.position.x, item.position.z) - LandFile::kCorner);
  if (cell.x < 0 || cell.y < 0 || cell.x >= kSide || cell.y >= kSide) return true;
  // The row comes from z and the column from x, in the same order as UpdateBuiltCells writes them.
  return !m_builtCells.test(size_t(int(cell.y) * kSide + int(cell.x)));
}
