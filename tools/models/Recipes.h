#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Palette.h"
#include "engine/base/SourceLines.h"

// All recipes: text from which models are built out of simple shapes. A "model" is a thing of the game, a "def" is a
// shape made of shapes that models and other definitions use like a built-in one.
class Recipes {
 public:
  // Both throw SourceError.
  void LoadPalette(const std::string& path) { m_palette.Load(path); }
  void Load(const std::string& path);

  const Palette& GetPalette() const { return m_palette; }
  // Null when there is none of that name.
  const SourceLine* FindModel(std::string_view name) const;
  const SourceLine* FindDefinition(std::string_view name) const;
  std::vector<const SourceLine*> GetAll() const;  // definitions, then models

  // Whether it looks different in winter by more than its colours.
  bool DependsOnWinter(const SourceLine& model) const;
  // A number that changes with anything that the model is made of: its lines, the definitions that they use, the
  // palette.
  uint64_t GetFingerprint(const SourceLine& model) const;

 private:
  using Lines = std::map<std::string, SourceLine, std::less<>>;
  Palette m_palette;
  Lines m_models, m_definitions;
};

// A number made of a line's text without its block. Seeds what is left to chance in the line, so that a change in one
// line leaves all others as they are.
uint32_t keyOf(const SourceLine& line);

// Which of its many looks a model shall have.
struct Look {
  int level = 1;
  static constexpr int kSummer = 1, kWinter = 3;
  int season = kSummer;  // as in the palette
  enum State { eWhole, eDamaged, eSite } state = eWhole;
  uint32_t seed = 0;
  bool far = false;                            // simpler, for views from afar
  std::map<std::string, std::string> options;  // variables of the model
};
