#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/base/StepTask.h"
#include "engine/ground/LandFile.h"
#include "engine/objects/ComponentTypes.h"
#include "presentation/effects/QuadBatch.h"
#include "presentation/land/DecalDatabase.h"
#include "world/WeatherManager.h"

class GameWorld;
class TexturePageLoader;

// Flowers, shells and fallen leaves on the island's ground. Each season scatters its own anew; all of them are one mesh
// with one material, that of the first texture page on this object. Children of this object mark the places at which
// some kinds lie: an ellipse as wide as the marker's scale, in a band of heights of twice its y.
class DecalManager : public Component {
 public:
  struct Decal {
    // Lying ones face along `orientation`, upright ones stand on their lower edge; both are turned at random.
    Decal(Vector3 centre, Vector2 size, std::string_view texture, Vector3 orientation, bool vertical);
    void GenerateVerts(Vector3 orientation);  // turns it anew

    Vector3 m_CentrePos;
    Vector2 m_size;  // half of width and height
    bool m_vertical;
    QuadBatch::Corners m_pos;
    QuadBatch::Uvs m_uvs;
  };

  static DecalManager* GetInstance();       // null where there is none
  void ReadSource(const SourceLine& line);  // land=Land/Island.land: nothing lies in its brooks and on its paths
  void OnCreate() override;
  void OnStart() override;
  void OnStep() override;

  // Scatters what the current season asks for, a share a frame.
  StepTask GenerateSeasonalDecals();
  void AddDecal(const Decal& decal);
  void ClearDecals();
  void UpdateDecalMeshData();
  const std::vector<Decal>& GetDecals() const { return m_Decals; }
  // Where a picture lies: left, bottom, width, height. All 0 for one that is on no page.
  Vector4 GetUVRange(std::string_view billboardTextureName) const;

 private:
  bool IsReady();
  // A place for one of this kind; false when the first one that came up does not suit it.
  bool TryPlace(const DecalDatabase::DecalData& kind, const SceneObject* marker, const GameWorld& world);
  bool IsBare(Vector3 place) const;
  static bool IsLevel(const DecalDatabase::DecalData& kind, Vector3 place, const GameWorld& world);

  std::shared_ptr<const LandFile> m_land;
  Ref<TexturePageLoader> m_TexturePages;
  bool m_Dirty = false;  // decals changed since the mesh was made
  std::shared_ptr<Mesh> m_Mesh;
  std::vector<Decal> m_Decals;
  WeatherManager::Season m_Season = WeatherManager::eUnknown;  // to which they belong
  int m_DelayFrames = 5;                                       // until scattering begins
  StepTask m_Scattering;
};
