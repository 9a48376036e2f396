/*
 * Loads the models named in the building, character and crop tables and compares their triangle
 * counts with a budget for the near and the far level of detail. Each test reads a table from the
 * source folder, chooses a budget by the kind of entry and passes the model paths to Check,
 * directly or through CheckBuilding. The tables come from the sources, but the models come from
 * the built data, so the data must be built first. The fixture remembers the paths it has seen,
 * which avoids repeated work and lets tests verify how many models they reached.
 */
#include <algorithm>
#include <fstream>
#include <gtest/gtest.h>
#include <set>
#include <sstream>

#include "BuildPaths.h"
#include "core/shell/GameComponents.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Json.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"

namespace {

// The most triangles that a model may have at its near and far level of detail.
struct Budget {
  const char* name;
  size_t near, far;
};
constexpr size_t kSnow = 200;  // additional triangles for the snow of winter models

// Returns empty text if the file cannot be opened.
std::string readTable(const std::string& name) {
  std::ifstream in(sourceFolder() + "/content/Database/" + name);
  std::stringstream text;
  text << in.rdbuf();
  return text.str();
}

// Named parts are items that a villager can hold. Only the largest counts, because one is visible at a time.
size_t countTriangles(const ModelMesh::Detail& detail) {
  // Index counts are divided by three. An unnamed part with 900 indices and named parts with 60
  // and 90 give 300 + 30 = 330 triangles.
  size_t body = 0, held = 0;
  for (auto& part : detail.parts)
    part.name.empty() ? body += part.indexCount / 3 : held = std::max<size_t>(held, part.indexCount / 3);
  return body + held;
}

class ModelBudget : public ::testing::Test {
 protected:
  void SetUp() override {
    addGameComponents();
    Resources::SetFolder(dataFolder());
  }
  // Also clears the scene when an ASSERT in Check returned before the object was destroyed.
  ~ModelBudget() override { Scenes::Clear(); }

  void Check(const std::string& path, Budget budget) {
    SCOPED_TRACE(path);
    // An empty path means that there is no model. A path used by several entries is checked only
    // against the budget it first meets.
    if (path.empty() || !m_seen.insert(path).second) return;
    SceneObject* body = Scenes::Instantiate(path);
    ASSERT_TRUE(body);
    auto* renderer = body->GetComponentInTree<ModelRenderer>();
    ASSERT_TRUE(renderer && renderer->GetModel() && renderer->GetSharedMaterial());
    const ModelMesh& model = *renderer->GetModel();
    // A winter model of a small building may thus have 1550 + 200 triangles near and 800 + 200
    // far.
    const size_t snow = path.ends_with("_Winter") ? kSnow : 0;
    EXPECT_LE(countTriangles(model.near), budget.near + snow) << budget.name << ", near";
    EXPECT_LE(countTriangles(model.far), budget.far + snow) << budget.name << ", far";
    body->Destroy();
    Scenes::EndFrame();
  }

  // Checks the models of all levels and states of a building.
  void CheckBuilding(const Json& building, Budget budget) {
    for (auto& [name, value] : building.Members()) {
      const std::string key = name.AsText();
      // Nested objects, such as levels, are searched with the same budget at any depth.
      if (value.IsObject()) CheckBuilding(value, budget);
      if (key.starts_with("AssetPrefab") || key == "DamagedPrefab") Check(value.AsText(), budget);
      if (key == "BuildingType" || key == "BehaviourPrefab") {
        EXPECT_TRUE(Resources::LoadTemplate(value.AsText())) << value.AsText();
      }
      // Building sites and walls have fixed budgets that do not depend on the building they belong
      // to.
      if (key == "UnderConstructionAsset") Check(value.AsText(), {"building site", 3200, 1300});
      if (key.starts_with("XAxis") || key.starts_with("ZAxis")) Check(value.AsText(), {"wall", 170, 135});
    }
  }

  std::set<std::string> m_seen;
};

TEST_F(ModelBudget, HoldsForEveryBuilding) {
  const Json table = Json::Parse(readTable("ObjectDatabase.json"));
  std::set<std::string> bought;
  for (auto& [key, name] : table["BuildMenu"]["StoreCategory2"].Members()) bought.insert(name.AsText());
  ASSERT_GT(table["Buildings"].Size(), 50u);
  for (auto& [name, building] : table["Buildings"].Members()) {
    // The footprint in cells decides the budget: 3 by 4 is already large, while 1 by 2 is a small
    // thing unless the entry has a damaged or second-level form.
    const int cells = building["SizeX"].AsInt() * building["SizeZ"].AsInt();
    if (building.Has("DamagedPrefab") || building.Has("Level2"))
      CheckBuilding(building, cells >= 12 ? Budget{"large building", 4200, 1600} : Budget{"small building", 1550, 800});
    else if (cells < 3)
      CheckBuilding(building, {"small thing", 600, 400});
    else
      CheckBuilding(building, bought.contains(name.AsText()) ? Budget{"large decoration", 1500, 800}
                                                             : Budget{"place", 2500, 1800});
  }
}

TEST_F(ModelBudget, HoldsForEveryCharacter) {
  const Json table = Json::Parse(readTable("CharacterDatabase.json"));
  for (auto& [name, character] : table["Characters"].Members()) {
    const bool isAnimal = character["BehaviourPrefab"].AsText().ends_with("Animal");
    CheckBuilding(character, isAnimal ? Budget{"animal", 1000, 400} : Budget{"person", 2000, 800});
  }
  // googletest creates a new fixture for each test, so this counts the characters' models alone.
  EXPECT_GE(m_seen.size(), 14u);
}

TEST_F(ModelBudget, HoldsForEveryCrop) {
  const std::string table = readTable("Settings.CropAssets.csv");
  // Finds the names in the raw text instead of parsing columns. A name ends at the next comma or
  // line break, or at the end of the text, where substr shortens the count.
  for (size_t at = table.find("Crop_"); at != std::string::npos; at = table.find("Crop_", at + 1))
    Check("Prefabs/BuildingAssets/" + table.substr(at, table.find_first_of(",\n", at) - at), {"ripe field", 1300, 500});
  EXPECT_EQ(m_seen.size(), 9u);
}

}  // namespace
