// A character's model and its animations.
#include <algorithm>
#include <array>
#include <unordered_map>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Seasons.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Resources.h"
#include "engine/objects/ObjectTemplate.h"
#include "engine/objects/Scenes.h"
#include "presentation/characters/MeshSequence.h"
#include "presentation/characters/MeshSequencer.h"
#include "presentation/characters/SkinnedCharacterAnimation.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/characters/CharacterDatabase.h"
#include "villagers/states/CharacterStateMachine.h"
#include "world/WeatherManager.h"

// ---- the model ----

// Allows one model change per frame, so that a new season does not stall the game.
static bool mayChangeModelForSeason() {
  // One frame number is shared by all characters, so the first to ask in a frame gets the change
  // and the others ask again in a later frame.
  static int64_t s_lastFrame = -1;
  if (s_lastFrame == Clock::GetFrame()) return false;
  s_lastFrame = Clock::GetFrame();
  return true;
}

// The order of the tests matters, because mayChangeModelForSeason uses up the frame's single
// permission when it says yes. It is asked last, and only by a character whose season is out of
// date. An invalid model skips the limit and is replaced without waiting.
bool AICharacter::NeedsNewModel() const {
  if (m_AssetsInvalid) return true;
  return m_AssetsSeason != WeatherManager::Instance().GetCurrentSeason() && mayChangeModelForSeason();
}

// Removes the old model first, then builds one from the table entry for the current season. The
// flag and the season that NeedsNewModel compares are updated only at the end, so a character that
// leaves early because of missing data or a missing template still counts as needing a model.
void AICharacter::RefreshAssets() {
  if (m_RenderAsset) m_RenderAsset->Destroy();
  ShowShadow(!m_InsideBuilding);
  if (m_InsideBuilding) return;  // the model is built when the character comes out
  // The old components went with the old model. If a step below returns early, both stay empty and
  // the play methods do nothing.
  m_MeshSequenceAnimation = {};
  m_SkinnedAnimation = {};

  m_CharacterDatabaseObject = CharacterDatabase::Instance().GetCharacterObject(m_DatabaseID);
  if (m_CharacterDatabaseObject.IsMissing()) {
    logError("Missing data for " + m_DatabaseID);
    return;
  }
  // A speed that the table leaves out keeps its present value.
  m_WalkSpeed = m_CharacterDatabaseObject["WalkSpeed"].AsFloat(m_WalkSpeed);
  m_RunSpeed = m_CharacterDatabaseObject["RunSpeed"].AsFloat(m_RunSpeed);

  const auto model = Resources::LoadTemplate(GetSeasonalString("AssetPrefab"));
  if (!model) return;
  SceneObject& asset = Scenes::Instantiate(*model, &GetObject());
  asset.SetLocalPosition(Vector3(0));
  asset.SetLocalRotation(identityRotation());
  m_RenderAsset = &asset;
  m_MeshSequenceAnimation = asset.GetComponent<MeshSequencer>();
  m_SkinnedAnimation = asset.GetComponent<SkinnedCharacterAnimation>();
  if (m_CharacterDatabaseObject.Has("Animations"))
    SetUpAnimations(m_MeshSequenceAnimation.Get(), m_CharacterDatabaseObject["Animations"]);

  // The material is optional. The sequencer gets it as well as the renderers, because it has a
  // material setting of its own.
  if (const std::string path = GetSeasonalString("Material"); !path.empty())
    if (const auto material = Resources::LoadMaterial(path)) {
      for (Renderer* renderer : asset.GetComponentsInTree<Renderer>()) renderer->SetSharedMaterial(material);
      if (m_MeshSequenceAnimation) m_MeshSequenceAnimation->SetMaterial(material);
    }
  HidePropBones();
  // Lets PlayIdleAnimation choose an animation for the new model at once instead of waiting for
  // one to finish.
  m_AnimationIsReplaceable = true;
  m_AssetsInvalid = false;
  m_AssetsSeason = WeatherManager::Instance().GetCurrentSeason();
}

std::string AICharacter::GetSeasonalString(const std::string& name) const {
  return GetSeasonalString(m_CharacterDatabaseObject, name, WeatherManager::Instance().GetCurrentSeason());
}

// Looks for the name with the season's name appended and falls back to the plain name. If the
// season's name is Winter, "Material" is first read as "MaterialWinter", and "Material" is used
// when that is missing or empty. A season outside the list of names goes straight to the plain
// entry.
std::string AICharacter::GetSeasonalString(const Json& look, const std::string& name, Season season) {
  const std::string seasonal =
      size_t(season) < kSeasonNames.size() ? look[name + kSeasonNames[size_t(season)]].AsText() : "";
  return seasonal.empty() ? look[name].AsText() : seasonal;
}

// Each held prop is attached to a bone of its own.
static constexpr const char* s_PropBoneNames[] = {"BucketBone02",   "BucketBone", "CrateBone",
                                                  "FishingrodBone", "HammerBone", "LogBone",
                                                  "OarBone",        "ScytheBone", "SpadeBone"};

void AICharacter::HidePropBones() {
  if (m_RenderAsset) HidePropBones(*m_RenderAsset);
}

// A bone scaled to zero shrinks whatever is attached to it to nothing. Bones that a model lacks
// are skipped, so the same list serves all models.
void AICharacter::HidePropBones(const SceneObject& model) {
  for (const char* name : s_PropBoneNames)
    if (SceneObject* bone = model.FindRecursive(name)) bone->SetLocalScale(Vector3(0));
}

// ---- mesh sequences ----

// Pads the number with zeros to as many digits as the pattern has: 1 with "00" gives "01".
static std::string writeNumber(int number, const std::string& pattern) {
  std::string text = std::to_string(number);
  const size_t digits = size_t(std::count(pattern.begin(), pattern.end(), '0'));
  // A number with more digits than the pattern is kept whole: 100 with "00" stays "100".
  if (text.size() < digits) text.insert(0, digits - text.size(), '0');
  return text;
}

// Frame files count from 1, so path "Walk", 3 frames and pattern "00" load Walk01, Walk02 and
// Walk03. The list gets one entry for each number, which keeps positions in step with frame
// numbers.
static std::unique_ptr<MeshSequenceLayer> readLayer(const std::string& name, const std::string& path, int frames,
                                                    const std::string& pattern) {
  auto layer = std::make_unique<MeshSequenceLayer>(MeshSequenceLayer{name, path, frames, {}});
  for (int i = 1; i <= frames; i++) layer->m_Frames.push_back(Resources::LoadModel(path + writeNumber(i, pattern)));
  return layer;
}

// Returns null for an entry without an id, frames or layers. Optional settings that are missing
// keep the defaults of the animation type.
static std::unique_ptr<MeshSequenceAnimation> readAnimation(const Json& data) {
  const int frames = data["NumFrames"].AsInt();
  const Json& layers = data["layers"];
  if (!data.Has("Id") || frames <= 0 || !layers.IsArray() || layers.Size() == 0) return nullptr;
  auto animation = std::make_unique<MeshSequenceAnimation>();
  animation->m_Name = data["Id"].AsText();
  animation->m_FPS = data["Fps"].AsFloat(animation->m_FPS);
  animation->m_LoopAnim = data["LoopAnim"].AsBool(animation->m_LoopAnim);
  animation->m_RandomStart = data["RandomStart"].AsBool();
  animation->m_RandomReplay = data["RandomReplay"].AsBool();
  animation->m_RandomReplayMinDelay = data["RandomReplayMinDelay"].AsFloat(animation->m_RandomReplayMinDelay);
  animation->m_RandomReplayMaxDelay = data["RandomReplayMaxDelay"].AsFloat(animation->m_RandomReplayMaxDelay);
  const std::string pattern = data["NumberFormat"].AsText("00");
  for (size_t i = 0; i < layers.Size(); i++)
    animation->m_MeshSequenceLayers.push_back(
        readLayer(animation->m_Name + std::to_string(i), layers[i].AsText(), frames, pattern));
  return animation;
}

// The level is part of the cache key: level 2 of "Goat" is kept as "2Goat", apart from level 1.
void AICharacter::SetUpAnimations(MeshSequencer* sequencer, const Json& data) {
  SetUpMeshSequencerAnimations(sequencer, data, std::to_string(m_Level) + m_DatabaseID);
}

// Characters with the same cache id share one animation set, so its frames are loaded once. The
// first call for an id decides the contents, and later calls ignore their data. An empty id builds
// a new set each time.
void AICharacter::SetUpMeshSequencerAnimations(MeshSequencer* sequencer, const Json& data, const std::string& cacheID) {
  static std::unordered_map<std::string, std::shared_ptr<const MeshSequenceAnimationSet>> s_AnimationsCache;
  if (!sequencer || data.IsMissing()) return;
  auto& kept = s_AnimationsCache[cacheID];
  if (!kept || cacheID.empty()) {
    auto set = std::make_shared<MeshSequenceAnimationSet>();
    // An entry that readAnimation rejects is stored as a null pointer, so code that walks the set
    // has to expect one.
    for (auto& [name, animation] : data.Members()) set->m_Animations.push_back(readAnimation(animation));
    kept = std::move(set);
  }
  sequencer->SetAnimationSet(kept);
}

// ---- playing animations ----

void AICharacter::PlayAnimation(AnimationID id, bool restart) {
  // Notes the request for PlayWorkAnimation, which lets a building animation finish before it
  // picks the next. Clearing the flag makes PlayIdleAnimation wait as well. PlayAnimationByName
  // changes neither.
  m_RequestedAnimation = id;
  m_AnimationIsReplaceable = false;
  PlayAnimationByName(AnimationMappings::GetAnimationName(id), restart);
}

void AICharacter::PlayAnimationByName(std::string_view anim, bool restart) {
  // Animations are requested every frame, so one that is already playing is not restarted.
  if (MeshSequencer* sequence = m_MeshSequenceAnimation.Get())
    sequence->PlayAnimation(anim,
                            restart && (sequence->IsAnimationFinished() || sequence->GetCurrentAnimation() != anim));
  // The skinned component gets the caller's flag unchanged; the test above concerns mesh sequences
  // only.
  if (m_SkinnedAnimation) m_SkinnedAnimation->PlayAnimation(anim, restart);
}

// Without any animation component the answer is true, so that code waiting for the end of an
// animation is not held up forever.
bool AICharacter::IsAnimationFinished() const {
  if (m_MeshSequenceAnimation) return m_MeshSequenceAnimation->IsAnimationFinished();
  return !m_SkinnedAnimation || m_SkinnedAnimation->IsAnimationFinished();
}

bool AICharacter::HasAnimation(std::string_view anim) const {
  if (m_MeshSequenceAnimation) return m_MeshSequenceAnimation->HasAnimation(anim);
  return m_SkinnedAnimation && m_SkinnedAnimation->HasAnimation(anim);
}

std::string AICharacter::GetCurrentAnimation() const {
  return m_MeshSequenceAnimation ? m_MeshSequenceAnimation->GetCurrentAnimation() : "";
}

// -1 means that the character has no mesh sequence.
int AICharacter::GetCurrentAnimationIndex() const {
  return m_MeshSequenceAnimation ? m_MeshSequenceAnimation->GetCurrentAnimationIndex() : -1;
}

void AICharacter::SetCurrentAnimationIndex(int index) {
  if (m_MeshSequenceAnimation) m_MeshSequenceAnimation->SetAnimationByIndex(index);
}

int AICharacter::GetCurrentAnimationFrame() const {
  return m_MeshSequenceAnimation ? m_MeshSequenceAnimation->GetCurrentAnimationFrame() : 0;
}

float AICharacter::GetAnimationSpeed() const {
  if (m_MeshSequenceAnimation) return m_MeshSequenceAnimation->GetSpeedModifier();
  return m_SkinnedAnimation ? m_SkinnedAnimation->GetSpeedModifier() : 1;
}

void AICharacter::SetAnimationSpeed(float speed) {
  if (m_MeshSequenceAnimation) m_MeshSequenceAnimation->SetSpeedModifier(speed);
  if (m_SkinnedAnimation) m_SkinnedAnimation->SetSpeedModifier(speed);
}

// Only skinned models carry a mapping; a character with mesh sequences alone gives Invalid.
AnimationMappings::AnimationID AICharacter::GetCurrentAnimationMapping() const {
  const auto* remap = m_SkinnedAnimation ? m_SkinnedAnimation->GetCurrentRemap() : nullptr;
  return remap ? remap->m_RemapID : AnimationMappings::Invalid;
}
