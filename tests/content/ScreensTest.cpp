// Checks that everything named in the compiled screens exists.

#include <filesystem>
#include <gtest/gtest.h>

#include "Kiv/SVG/formats/Aeb.h"
#include "content/ContentFiles.h"

namespace fs = std::filesystem;

namespace {

// Walks through the entities of each .aeb file and looks up the font and phrase of texts and the
// source of images and panels. Entities of other types are skipped.
TEST(Screens, EveryImageFontAndPhraseOfAScreenExists) {
  const auto page = namesOnPage("Menus");
  const auto dictionary = readDataXml("Database/Localization.xml");
  std::set<std::string> tags;
  for (auto phrase : dictionary.document_element().children()) tags.insert(phrase.attribute("tag").value());

  int images = 0, texts = 0;
  for (auto& file : fs::directory_iterator(dataPath("AssetManager/SVG"))) {
    if (file.path().extension() != ".aeb") continue;
    const std::string screen = file.path().stem();
    const bool early = screen == "MenuLayerLoadScreen";  // loaded before the texture pages
    const std::string bytes = readData("AssetManager/SVG/" + file.path().filename().string());
    const Aeb::Reader scene(bytes);
    const Aeb::StringTable strings(scene);
    std::string_view records = scene.GetTable(scene.GetHeader().entitytable);
    // Checked before the loop so that no records are read from a file with a bad header or table.
    ASSERT_TRUE(scene.IsGood()) << screen;
    while (const auto entity = Aeb::AebEntity::ReadEntity(records)) {
      const std::string where = screen + ", " + std::string(strings.Get(entity->name));
      // The attributes hold more than the type, so the type bits are masked out before comparing.
      const int type = entity->attributes & Aeb::AebEntityType_Mask;
      if (type == Aeb::AebEntityType_Text) {
        const std::string font(strings.Get(entity->fontfamily)), words(strings.Get(entity->fonttext));
        texts++;
        EXPECT_TRUE(isInData("AssetManager/Fonts/" + font + ".xml")) << where << ": " << font;
        // A text may be empty or start with an apostrophe, which marks literal words: "'OK" needs
        // no phrase, but "OK" must be a tag in the dictionary.
        EXPECT_TRUE(words.empty() || words[0] == '\'' || tags.count(words)) << where << ": " << words;
      } else if (type == Aeb::AebEntityType_Image || type == Aeb::AebEntityType_Panel) {
        const std::string image(strings.Get(entity->source));
        // The loose name keeps its upper and lower case, unlike the key used for the texture page.
        const std::string loose = "AssetManager/SVG/PNG/" + fs::path(image).stem().string();
        images++;
        EXPECT_TRUE(early ? isInData(loose + ".png") || isInData(loose + ".pixels") : page.count(pageKey(image)) > 0)
            << where << ": " << image;
      }
    }
  }
  // These minimums make the test fail if the loop found few or no entities.
  EXPECT_GT(images, 1000);
  EXPECT_GT(texts, 500);
}

}  // namespace
