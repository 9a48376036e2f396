/*
 * Collects the meshes to be compiled from two JSON tables, a CSV file and a list in source form.
 * Template paths go through Add, which takes the suffixes off the file name to get the recipe and
 * the options; scenery has no templates and gets a variant for each look instead. Both end in
 * Find, which keeps the names unique.
 */
#include "ModelVariants.h"

#include <algorithm>
#include <charconv>

#include "ToolFiles.h"
#include "engine/base/KnownKeys.h"

constexpr std::string_view kWinter = "_Winter", kDamaged = "_Damaged", kBuildings = "Prefabs/BuildingAssets/";

static bool removeSuffix(std::string& name, std::string_view suffix) {
  if (!name.ends_with(suffix)) return false;
  name.resize(name.size() - suffix.size());
  return true;
}

// Returns the level of a name such as "Store_L3" and removes its suffix. Names without a level are level 1.
static int removeLevel(std::string& name) {
  // For "Store_L3" the mark is at 5 and the digits start at 7, so the level is 3 and "Store" is
  // left. In "Big_Lamp" no number follows the mark, so the name stays whole and the level is 1.
  // Text after the digits has the same effect.
  const size_t mark = name.rfind("_L");
  int level = 0;
  if (mark == std::string::npos) return 1;
  const auto [end, error] = std::from_chars(name.data() + mark + 2, name.data() + name.size(), level);
  if (error != std::errc() || end != name.data() + name.size()) return 1;
  name.resize(mark);
  return level;
}

const SourceLine& ModelVariants::FindModel(const std::string& name, const SourceLine& where) const {
  if (const SourceLine* model = m_recipes.FindModel(name)) return *model;
  throw SourceError(where, "there is no recipe for \"" + name + "\"");
}

// The options count only if the name is new; a known variant keeps its own. The reference is valid
// until the next variant is appended, since the vector may move.
ModelVariant& ModelVariants::Find(const std::string& name, const SourceLine& model, const VariantOptions& options) {
  const auto known =
      std::find_if(m_all.begin(), m_all.end(), [&](const ModelVariant& variant) { return variant.name == name; });
  return known != m_all.end() ? *known : m_all.emplace_back(ModelVariant{name, &model, options, {}});
}

void ModelVariants::Add(const std::string& path, const SourceLine& where) {
  const std::string full = path.substr(path.rfind('/') + 1);
  std::string name = full;
  VariantOptions options;
  // Suffixes come off from the end, so winter has to go before damage, and the level last:
  // "Store_L3_Damaged_Winter" becomes "Store".
  const bool isWinter = removeSuffix(name, kWinter);
  if (removeSuffix(name, kDamaged)) options.state = VariantOptions::eDamaged;
  options.level = removeLevel(name);
  const SourceLine& model = FindModel(name, where);
  const bool hasOwnMesh = !isWinter || m_recipes.DependsOnWinter(model);
  if (isWinter && hasOwnMesh) options.season = VariantOptions::kWinter;
  // If winter does not change the model, "Store_L3_Winter" is filed under "Store_L3" without the
  // winter season, and its path joins the templates of that mesh.
  ModelVariant& variant = Find(hasOwnMesh ? full : full.substr(0, full.size() - kWinter.size()), model, options);
  if (std::find(variant.templates.begin(), variant.templates.end(), path) == variant.templates.end())
    variant.templates.push_back(path);
}

void ModelVariants::AddScenery(const std::string& name, int looks, const SourceLine& where) {
  const SourceLine& model = FindModel(name, where);
  for (int i = 0; i < looks; i++) {
    VariantOptions options;
    options.seed = uint32_t(i);
    const std::string own = name + "_" + std::to_string(i);
    Find(own, model, options);
    options.season = VariantOptions::kWinter;
    if (m_recipes.DependsOnWinter(model)) Find(own + std::string(kWinter), model, options);
  }
}

void ModelVariants::AddFromTables(const std::string& folder) {
  for (const char* table : {"ObjectDatabase.json", "CharacterDatabase.json"}) {
    SourceLine where;
    where.file = folder + "/" + table;
    const auto visit = [&](const auto& self, const Json& value) -> void {
      if (const std::string text = value.IsText() ? value.AsText() : ""; text.find("Assets/") != std::string::npos)
        Add(text, where);
      for (auto& [key, member] : value.Members()) self(self, member);
    };
    visit(visit, readJsonObject(where.file));
  }

  SourceLine where;
  where.file = folder + "/Settings.CropAssets.csv";
  const std::string crops = readSource(where.file);
  // A name runs to the next comma or line end, or to the end of the text if neither follows.
  for (size_t at = crops.find("Crop_"); at != std::string::npos; at = crops.find("Crop_", at + 1))
    Add(std::string(kBuildings) + crops.substr(at, crops.find_first_of(",\n", at) - at), where);
}

void ModelVariants::AddFromSource(const std::string& path) {
  for (const SourceLine& line : readSourceFile(path)) {
    allowOnly(line, line.word == "scenery" ? std::vector<std::string>{"looks"} : std::vector<std::string>{});
    for (auto& name : line.arguments) {
      if (line.word == "object")
        Add(std::string(kBuildings) + name, line);
      else if (line.word == "scenery")
        AddScenery(name, int(line.KeyNumber("looks", 1)), line);
      else
        throw SourceError(line, "expected object or scenery, not \"" + line.word + "\"");
    }
  }
}
