// The compiled screens name nothing that is missing.

#include <cstring>
#include <filesystem>
#include <gtest/gtest.h>

#include "content/ContentFiles.h"

namespace fs = std::filesystem;

namespace {

// A record of a scene file, as far as it names other things.
struct Entity {
  enum Kind { eImage = 2, eText = 3, ePanel = 5 };
  int kind = 0;
  std::string name, picture, font, words;
};

std::vector<Entity> readEntities(const std::string& bytes) {
  auto number = [&](size_t at) {
    int32_t value = 0;
    if (at + 4 <= bytes.size()) std::memcpy(&value, &bytes[at], 4);
    return value;
  };
  auto text = [&](size_t at) { return std::string(bytes.c_str() + number(32) + number(at)); };
  std::vector<Entity> entities;
  const size_t first = size_t(number(92)), end = first + size_t(number(96));
  for (size_t at = first; at < end; at += 68) {
    Entity entity;
    entity.kind = number(at + 4) & 7;
    entity.name = text(at);
    if (entity.kind == Entity::eText)
      entity.font = text(at + 56), entity.words = text(at + 60);
    else
      entity.picture = text(at + 52);
    entities.push_back(entity);
  }
  return entities;
}

TEST(Screens, EveryPictureFontAndPhraseOfAScreenExists) {
  const auto page = namesOnPage("Menus");
  const auto dictionary = readDataXml("Database/Localization.xml");
  std::set<std::string> tags;
  for (auto phrase : dictionary.document_element().children()) tags.insert(phrase.attribute("tag").value());

  int pictures = 0, texts = 0;
  for (auto& file : fs::directory_iterator(dataPath("AssetManager/SVG"))) {
    if (file.path().extension() != ".aeb") continue;
    const std::string screen = file.path().stem();
    const bool early = screen == "MenuLayerLoadScreen";  // read before the pages are
    for (auto& entity : readEntities(readData("AssetManager/SVG/" + file.path().filename().string()))) {
      const std::string where = screen + ", " + entity.name;
      if (entity.kind == Entity::eText) {
        texts++;
        EXPECT_TRUE(isInData("AssetManager/Fonts/" + entity.font + ".xml")) << where << ": " << entity.font;
        const bool literal = entity.words.empty() || entity.words[0] == '\'';
        EXPECT_TRUE(literal || tags.count(entity.words)) << where << ": " << entity.words;
      } else if (!entity.picture.empty()) {
        pictures++;
        const std::string loose = "AssetManager/SVG/PNG/" + fs::path(entity.picture).stem().string();
        const bool exists =
            early ? isInData(loose + ".png") || isInData(loose + ".pixels") : page.count(pageKey(entity.picture)) > 0;
        EXPECT_TRUE(exists) << where << ": " << entity.picture;
      }
    }
  }
  EXPECT_GT(pictures, 1000);
  EXPECT_GT(texts, 500);
}

}  // namespace
