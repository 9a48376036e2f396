#pragma once
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "ModelBuilder.h"

class RecipeReader;

// The arguments of a recipe line. Keys are evaluated each time they are read, because their expressions may draw random
// numbers.
class ShapeArguments {
 public:
  ShapeArguments(RecipeReader& reader, const SourceLine& line) : m_reader(reader), m_line(line) {}

  std::string m_Name;          // the colour of a shape, or the name of a mark or bone
  Vector3 m_At{0}, m_Size{1};  // the centre of the base and the size, or the two end points
  Vector3 GetHalf() const { return m_Size * .5f; }
  Vector3 GetMiddle() const { return m_At + Vector3(0, m_Size.y * .5f, 0); }

  bool Has(std::string_view key) const { return m_line.Find(key); }
  std::string Text(std::string_view key, const std::string& fallback = "") const;
  // A palette index.
  int Colour(std::string_view key, const std::string& fallback) const { return ColourNamed(Text(key, fallback)); }
  int ColourNamed(const std::string& name) const;
  // `part` is the position in a comma-separated list.
  float Number(std::string_view key, float fallback, size_t part = 0) const;
  int Integer(std::string_view key, float fallback, int minimum = 1) const;  // such as a number of sides or rows
  std::vector<float> List(std::string_view key) const;
  [[noreturn]] void Fail(const std::string& why) const;  // throws a SourceError

 private:
  RecipeReader& m_reader;
  const SourceLine& m_line;
};

struct Shape {
  void (*make)(ModelBuilder&, const ShapeArguments&);
  std::vector<std::string> keys;  // the keys that `make` reads
};

// Returns the built-in shape of that name, or null.
const Shape* findShape(std::string_view word);
// Whether a shape takes two end points instead of a position and a size.
bool runsBetweenPoints(std::string_view word);

// The number of sides of a round shape. Far models have half as many, but at least `minimum`.
int sidesOf(const ModelBuilder& builder, const ShapeArguments& a, std::string_view key, float fallback, int minimum);

void makeBox(ModelBuilder& builder, const ShapeArguments& a);
void makeLog(ModelBuilder& builder, const ShapeArguments& a);
void makePole(ModelBuilder& builder, const ShapeArguments& a);
void makeBeam(ModelBuilder& builder, const ShapeArguments& a);
void makeRope(ModelBuilder& builder, const ShapeArguments& a);
void makePlanks(ModelBuilder& builder, const ShapeArguments& a);
void makeLogs(ModelBuilder& builder, const ShapeArguments& a);
void makeRoof(ModelBuilder& builder, const ShapeArguments& a);

void makeRock(ModelBuilder& builder, const ShapeArguments& a);
void makeStones(ModelBuilder& builder, const ShapeArguments& a);
void makeCobble(ModelBuilder& builder, const ShapeArguments& a);
void makeMasonry(ModelBuilder& builder, const ShapeArguments& a);

void makePuff(ModelBuilder& builder, const ShapeArguments& a);
void makeSkirt(ModelBuilder& builder, const ShapeArguments& a);
void makeTuft(ModelBuilder& builder, const ShapeArguments& a);

void makeLathe(ModelBuilder& builder, const ShapeArguments& a);
void makeBall(ModelBuilder& builder, const ShapeArguments& a);
void makeCloth(ModelBuilder& builder, const ShapeArguments& a);
void makeHull(ModelBuilder& builder, const ShapeArguments& a);

// An icosahedron on the unit sphere whose triangles are divided into four `subdivisions` times.
struct Icosphere {
  std::vector<Vector3> points;
  std::vector<std::array<int, 3>> triangles;
};
Icosphere makeIcosphere(int subdivisions);
