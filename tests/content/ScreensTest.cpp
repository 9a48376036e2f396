// The compiled screens name nothing that is missing.

#include <filesystem>
#include <gtest/gtest.h>

#include "Kiv/SVG/Aeb.h"
#include "content/ContentFiles.h"

namespace fs = std::filesystem;

namespace {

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
    const std::string bytes = readData("AssetManager/SVG/" + file.path().filename().string());
    const aeb::Reader scene(bytes);
    const aeb::Table& entities = scene.GetHeader().entitytable;
    ASSERT_TRUE(scene.IsGood()) << screen;
    for (size_t i = 0; i < scene.Count<aeb::AebEntity>(entities); i++) {
      const auto entity = scene.Get<aeb::AebEntity>(entities, i);
      const std::string where = screen + ", " + std::string(scene.GetText(entity.name));
      const int type = entity.attributes & aeb::AebEntityType_Mask;
      if (type == aeb::AebEntityType_Text) {
        const std::string font(scene.GetText(entity.FontFamily())), words(scene.GetText(entity.FontText()));
        texts++;
        EXPECT_TRUE(isInData("AssetManager/Fonts/" + font + ".xml")) << where << ": " << font;
        EXPECT_TRUE(words.empty() || words[0] == '\'' || tags.count(words)) << where << ": " << words;
      } else if (type == aeb::AebEntityType_Image || type == aeb::AebEntityType_Panel) {
        const std::string picture(scene.GetText(entity.Source()));
        const std::string loose = "AssetManager/SVG/PNG/" + fs::path(picture).stem().string();
        pictures++;
        EXPECT_TRUE(early ? isInData(loose + ".png") || isInData(loose + ".pixels") : page.count(pageKey(picture)) > 0)
            << where << ": " << picture;
      }
    }
  }
  EXPECT_GT(pictures, 1000);
  EXPECT_GT(texts, 500);
}

}  // namespace
