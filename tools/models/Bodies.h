#pragma once
#include <string>
#include <vector>

#include "Recipes.h"

// One mesh that the game needs, and the templates that show it. Several share a mesh when snow makes no difference to
// it.
struct Body {
  std::string name;  // "Store_L3_Damaged"
  const SourceLine* model;
  Look look;
  std::vector<std::string> templates;  // below the data folder, without an ending
};

// Finds out which bodies the game asks for. Their names say what they are: model, level, winter or damaged.
class Bodies {
 public:
  explicit Bodies(const Recipes& recipes) : m_recipes(recipes) {}

  // Both throw SourceError, also for a body without a recipe.
  void AddFromTables(const std::string& folder);
  // Lines of a source: bodies that no table names, and plants and rocks of the land in several looks each.
  void AddFromSource(const std::string& path);

  const std::vector<Body>& GetAll() const { return m_all; }

 private:
  void Add(const std::string& path, const SourceLine& where);
  void AddScenery(const std::string& name, int looks, const SourceLine& where);
  Body& Find(const std::string& name, const SourceLine& model, const Look& look);
  const SourceLine& FindModel(const std::string& name, const SourceLine& where) const;

  const Recipes& m_recipes;
  std::vector<Body> m_all;
};
