#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "ModelBuilder.h"
#include "Recipes.h"
#include "engine/drawing/meshes/ModelMesh.h"

// Interprets a recipe for one variant: evaluates variables and guards, and repeats shapes. The triangles are collected
// in a ModelBuilder.
class RecipeReader {
 public:
  // Interprets the whole model. Throws SourceError.
  RecipeReader(const Recipes& recipes, const SourceLine& model, const VariantOptions& options);

  const ModelBuilder& GetBuilder() const { return m_builder; }
  // The bones, marks and footprint. It has no triangles.
  const ModelMesh& GetMesh() const { return m_mesh; }
  bool Has(std::string_view key) const { return m_model.Find(key); }  // whether the model has this key

  // Evaluate an expression, a line's key and a key of the model. `part` is the position in a comma-separated list.
  float Number(std::string_view text);
  float Number(const SourceLine& line, std::string_view key, float fallback, size_t part = 0);
  float ModelNumber(std::string_view key, float fallback) { return Number(m_model, key, fallback); }
  // Replaces a variable by the colour or word that it stands for.
  std::string Word(const std::string& text) const;
  int Colour(const std::string& text) const;

 private:
  void Run(const std::vector<SourceLine>& block);
  void RunLine(const SourceLine& line);
  void Call(const SourceLine& line);
  void CallOnce(const SourceLine& line, const Matrix4& copy);
  void CallDefinition(const SourceLine& line, const SourceLine& definition, const std::string& colour, Vector3 size);
  void CallShape(const SourceLine& line, const class ShapeArguments& arguments);

  // Variables last until the scope in which they were set is closed.
  size_t OpenScope() const { return m_names.size(); }
  void CloseScope(size_t scope) { m_names.resize(scope); }
  void SetName(const std::string& name, std::string text) { m_names.emplace_back(name, std::move(text)); }
  const std::string* FindName(std::string_view name) const;
  std::string Result(const std::string& text);  // evaluates to a colour, a word or a number, as text
  bool Matches(std::string_view guard) const;
  bool MatchesTerm(std::string_view term) const;

  const Recipes& m_recipes;
  const SourceLine& m_model;
  const VariantOptions& m_options;
  ModelBuilder m_builder;
  ModelMesh m_mesh;
  const SourceLine* m_line;  // the current line, for error messages
  std::vector<std::pair<std::string, std::string>> m_names;
  uint32_t m_seed = 1;
  uint32_t m_depth = 0;       // of nested calls
  mutable int m_lookUps = 0;  // nested variable look-ups, to detect cycles
  float m_smallest = .16f;    // the far model omits shapes below this size, units
};
