#pragma once
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "Sculptor.h"

class RecipeReader;

// What a line of a recipe gives to its shape. Values are worked out when they are asked for, since some are left to
// chance.
class Arguments {
 public:
  Arguments(RecipeReader& reader, const SourceLine& line) : m_reader(reader), m_line(line) {}

  std::string m_Name;          // the colour; of a mark or a bone its name
  Vector3 m_At{0}, m_Size{1};  // middle of the base; for bars the two ends
  Vector3 GetHalf() const { return m_Size * .5f; }
  Vector3 GetMiddle() const { return m_At + Vector3(0, m_Size.y * .5f, 0); }

  bool Has(std::string_view key) const { return m_line.Find(key); }
  std::string Text(std::string_view key, const std::string& otherwise = "") const;
  // The number of a colour, by the name that stands there or by another name.
  int Colour(std::string_view key, const std::string& otherwise) const { return ColourNamed(Text(key, otherwise)); }
  int ColourNamed(const std::string& name) const;
  // `part` counts in a list with commas.
  float Number(std::string_view key, float otherwise, size_t part = 0) const;
  int Whole(std::string_view key, float otherwise, int least = 1) const;  // of sides, rows and the like
  std::vector<float> List(std::string_view key) const;
  [[noreturn]] void Refuse(const std::string& why) const;  // throws a SourceError

 private:
  RecipeReader& m_reader;
  const SourceLine& m_line;
};

struct Shape {
  void (*make)(Sculptor&, const Arguments&);
  std::vector<std::string> keys;  // that it reads
};

// The words that recipes build with; null for any other.
const Shape* findShape(std::string_view word);
// Shapes that run from one point to another.
bool isBar(std::string_view word);

// Round things have fewer sides from afar, but at least `least`.
int sidesOf(const Sculptor& sculptor, const Arguments& a, std::string_view key, float otherwise, int least);

void makeBox(Sculptor& sculptor, const Arguments& a);
void makeLog(Sculptor& sculptor, const Arguments& a);
void makePole(Sculptor& sculptor, const Arguments& a);
void makeBeam(Sculptor& sculptor, const Arguments& a);
void makeRope(Sculptor& sculptor, const Arguments& a);
void makePlanks(Sculptor& sculptor, const Arguments& a);
void makeLogs(Sculptor& sculptor, const Arguments& a);
void makeRoof(Sculptor& sculptor, const Arguments& a);

void makeRock(Sculptor& sculptor, const Arguments& a);
void makeStones(Sculptor& sculptor, const Arguments& a);
void makeCobble(Sculptor& sculptor, const Arguments& a);
void makeMasonry(Sculptor& sculptor, const Arguments& a);

void makePuff(Sculptor& sculptor, const Arguments& a);
void makeSkirt(Sculptor& sculptor, const Arguments& a);
void makeTuft(Sculptor& sculptor, const Arguments& a);

void makeLathe(Sculptor& sculptor, const Arguments& a);
void makeBall(Sculptor& sculptor, const Arguments& a);
void makeCloth(Sculptor& sculptor, const Arguments& a);
void makeHull(Sculptor& sculptor, const Arguments& a);

// A ball of 20 equal triangles, each cut into four `cuts` times.
struct Facets {
  std::vector<Vector3> points;
  std::vector<std::array<int, 3>> triangles;
};
Facets makeFacets(int cuts);
