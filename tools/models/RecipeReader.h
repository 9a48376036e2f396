#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Recipes.h"
#include "Sculptor.h"
#include "engine/drawing/meshes/ModelMesh.h"

// Follows the lines of a recipe: it knows what names stand for, which lines hold for the wanted look, and where copies
// of a shape go. The triangles end up in its sculptor.
class RecipeReader {
 public:
  // Reads the whole model. Throws SourceError.
  RecipeReader(const Recipes& recipes, const SourceLine& model, const Look& look);

  const Sculptor& GetSculptor() const { return m_sculptor; }
  // Bones, marks and footprint; still without triangles.
  const ModelMesh& GetMesh() const { return m_mesh; }
  bool Has(std::string_view key) const { return m_model.Find(key); }  // of the model

  // The value of a sum, of one of the model's keys or of one part of a key with commas.
  float Number(std::string_view text);
  float Number(const SourceLine& line, std::string_view key, float otherwise, size_t part = 0);
  float ModelNumber(std::string_view key, float otherwise) { return Number(m_model, key, otherwise); }
  // Follows names to a colour or to another word.
  std::string Word(const std::string& text) const;
  int Colour(const std::string& text) const;

 private:
  void Run(const std::vector<SourceLine>& block);
  void RunLine(const SourceLine& line);
  void Call(const SourceLine& line);
  void CallOnce(const SourceLine& line, const Matrix4& copy);
  void CallDefinition(const SourceLine& line, const SourceLine& definition, const std::string& colour, Vector3 size);
  void CallShape(const SourceLine& line, const class Arguments& arguments);

  // Names hold until the scope in which they were set is closed.
  size_t OpenScope() const { return m_names.size(); }
  void CloseScope(size_t scope) { m_names.resize(scope); }
  void SetName(const std::string& name, std::string text) { m_names.emplace_back(name, std::move(text)); }
  const std::string* FindName(std::string_view name) const;
  std::string Result(const std::string& text);  // a colour, a word or a number, as text
  bool Holds(std::string_view guard) const;
  bool HoldsTerm(std::string_view term) const;

  const Recipes& m_recipes;
  const SourceLine& m_model;
  const Look& m_look;
  Sculptor m_sculptor;
  ModelMesh m_mesh;
  const SourceLine* m_line;  // that is being read, for mistakes
  std::vector<std::pair<std::string, std::string>> m_names;
  uint32_t m_seed = 1;
  uint32_t m_depth = 0;       // of calls within each other
  mutable int m_lookUps = 0;  // of names that stand for names
  float m_smallest = .16f;    // parts below this size are left out from afar
};
