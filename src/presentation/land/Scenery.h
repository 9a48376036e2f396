#pragma once
#include <bitset>
#include <memory>
#include <vector>

#include "engine/ground/LandFile.h"
#include "engine/objects/ComponentTypes.h"
#include "world/WeatherManager.h"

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

  void Make(const LandFile::Thing& thing);
  bool LoadLooks();
  void Dress(ModelRenderer& renderer, const std::shared_ptr<const ModelMesh>& model);
  void Circle();
  void ShowAndHide();
  // These update what hides scenery, and return true if it changed.
  bool FindBuiltCells();
  bool FindClouds();
  bool IsShown(size_t thing) const;

  std::shared_ptr<const LandFile> m_land;
  std::vector<Ref<ModelRenderer>> m_renderers;  // one per scenery item
  std::vector<Ref<SceneObject>> m_circling;
  std::vector<std::shared_ptr<const ModelMesh>> m_models, m_coming;  // current, and loading for the next season
  WeatherManager::Season m_season = WeatherManager::eUnknown, m_shownSeason = WeatherManager::eUnknown;
  bool m_isDressing = false;
  std::bitset<size_t(kSide) * kSide> m_built;  // by unit cell
  std::vector<bool> m_covered;                 // by fog of war region
};
