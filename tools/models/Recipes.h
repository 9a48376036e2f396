#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Palette.h"
#include "engine/base/SourceLines.h"

// All recipes. A recipe describes a model as a text of simple shapes (content/models/README.md explains the format). A
// "model" is compiled for the game; a "def" is a reusable group of shapes that other recipes call like a built-in
// shape.
class Recipes {
 public:
  // Both throw SourceError.
  void LoadPalette(const std::string& path) { m_palette.Load(path); }
  void Load(const std::string& path);

  const Palette& GetPalette() const { return m_palette; }
  // These return null for an unknown name.
  const SourceLine* FindModel(std::string_view name) const;
  const SourceLine* FindDefinition(std::string_view name) const;
  std::vector<const SourceLine*> GetAll() const;  // definitions, then models

  // Whether the model has a different geometry in winter. Colours change with the palette alone.
  bool DependsOnWinter(const SourceLine& model) const;
  // A hash of everything that the compiled model depends on: its lines, the definitions that they use and the palette.
  uint64_t GetFingerprint(const SourceLine& model) const;

 private:
  using Lines = std::map<std::string, SourceLine, std::less<>>;
  Palette m_palette;
  Lines m_models, m_definitions;
};

// A hash of a line's text, without its nested block. It seeds the line's random numbers, so that editing one line does
// not change the look of all others.
uint32_t hashOf(const SourceLine& line);

// Selects one of the variants that a recipe describes.
struct VariantOptions {
  int level = 1;
  static constexpr int kSummer = 1, kWinter = 3;
  int season = kSummer;  // 0 to 3, from spring to winter
  enum State { eWhole, eDamaged, eSite } state = eWhole;
  uint32_t seed = 0;
  bool far = false;  // the low-detail version
};
