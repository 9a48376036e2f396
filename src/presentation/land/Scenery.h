#pragma once
#include <bitset>
#include <memory>
#include <vector>

#include "engine/ground/LandFile.h"
#include "engine/objects/ComponentTypes.h"
#include "world/WeatherManager.h"

class ModelMesh;
class ModelRenderer;

// The plants, stones and birds that an island has from the start. Grass and flowers make way where something is built,
// low things are not drawn while thick clouds cover them, and winter puts snow on all.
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
  // What makes things disappear; true when it has changed.
  bool FindBuiltCells();
  bool FindClouds();
  bool IsShown(size_t thing) const;

  std::shared_ptr<const LandFile> m_land;
  std::vector<Ref<ModelRenderer>> m_renderers;  // one a thing
  std::vector<Ref<SceneObject>> m_circling;
  std::vector<std::shared_ptr<const ModelMesh>> m_models, m_coming;  // as shown, and for the next season
  WeatherManager::Season m_season = WeatherManager::eUnknown, m_shownSeason = WeatherManager::eUnknown;
  bool m_isDressing = false;
  std::bitset<size_t(kSide) * kSide> m_built;  // by unit cell
  std::vector<bool> m_covered;                 // by closed part
};
