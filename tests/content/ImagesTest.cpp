// Checks that every image named in the game's tables and code exists in the built data.

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <gtest/gtest.h>
#include <map>
#include <regex>

#include "BuildPaths.h"
#include "content/ContentFiles.h"
#include "engine/files/Files.h"

namespace fs = std::filesystem;

namespace {

const std::string kImageFolder = "AssetManager/SVG/PNG/";

// Collects resource names from the listed columns, works out the icon file of each, and looks for
// it both as a loose file and on the "Menus" page.
TEST(Images, EveryResourceHasAnIconOnThePageAndAsAFile) {
  const std::map<std::string, std::vector<std::string>> columns{
      {"Economy.Crafting", {"ProductID", "ResourceA", "ResourceB", "ResourceC", "ResourceD", "Tool"}},
      {"Economy.HarvestActions",
       {"Consumable", "SpringResource", "SummerResource", "AutumnResource", "WinterResource", "SpringTool",
        "SummerTool", "AutumnTool", "WinterTool"}},
      {"Economy.Scavengables", {"Resource"}},
      {"Settings.BoatHouse", {"Resource1", "Resource2", "Product1", "Product2", "Product3"}},
      {"Settings.StartingItems", {"ResourceID"}}};
  std::map<std::string, std::string> files;  // icons of resources that share one
  const auto items = tableColumn("Economy.ResourceIcons", "ResourceID");
  const auto names = tableColumn("Economy.ResourceIcons", "IconName");
  // Pairs the two columns by position. As tableColumn drops empty cells, both columns must be
  // filled in the same rows.
  for (size_t i = 0; i < items.size(); i++) files[items[i]] = names.at(i);

  const auto page = namesOnPage("Menus");
  for (auto& [table, wanted] : columns)
    for (auto& column : wanted)
      for (auto& item : tableColumn(table, column)) {
        if (std::islower(item[0])) continue;  // coins and premium have icons of their own
        // Without an entry in the icon table the name is derived: "Wood" gives
        // "ResourceIcon_Wood.png", which the page must list as "hudresourceicon_wood".
        const std::string file = files.count(item) ? files[item] : "ResourceIcon_" + item + ".png";
        EXPECT_TRUE(isInData(kImageFolder + file)) << item << " in " << table;
        EXPECT_TRUE(page.count(pageKey("HUD" + file))) << item << " in " << table;
      }
}

TEST(Images, EveryImageNamedInATableExists) {
  const auto menus = namesOnPage("Menus"), decals = namesOnPage("Decals");
  for (auto& icon : tableColumn("Economy.Economy", "UpgradeBonusIcon")) EXPECT_TRUE(menus.count(pageKey(icon))) << icon;
  for (auto& image : tableColumn("Settings.Decals", "Image")) EXPECT_TRUE(decals.count(pageKey(image))) << image;
  for (auto& image : tableColumn("Settings.CampFire", "UIImage"))
    EXPECT_TRUE(isInData("AssetManager/" + image)) << image;
  for (auto& icon : tableColumn("IAP.Products", "Icon"))
    EXPECT_TRUE(isInData(kImageFolder + "IAP_Icons/" + icon)) << icon;
  for (auto& clouds : tableColumn("Weather.Weather", "CloudShadow"))
    EXPECT_TRUE(isInData(clouds + ".pixels")) << clouds;
  for (std::string building : tableColumn("Economy.Economy", "ID")) {
    // Buildings of one kind may share an image, which is named after the id without its last one to three characters.
    bool found = false;
    // Tries the full id first and then shorter ones: "Mill12" is followed by "Mill1", "Mill" and
    // "Mil". The limit on the size keeps at least one character.
    for (size_t cut = 0; cut <= 3 && cut < building.size() && !found; cut++)
      found = isInData(kImageFolder + "BuildingRenders/" + building.substr(0, building.size() - cut) + ".png");
    EXPECT_TRUE(found) << building << " has no thumbnail in content/art/BuildingRenders";
  }
}

// Whether any image name starts with `path`. A prefix is enough because code often appends the rest of a name.
bool isImagePrefix(const std::string& path, const std::set<std::string>& page) {
  // A path that ends in a slash has an empty key. It skips the page and is accepted if its folder
  // holds at least one entry.
  const std::string key = path.ends_with('/') ? "" : pageKey(path);
  // The set is sorted, so if any name starts with the key, the first name not below the key does.
  const auto onPage = page.lower_bound(key);
  if (!key.empty() && onPage != page.end() && onPage->starts_with(key)) return true;
  // Without a slash, rfind gives npos and adding one wraps to 0, so the search uses AssetManager
  // itself.
  const fs::path folder = dataPath("AssetManager/" + path.substr(0, path.rfind('/') + 1));
  if (!fs::is_directory(folder)) return false;
  return std::any_of(fs::directory_iterator(folder), {},
                     [&](const fs::directory_entry& file) { return pageKey(file.path()).starts_with(key); });
}

TEST(Images, EveryImageNamedInTheCodeExists) {
  const auto page = namesOnPage("Menus");
  // Matches quoted paths that begin with SVG/PNG/, complete or not, and quoted names that end in
  // .png. Group 1 leaves out the quotes.
  const std::regex literal("\"(SVG/PNG/[\\w/]*|[\\w/]+\\.png)\"");
  for (auto& file : fs::recursive_directory_iterator(sourceFolder() + "/src")) {
    if (file.path().extension() != ".cpp" && file.path().extension() != ".h") continue;
    // Line comments are cut first so that images named only there are not required. The text needs
    // a variable of its own because the regex iterator points into it.
    const std::string code = std::regex_replace(files::read(file.path()).value(), std::regex("//.*"), "");
    for (std::sregex_iterator found(code.begin(), code.end(), literal), end; found != end; ++found)
      EXPECT_TRUE(isImagePrefix((*found)[1], page)) << (*found)[1] << " in " << file.path();
  }
}

TEST(Images, TheLogoAnimationIsComplete) {
  for (int frame = 1; frame <= 92; frame++) {
    // Frames count from 1 and have at least two digits, so 7 becomes "07".
    const std::string number = (frame < 10 ? "0" : "") + std::to_string(frame);
    EXPECT_TRUE(isInData(kImageFolder + "AnimatedLogo/TavrinLogo_" + number + ".pixels")) << frame;
  }
}

}  // namespace
