#pragma once
#include <bitset>
#include <memory>
#include <vector>

#include "engine/ground/LandFile.h"
#include "engine/objects/SceneObject.h"
#include "world/Season.h"

class MeshSequenceAnimationSet;
class ModelMesh;
class ModelRenderer;

// The island's decorative plants, stones and birds. Grass and flowers are hidden under buildings, low models are hidden
// under the fog of war, and winter swaps in snowy models.
class Scenery : public Component {
 public:
  void ReadSource(const SourceLine& line);  // land=Land/Island.land
  void OnStep() override;

 private:
  static constexpr int kSide = int(LandFile::kSide);

  void AddItem(const LandFile::SceneryItem& item);
  bool LoadSeasonModels();
  void SetUpModel(ModelRenderer& renderer, const std::shared_ptr<const ModelMesh>& model);
  void AddFlying(SceneObject& object);
  static std::shared_ptr<const MeshSequenceAnimationSet> LoadWingBeats();
  void Circle();
  void ShowAndHide();
  // These update what hides scenery, and return true if it changed.
  bool UpdateBuiltCells();
  bool UpdateCoveredAreas();
  bool IsShown(size_t item) const;

  std::shared_ptr<const LandFile> m_land;
  std::vector<Ref<ModelRenderer>> m_renderers;  // one per scenery item
  std::vector<Ref<SceneObject>> m_circling;     // gulls
  std::shared_ptr<const MeshSequenceAnimationSet> m_wingBeats;
  std::vector<std::shared_ptr<const ModelMesh>> m_models, m_loadingModels;  // current, and loading for the next season
  Season m_season = Season::eUnknown, m_shownSeason = Season::eUnknown;
  bool m_isLoadingModels = false;
  std::bitset<size_t(kSide) * kSide> m_builtCells;  // by unit cell
  std::vector<bool> m_coveredAreas;                 // by fog of war region
};
