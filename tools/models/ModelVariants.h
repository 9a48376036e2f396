#pragma once
#include <string>
#include <vector>

#include "Recipes.h"

// A mesh that the game needs, and the object templates that show it. Summer and winter templates share a mesh if snow
// does not change its geometry.
struct ModelVariant {
  std::string name;  // "Store_L3_Damaged"
  const SourceLine* model;
  VariantOptions options;
  std::vector<std::string> templates;  // paths in the data folder, without extension
};

// Lists the model variants that the game uses. A name such as "Store_L3_Winter" selects model, level, season and state.
class ModelVariants {
 public:
  explicit ModelVariants(const Recipes& recipes) : m_recipes(recipes) {}

  // These throw SourceError, also if a variant has no recipe.
  void AddFromTables(const std::string& folder);
  // Reads a file that lists further variants: objects that no table names, and scenery.
  void AddFromSource(const std::string& path);

  const std::vector<ModelVariant>& GetAll() const { return m_all; }

 private:
  void Add(const std::string& path, const SourceLine& where);
  void AddScenery(const std::string& name, int looks, const SourceLine& where);
  ModelVariant& Find(const std::string& name, const SourceLine& model, const VariantOptions& options);
  const SourceLine& FindModel(const std::string& name, const SourceLine& where) const;

  const Recipes& m_recipes;
  std::vector<ModelVariant> m_all;
};
