// A building's model, sound, animals and visitors.
#include <algorithm>
#include <cmath>

#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Seasons.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Resources.h"
#include "engine/navigation/Navigation.h"
#include "engine/objects/ObjectTemplate.h"
#include "engine/objects/Scenes.h"
#include "engine/sound/AudioSource.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/characters/AIManager.h"
#include "villagers/characters/AIVisitMarker.h"
#include "world/Building.h"
#include "world/PlotMarker.h"
#include "world/WeatherManager.h"

// Keeps what is seen and heard of a building in step with its state: plot marker, model, sound,
// animals and the spots where visitors stand. Model changes are requested through m_AssetsInvalid,
// which ProcessAssetsState also raises itself when placement, damage or season no longer fit the
// model. RefreshAssets then replaces the model: ChooseAsset picks the path and hands over an old
// scaffold, and PrepareAsset adjusts materials and colours. ProcessScaleAnimations afterwards
// grows the new model while the scaffold shrinks. Visitor spots are read from the model when
// needed and are dropped with it.
static constexpr Colour kRed{1, 0, 0, 1}, kOrange{1, 0.4f, 0, 1};

// ---- plot marker ----

std::shared_ptr<const ObjectTemplate> Building::LoadPlotMarkerAsset() {
  return Resources::LoadTemplate("Prefabs/3DUI/PlotMarker");
}

void Building::MakePlotMarker() {
  const auto source = LoadPlotMarkerAsset();
  // Leaves m_PlotMarker unset if the template cannot be loaded, so ShowPlotMarker tries again the
  // next time.
  if (!source) return;
  SceneObject& marker = Scenes::Instantiate(*source, &GetObject());
  marker.SetLocalPosition(GetPlotMarkerLocalOffset());
  m_PlotMarker = marker.GetComponent<PlotMarker>();
  if (m_PlotMarker) m_PlotMarker->SetOffset(GetPlotMarkerLocalOffset());
}

// Most buildings never show their marker, so it is created when it is first needed.
void Building::ShowPlotMarker(Colour colour) {
  if (!m_PlotMarker) MakePlotMarker();
  // Creation may have failed, and m_PlotMarkerVisible must not claim a marker that does not exist.
  if (!m_PlotMarker) return;
  m_PlotMarker->SetState(GetPosition(), m_GridSize, colour);
  m_PlotMarker->SetVisible(true);
  m_PlotMarkerVisible = true;
}

void Building::HidePlotMarker() {
  m_PlotMarkerVisible = false;
  if (m_PlotMarker) m_PlotMarker->SetVisible(false);
}

// One marker serves three purposes, in order of priority: the building's own drag, its selection,
// and a collision with another dragged building. The early returns keep a lower purpose from
// overwriting a higher one.
void Building::UpdatePlotMarkers() {
  if (IsBeingDragged()) {
    ShowPlotMarker(m_CurrentLocationValid ? GameConfig::COLOR_CONFIRM : kRed);
    return;
  }
  if (m_IsSelected && ShowPlotMarkerWhenSelected()) {
    ShowPlotMarker(GameConfig::COLOR_CONFIRM);
    return;
  }
  // Marks buildings that block the dragged one, and decorations that would be sold to make room for it.
  const Building* dragged = m_GameWorld->GetDraggingBuilding().Get();
  // An auto-sell building is marked even where the dragged one may stand, because it would be sold
  // there. Others are marked just when the spot is invalid. Without a dragged building this is
  // false, which also keeps the next line from using a null pointer.
  const bool canCollide = dragged && dragged != this && (m_AutoSell || !dragged->GetCurrentLocationValid());
  // The dragged building is asked about this one's footprint. Passing true makes the dragged
  // building count even if it is an auto-sell building itself.
  SetPlotMarkerCollidedWithObject(canCollide && dragged->CheckForGridCollision(GetPosition(), m_GridSize, true));
  // Clears a marker left from a drag or selection. Those cases show it without setting
  // m_PlotMarkerCollided, so the setter above sees no change and would leave it standing.
  if (m_PlotMarkerVisible && !m_PlotMarkerCollided) HidePlotMarker();
}

void Building::SetPlotMarkerCollidedWithObject(bool collided) {
  // Acts on changes alone, which makes it cheap to call in every step.
  if (collided == m_PlotMarkerCollided) return;
  m_PlotMarkerCollided = collided;
  // During its own drag the marker's colour tells whether the spot is valid, so the collision is
  // recorded but not drawn.
  if (IsBeingDragged()) return;
  if (collided)
    ShowPlotMarker(m_AutoSell ? kOrange : kRed);
  else
    HidePlotMarker();
}

// ---- model ----

// A new season changes every building's model. Limiting the reloads per frame keeps the frame rate steady.
static bool mayReloadForSeason() {
  constexpr int kReloadsPerFrame = 16;
  // Static, so the budget is shared by all buildings and not counted for each.
  static int64_t frame = -1;
  static int reloads = 0;
  if (frame != Clock::GetFrame()) {
    frame = Clock::GetFrame();
    reloads = 0;
  }
  // The first 16 calls in a frame see 0 to 15 and succeed. A refused building keeps its old
  // m_AssetsSeason and asks again in its next step, so 50 buildings are done after four frames:
  // 16, 16, 16 and 2.
  return reloads++ < kReloadsPerFrame;
}

void Building::ProcessAssetsState() {
  // Varies the height between 0.975 and 1.025. It scales the building's own object and not the
  // model, whose scale belongs to ProcessScaleAnimations.
  if (m_IsSelected && CanBeSelected()) GetObject().SetLocalScale({1, 1 + 0.025f * std::sin(5 * m_AnimationTimer), 1});
  m_AssetsInvalid |= m_PlacementConfirmed && m_UsingSilhouetteAsset;
  // Catches both directions, a building that was just destroyed and one that was just repaired.
  m_AssetsInvalid |= !m_IsInvicible && m_UsingDamagedAsset != m_IsDestroyed;
  // The budget is consulted last, so reloads that are due for other reasons, and first models with
  // an unknown season, do not use it up.
  if (!m_AssetsInvalid && m_AssetsSeason != WeatherManager::Instance().GetCurrentSeason())
    m_AssetsInvalid = m_AssetsSeason == WeatherManager::eUnknown || mayReloadForSeason();
  if (m_ContextMenuFrames > 0) m_ContextMenuFrames--;
  if (m_AssetsInvalid) RefreshAssets();
}

// The property for the current season, or else the one for all seasons.
std::string Building::GetSeasonalString(const std::string& name) const {
  const size_t season = size_t(WeatherManager::Instance().GetCurrentSeason());
  // A season outside the table of names yields no seasonal value, so the property without a suffix
  // is used.
  const std::string seasonal = season < kSeasonNames.size() ? GetDatabaseObjectString(name + kSeasonNames[season]) : "";
  return seasonal.empty() ? GetDatabaseObjectString(name) : seasonal;
}

// Does more than choose: it also moves the scaffold's state on. RefreshAssets therefore calls it
// once per reload, while m_RenderAsset still refers to the old model.
std::string Building::ChooseAsset() {
  std::string path;
  if (IsInBuildOrUpgradeState()) {
    // Read for the target level, as the scaffold belongs to what is being built and not to what
    // stood there before. If there is none, the seasonal model is used during the job.
    path = GetDatabaseObjectProperty("UnderConstructionAsset", m_BuildTargetLevel).AsText();
    if (!path.empty()) {
      m_UsingUnderConstructionAsset = true;
      // A scaffold from an earlier job may still be shrinking; it goes at once so that two do not
      // overlap.
      if (m_UnderConstructionAssetToRemove) m_UnderConstructionAssetToRemove->Destroy();
    }
  } else {
    if (m_UsingUnderConstructionAsset) {  // the scaffold shrinks while the new model grows
      // Handing the old model over here is what spares it in RefreshAssets, which destroys any
      // other old model.
      m_UnderConstructionAssetToRemove = m_RenderAsset;
      m_ScaleInModifier = 0;
    }
    m_UsingUnderConstructionAsset = false;
  }
  // The damaged model takes precedence over a scaffold. Without one the ordinary model stays, and
  // PrepareAsset darkens it.
  if (const std::string damaged = m_IsDestroyed ? GetDatabaseObjectString("DamagedPrefab") : ""; !damaged.empty())
    path = damaged;
  return path.empty() ? GetSeasonalString("AssetPrefab") : path;
}

void Building::RefreshAssets() {
  // These positions came from the old model.
  m_AIVisitMarkersFree.clear();
  SaveDataDirty();
  // PrepareAsset sets this again if a model is loaded. Were it left set after a failed load,
  // ProcessAssetsState would ask for a reload in each step once the placement is confirmed.
  m_UsingSilhouetteAsset = false;
  const std::string path = ChooseAsset();
  if (m_RenderAsset && m_RenderAsset != m_UnderConstructionAssetToRemove) m_RenderAsset->Destroy();
  m_RenderAsset = {};
  m_RenderAssetEnabled = false;
  // Recorded even if no model can be loaded, so that the season check does not keep asking for
  // one.
  m_AssetsSeason = WeatherManager::Instance().GetCurrentSeason();
  // Must be set before PrepareAsset, which decides by it whether to darken the model.
  m_UsingDamagedAsset = m_IsDestroyed;

  if (const auto source = path.empty() ? nullptr : Resources::LoadTemplate(path)) {
    SceneObject& asset = Scenes::Instantiate(*source, &GetObject());
    m_RenderAsset = &asset;
    m_RenderAssetEnabled = true;
    // The template's own scale is the base for the grow and pop animations, so it is read before
    // either of them changes it.
    m_AssetDefaultScale = asset.GetLocalScale();
    asset.SetLocalPosition(Vector3(0));
    // The new model knows nothing of the turn that the old one had.
    SetAssetRotation(m_AssetRotationY);
    PrepareAsset(asset);
  }
  // Cleared even without a model, so a failed load is not repeated in every step. It comes before
  // the hook, so a subclass can request another reload there.
  m_AssetsInvalid = false;
  OnAssetsReloaded();
}

void Building::PrepareAsset(SceneObject& asset) {
  constexpr Colour kSilhouette{0.2f, 0.1f, 0.1f, 1}, kCharred{0.3f, 0.2f, 0.2f, 1};
  m_UsingSilhouetteAsset = !m_PlacementConfirmed;
  // A separate model for the damaged state has its own colours.
  const bool isCharred = m_UsingDamagedAsset && GetDatabaseObjectString("DamagedPrefab").empty();
  const std::string materialPath = GetSeasonalString("Material");
  const auto material = materialPath.empty() ? nullptr : Resources::LoadMaterial(materialPath);
  for (Renderer* renderer : asset.GetComponentsInTree<Renderer>()) {
    const auto& current = renderer->GetSharedMaterial();
    // The seasonal material replaces those whose name starts with "Mat_Build". It is assigned
    // before the tint below, which has to act on the final material.
    if (material && current && current->m_Name.starts_with("Mat_Build")) renderer->SetSharedMaterial(material);
    if (renderer->GetObject().GetName().find("Shadow") != std::string::npos)
      renderer->SetSharedMaterial(Resources::LoadMaterial("BuildingMaterials/Mat_ShadowPlane"));
    // The colour goes to the renderer's own material, because the shared one may be in use by
    // other models. For a building that is both unplaced and destroyed, the silhouette colour
    // wins.
    if (m_UsingSilhouetteAsset || isCharred)
      if (Material* own = renderer->GetOwnMaterial()) own->m_Colour = m_UsingSilhouetteAsset ? kSilhouette : kCharred;
  }
  for (NavObstacle* obstacle : asset.GetComponentsInTree<NavObstacle>()) obstacle->m_Carve = true;
}

void Building::SetAssetRotation(float y) {
  // Kept even while there is no model, since RefreshAssets applies it to the next one.
  m_AssetRotationY = y;
  if (m_RenderAsset) m_RenderAsset->SetLocalRotation(fromEuler(0, y, 0));
}

void Building::ShowRanderAsset(bool show) {
  if (show == m_RenderAssetEnabled) return;
  // RefreshAssets sets this to true with a new model, so hiding does not outlast a reload.
  m_RenderAssetEnabled = show;
  if (m_RenderAsset) m_RenderAsset->SetActive(show);
}

void Building::OnDisableAllRenderEvent() {
  if (!m_RenderAsset) return;
  for (Renderer* renderer : m_RenderAsset->GetComponentsInTree<Renderer>()) renderer->SetEnabled(false);
}

void Building::SetLayerRecursively(SceneObject* object, int newLayer) {
  if (object) object->SetLayer(newLayer, true);
}

void Building::ProcessScaleAnimations() {
  if (SceneObject* scaffold = m_UnderConstructionAssetToRemove.Get()) {
    // Shrinks by a tenth per step, whatever the frame time. The scale approaches 0 without
    // reaching it, hence the threshold: from a scale of 1 on all axes it takes 49 steps.
    const Vector3 scale = scaffold->GetLocalScale() * 0.9f;
    if (distance(scale, Vector3(0)) < 0.01f)
      scaffold->Destroy();
    else
      scaffold->SetLocalScale(scale);
  }
  // Growing and popping write the same scale, so a pop waits until growth is done. At 6 per
  // second, growth takes about a sixth of a second.
  if (m_ScaleInModifier < 1) {
    m_ScaleInModifier += 6 * Clock::GetDelta();
    if (m_RenderAsset) m_RenderAsset->SetLocalScale(m_AssetDefaultScale * m_ScaleInModifier);
  } else if (m_ScalePopModifier > 0) {
    // The 0.15 set by TriggerScalePop fades in under a tenth of a second. Stopping at exactly 0
    // makes the last step restore the default scale.
    m_ScalePopModifier = std::max(m_ScalePopModifier - 2 * Clock::GetDelta(), 0.f);
    if (m_RenderAsset) m_RenderAsset->SetLocalScale(m_AssetDefaultScale * Vector3(1, 1 + m_ScalePopModifier, 1));
  }
}

void Building::TriggerPlacementVFX() {
  const bool isWinter = WeatherManager::Instance().GetCurrentSeason() == WeatherManager::eWinter;
  if (SceneObject* effect =
          Scenes::Instantiate(isWinter ? m_PlacementVFXWinter : m_PlacementVFX, GetPosition(), identityRotation()))
    effect->SetLocalScale(Vector3(m_GridSize.x * 0.25f));
}

// ---- sound ----

void Building::SetIdleAudio(const std::string& name) {
  // Properties are read again at each change of level, and an unchanged name must not restart the
  // sound.
  if (name == m_IdleAudio) return;
  m_IdleAudio = name;
  if (m_AudioSourceGO) m_AudioSourceGO->Destroy();
  const auto clip = Resources::LoadSound("Audio/" + name);
  const auto source = Resources::LoadTemplate("Prefabs/Audio/3DAudio");
  Kiv::Debug::Assert(clip || name.empty(), "There is no sound ", name);
  if (!clip || !source) return;
  SceneObject& sound = Scenes::Instantiate(*source, &GetObject());
  sound.SetLocalPosition(Vector3(0));
  m_AudioSourceGO = &sound;
  m_AudioSource = sound.GetComponent<AudioSource>();
  if (m_AudioSource) m_AudioSource->SetClip(clip);
}

// ---- animals ----

void Building::ProcessAnimals() {
  if (IsBeingDragged()) {
    DespawnAllAnimals();
    return;
  }
  // Corrects the number by one animal per step, so three missing animals appear over three steps.
  const int count = int(m_ChildAnimals.size());
  AIManager& animals = m_GameWorld->GetAIManager();
  if (count < m_DesiredChildAnimalCount) {
    m_ChildAnimals.push_back(animals.SpawnAnimal(m_ChildAnimalID, this));
  } else if (count > m_DesiredChildAnimalCount) {
    // The oldest animal goes first. Erasing it shifts the others down by one, which can give them
    // another position in GetAnimalAIPos.
    animals.DespawnCharacter(m_ChildAnimals.front());
    m_ChildAnimals.erase(m_ChildAnimals.begin());
  }
}

void Building::DespawnAllAnimals() {
  // Asks for the world instance instead of relying on m_GameWorld, and copes with there being
  // none; the list is emptied either way.
  if (GameWorld* world = GameWorld::GetInstance())
    for (const Ref<AICharacter>& animal : m_ChildAnimals) world->GetAIManager().DespawnCharacter(animal);
  m_ChildAnimals.clear();
}

Vector3 Building::GetAnimalAIPos(const AICharacter& animal) const {
  std::vector<Vector3> positions;  // positions inside the fence, if the model marks any
  if (const SceneObject* body = m_RenderAsset ? m_RenderAsset->FindChild("Body") : nullptr)
    for (const SceneObject* marker : body->GetChildren())
      if (marker->GetName() == "animal") positions.push_back(marker->GetPosition());
  const size_t number =
      size_t(std::find(m_ChildAnimals.begin(), m_ChildAnimals.end(), &animal) - m_ChildAnimals.begin());
  // With three marked positions, animals 3 and 4 share those of 0 and 1. An animal that is not in
  // the list gets the list's size as its number, which the remainder also brings into range.
  const Vector3 middle = positions.empty() ? GetPosition() : positions[number % positions.size()];
  const Vector2 reach = m_GridSize * 0.1f;
  return middle + Vector3{Random::Range(-reach.x, reach.x), 0, Random::Range(-reach.y, reach.y)};
}

// ---- villagers ----

bool Building::IsWithinReach(Vector3 position) const {
  // The factor 0.6 exceeds half the diagonal, so the corners are within reach: a 6 by 8 footprint
  // has a diagonal of 10, a reach of 6 and corners at 5. The minimum of 2.5 serves small
  // buildings, such as 2 by 2 with about 1.7.
  const float reach = std::max(0.6f * distance(m_GridSize, Vector2(0)), 2.5f);
  return horizontalDistance(position, GetPosition()) < reach;
}

bool Building::IsCharacterAtBuilding(const AICharacter& character) const {
  return IsWithinReach(character.GetObject().GetPosition());
}

Vector3 Building::GetLocationForAIToVisit() {
  // The list is empty at first, after a reload and when all positions are handed out. Refilling it
  // starts a new shuffled round, so a marker is not reused before the others have had their turn.
  if (m_AIVisitMarkersFree.empty()) CollectVisitMarkers();
  if (!m_AIVisitMarkersFree.empty()) {
    const Vector3 position = m_AIVisitMarkersFree.front();
    m_AIVisitMarkersFree.erase(m_AIVisitMarkersFree.begin());
    return GameWorld::PutOnTerrain(position);
  }
  // Without markers, a random point on the edge of the footprint: half of all visits go to the +z side, none to -z.
  const Vector3 middle = GetPosition();
  const float x = m_GridSize.x / 2, z = m_GridSize.y / 2;
  switch (Random::Range(1, 5)) {
    case 1:
      return middle + Vector3(x, 0, Random::Range(-z, z));
    case 2:
      return middle + Vector3(-x, 0, Random::Range(-z, z));
    default:
      return middle + Vector3(Random::Range(-x, x), 0, z);
  }
}

void Building::CollectVisitMarkers() {
  // Leaves the list empty, and the caller then falls back to the edge of the footprint.
  if (!m_RenderAsset) return;
  for (const AIVisitMarker* marker : m_RenderAsset->GetComponentsInTree<AIVisitMarker>())
    m_AIVisitMarkersFree.push_back(marker->GetObject().GetPosition());
  const int count = int(m_AIVisitMarkersFree.size());
  // Swaps each entry with a randomly chosen one. A single marker draws from 0 to 0, and without
  // markers the loop does not run, so the range is never negative.
  for (Vector3& position : m_AIVisitMarkersFree)
    std::swap(position, m_AIVisitMarkersFree[size_t(Random::Range(0, count - 1))]);
}
