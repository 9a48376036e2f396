#pragma once
#include <map>

#include "Island.h"
#include "NavMeshBaker.h"
#include "engine/base/Noise.h"
#include "engine/base/SourceLines.h"

// Grows the scenery of an island from its source (content/land/Island.scenery explains the form). The ground map has to
// be painted first. Throws SourceError.
class Scenery {
 public:
  Scenery(const Island& island, const GroundMap& map) : m_island(island), m_map(map) {}
  void KeepFree(Vector2 place, float radius) { m_taken.push_back({place, radius}); }
  void Grow(const std::string& sourceFile);

  const std::vector<LandFile::Thing>& GetThings() const { return m_things; }
  const std::vector<std::string>& GetModels() const { return m_models; }
  const std::vector<Stump>& GetStumps() const { return m_stumps; }

  void Put(const std::string& kind, int look, Vector3 place, float yaw, float size);

 private:
  struct Kind {
    int looks = 1;
    float stem = 0;  // radius that walkers go round
    bool isStone = false;
  };
  struct Taken {
    Vector2 middle;
    float half;
  };
  void ReadLine(const SourceLine& line, RandomSequence& random);
  void Scatter(const SourceLine& line, RandomSequence& random);
  void SowLawn(const SourceLine& line, RandomSequence& random);
  void Place(const std::string& kind, Vector3 place, float size, RandomSequence& random);
  const Kind& FindKind(const std::string& name, const SourceLine& line) const;
  std::vector<std::string> ReadKinds(const std::string& list, const SourceLine& line) const;

  int FindClouds(Vector2 place) const;
  bool IsFree(Vector2 place, float radius) const;
  bool IsLevel(Vector2 place, float radius) const;
  bool IsOnGround(Vector2 place, float radius) const;
  bool IsOnWayOrStream(Vector2 place, float way, float stream) const;

  const Island& m_island;
  const GroundMap& m_map;
  std::map<std::string, Kind> m_kinds;
  std::vector<Taken> m_taken;
  std::vector<std::string> m_models;
  std::vector<LandFile::Thing> m_things;
  std::vector<Stump> m_stumps;
  uint32_t m_seasons = LandFile::kAllSeasons;  // of the line that is read
};
