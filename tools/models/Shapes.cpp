/*
 * Ties the words for shapes to the functions that make them and holds helpers for round forms.
 * findShape looks a word up in a fixed table that also lists its argument names, sidesOf thins out
 * side counts for far models, and makeIcosphere builds a ball of even triangles.
 */
#include "Shapes.h"

#include <algorithm>
#include <cmath>
#include <map>

const Shape* findShape(std::string_view word) {
  // Built at the first call and kept until the program ends, so the pointers handed out stay
  // valid. An unknown word gives null, which the caller has to check.
  static const std::map<std::string_view, Shape> shapes = {
      {"box", {makeBox, {"bev", "top", "j", "open", "cut", "wob", "loose"}}},
      {"log", {makeLog, {"n", "taper", "end", "bend", "seg", "wob", "loose"}}},
      {"pole", {makePole, {"r", "n", "taper", "end", "j", "wob", "loose"}}},
      {"beam", {makeBeam, {"r", "taper", "end", "j", "wob", "loose"}}},
      {"rope", {makeRope, {"r", "n", "sag"}}},
      {"planks", {makePlanks, {"by", "n", "gap", "rag", "wob", "vary", "bev", "cut"}}},
      {"logs", {makeLogs, {"n", "rag", "sides", "end"}}},
      {"roof",
       {makeRoof, {"kind", "cover", "cap", "curve", "sag", "lift", "rows", "n", "t", "hip", "top", "knob", "snow"}}},
      {"rock", {makeRock, {"n", "sub"}}},
      {"stones", {makeStones, {"len", "dep"}}},
      {"cobble", {makeCobble, {"len"}}},
      {"masonry", {makeMasonry, {"len", "top", "skip"}}},
      {"puff", {makePuff, {"n", "r", "sub", "under"}}},
      {"skirt", {makeSkirt, {"n", "rows", "top"}}},
      {"tuft", {makeTuft, {"n", "bend", "bw", "seg"}}},
      {"lathe", {makeLathe, {"prof", "n", "ph", "smooth", "loose", "held"}}},
      {"ball", {makeBall, {"n", "m", "from", "to", "flat", "j", "loose"}}},
      {"cloth", {makeCloth, {"nx", "nz", "sag", "top", "skew", "wave", "stripe"}}},
      {"hull", {makeHull, {"n", "sheer", "t", "stern", "in", "trim", "rim"}}}};
  const auto found = shapes.find(word);
  return found == shapes.end() ? nullptr : &found->second;
}

bool runsBetweenPoints(std::string_view word) { return word == "pole" || word == "beam" || word == "rope"; }

int sidesOf(const ModelBuilder& builder, const ShapeArguments& a, std::string_view key, float fallback, int minimum) {
  const int count = a.Integer(key, fallback);
  // Far models get half the sides, rounded up: 7 become 4. The minimum applies only to them; a
  // near model takes the count as given.
  return builder.IsFar() ? std::max(minimum, (count + 1) / 2) : count;
}

Icosphere makeIcosphere(int subdivisions) {
  const float p = (1 + std::sqrt(5.f)) / 2;
  Icosphere sphere{{{-1, p, 0},
                    {1, p, 0},
                    {-1, -p, 0},
                    {1, -p, 0},
                    {0, -1, p},
                    {0, 1, p},
                    {0, -1, -p},
                    {0, 1, -p},
                    {p, 0, -1},
                    {p, 0, 1},
                    {-p, 0, -1},
                    {-p, 0, 1}},
                   {{0, 11, 5},  {0, 5, 1},  {0, 1, 7},  {0, 7, 10}, {0, 10, 11}, {1, 5, 9}, {5, 11, 4},
                    {11, 10, 2}, {10, 7, 6}, {7, 1, 8},  {3, 9, 4},  {3, 4, 2},   {3, 2, 6}, {3, 6, 8},
                    {3, 8, 9},   {4, 9, 5},  {2, 4, 11}, {6, 2, 10}, {8, 6, 7},   {9, 8, 1}}};
  for (auto& point : sphere.points) point = normalised(point);
  // Each round makes four triangles of one, so the cap of 3 stops at 20 * 64 = 1280. Zero or less
  // leaves the plain 20.
  for (int left = std::min(subdivisions, 3); left > 0; left--) {
    std::map<std::pair<int, int>, int> middles;
    const auto middle = [&](int a, int b) {
      // Two triangles meet at an edge and name its ends in opposite order. Sorting the pair lets
      // both find the same middle, so no point is doubled and the surface stays closed.
      const auto [found, isNew] = middles.try_emplace(std::minmax(a, b), int(sphere.points.size()));
      if (isNew) sphere.points.push_back(normalised(sphere.points[size_t(a)] + sphere.points[size_t(b)]));
      return found->second;
    };
    std::vector<std::array<int, 3>> finer;
    for (auto [i, j, k] : sphere.triangles) {
      const int a = middle(i, j), b = middle(j, k), c = middle(k, i);
      // Three triangles at the old corners and one between the middles, all turning the same way
      // as the old one.
      finer.insert(finer.end(), {{i, a, c}, {j, b, a}, {k, c, b}, {a, b, c}});
    }
    sphere.triangles = std::move(finer);
  }
  return sphere;
}
