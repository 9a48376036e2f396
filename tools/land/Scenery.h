/*
 * Collects scenery from code and from source files into three lists that belong together: items
 * name their model by its index in the model list, and obstacles follow from the kinds that have a
 * stem. Areas to keep clear must be reserved before Read, because scattering only looks at what is
 * occupied at that moment.
 */
#pragma once
#include <map>

#include "Island.h"
#include "NavMeshBaker.h"
#include "engine/base/Noise.h"
#include "engine/base/SourceLines.h"

// Places the island's scenery. The head of content/land/Island.scenery explains the format. Throws SourceError.
class Scenery {
 public:
  Scenery(const Island& island, const GroundMap& map) : m_island(island), m_map(map) {}
  // The radius is half the side of a square, not that of a circle.
  void Reserve(Vector2 position, float radius) { m_occupied.push_back({position, radius}); }
  void Read(const std::string& sourceFile);

  const std::vector<LandFile::SceneryItem>& GetItems() const { return m_items; }
  const std::vector<std::string>& GetModels() const { return m_models; }
  const std::vector<RoundObstacle>& GetObstacles() const { return m_obstacles; }

  // Does not test or block the position. An undeclared kind gets a default entry, which has no
  // stem and so no obstacle.
  void Put(const std::string& kind, int look, Vector3 position, float yaw, float size);

 private:
  struct SceneryKind {
    // Scattering draws a look from 0 to looks - 1, which becomes the end of the model's name.
    int looks = 1;
    float stem = 0;  // radius of the obstacle for walkers, units
    bool isStone = false;
  };
  struct OccupiedArea {
    Vector2 middle;
    float half;
  };
  void ReadLine(const SourceLine& line, RandomSequence& random);
  void Scatter(const SourceLine& line, RandomSequence& random);
  void ScatterLawn(const SourceLine& line, RandomSequence& random);
  void Place(const std::string& kind, Vector3 position, float size, RandomSequence& random);
  const SceneryKind& FindKind(const std::string& name, const SourceLine& line) const;
  std::vector<std::string> ReadKinds(const std::string& list, const SourceLine& line) const;

  int FindClouds(Vector2 position) const;
  bool IsFree(Vector2 position, float radius) const;
  bool IsLevel(Vector2 position, float radius) const;
  bool IsOnGround(Vector2 position, float radius) const;
  bool IsOnPathOrStream(Vector2 position, float maxPath, float maxStream) const;

  // Both are held by reference and must outlive this object.
  const Island& m_island;
  const GroundMap& m_map;
  std::map<std::string, SceneryKind> m_kinds;
  std::vector<OccupiedArea> m_occupied;
  // Names are only appended, in order of first use, so the numbers in earlier items stay valid.
  std::vector<std::string> m_models;
  std::vector<LandFile::SceneryItem> m_items;
  std::vector<RoundObstacle> m_obstacles;
  uint32_t m_seasons = LandFile::kAllSeasons;  // of the current line
};
