#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/base/StepTask.h"
#include "engine/ground/LandFile.h"
#include "engine/objects/SceneObject.h"
#include "presentation/effects/QuadBatch.h"
#include "presentation/land/DecalDatabase.h"
#include "world/Season.h"

class GameWorld;
class TexturePageLoader;

// Scatters ground decals such as flowers, shells and leaves for each season. They are batched into one mesh with the
// material of this object's first texture page. Child objects mark the regions for some kinds: an ellipse as wide as
// the marker's scale, within a height band of twice its y scale.
class DecalManager : public Component {
 public:
  struct Decal {
    // Flat decals face along `orientation`; upright ones stand on their lower edge. Both get a random rotation.
    Decal(Vector3 centre, Vector2 size, std::string_view texture, Vector3 orientation, bool vertical);
    void GenerateVerts(Vector3 orientation);  // picks a new random rotation

    Vector3 m_CentrePos;
    Vector2 m_size;  // half of width and height
    bool m_vertical;
    QuadBatch::Corners m_pos;
    QuadBatch::Uvs m_uvs;
  };

  static DecalManager* GetInstance();       // null where there is none
  void ReadSource(const SourceLine& line);  // land=Land/Island.land: its streams and paths stay clear
  void OnCreate() override;
  void OnStart() override;
  void OnStep() override;

  // Scatters the current season's decals over several frames.
  StepTask GenerateSeasonalDecals();
  void AddDecal(const Decal& decal);
  void ClearDecals();
  void UpdateDecalMeshData();
  const std::vector<Decal>& GetDecals() const { return m_Decals; }
  // A sprite's UV rectangle: left, bottom, width, height. All 0 for an unknown sprite.
  Vector4 GetUVRange(std::string_view billboardTextureName) const;

 private:
  bool IsReady();
  // Tries one random position for a decal of this kind. Returns false if it is unsuitable.
  bool TryPlace(const DecalDatabase::DecalData& kind, const SceneObject* marker, const GameWorld& world);
  bool IsPathOrStream(Vector3 position) const;
  static bool IsLevel(const DecalDatabase::DecalData& kind, Vector3 position, const GameWorld& world);

  std::shared_ptr<const LandFile> m_land;
  Ref<TexturePageLoader> m_TexturePages;
  bool m_Dirty = false;  // decals changed since the mesh was made
  std::shared_ptr<Mesh> m_Mesh;
  std::vector<Decal> m_Decals;
  Season m_Season = Season::eUnknown;  // of the current decals
  int m_DelayFrames = 5;               // until scattering begins
  StepTask m_Scattering;
};
