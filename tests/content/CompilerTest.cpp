// Checks that the content compilers report errors with file and line, and that the game's own sources have none.

#include <cstdio>
#include <cstring>
#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

#include "BuildPaths.h"
#include "content/ContentFiles.h"
#include "engine/files/Files.h"

namespace fs = std::filesystem;

namespace {

// Runs the compilers on a copy of the content sources, into which tests insert errors.
class ContentCompiler : public testing::Test {
 protected:
  struct Case {
    const char *file, *was, *is, *message;
  };

  void SetUp() override {
    m_folder = fs::temp_directory_path() / ("tavrin-content-" + std::to_string(getpid()));
    fs::create_directories(m_folder / "out/AssetManager");
    for (auto& part : {"screens", "art", "words", "fonts", "effects", "land"})
      fs::copy(fs::path(sourceFolder()) / "content" / part, m_folder / part, fs::copy_options::recursive);
    fs::create_directory_symlink(dataPath("AssetManager/Fonts"), m_folder / "out/AssetManager/Fonts");
    fs::create_symlink(dataPath("World.palette"), m_folder / "out/World.palette");
    fs::create_symlink(dataPath("World.palette"), m_folder / "World.palette");
    fs::create_directory(m_folder / "models");
  }
  void TearDown() override { fs::remove_all(m_folder); }

  // Runs a tool in the folder of the copied sources and returns its output.
  std::string Run(const std::string& folder, const std::string& tool) const {
    const std::string command =
        "cd " + m_folder.string() + " && '" + dataPath("../tools/" + folder) + "'/" + tool + " 2>&1";
    std::string output;
    FILE* run = popen(command.c_str(), "r");
    char part[4096];
    while (size_t length = fread(part, 1, sizeof part, run)) output.append(part, length);
    pclose(run);
    return output;
  }

  // Runs a tool while `was` is replaced by `is` in one of the sources.
  std::string RunWith(const Case& change, const std::string& folder, const std::string& tool) const {
    const fs::path path = m_folder / change.file;
    const std::string before = files::read(path).value();
    const size_t at = before.find(change.was);
    EXPECT_NE(at, before.npos) << change.was;
    if (at == before.npos) return "";
    EXPECT_TRUE(files::replace(path, std::string(before).replace(at, std::strlen(change.was), change.is)));
    const std::string output = Run(folder, tool);
    EXPECT_TRUE(files::replace(path, before));
    return output;
  }

  template <size_t N>
  void ExpectNamed(const Case (&cases)[N], const std::string& folder, const std::string& tool) const {
    for (const Case& change : cases) {
      const std::string output = RunWith(change, folder, tool);
      EXPECT_NE(output.find(change.message), output.npos) << "expected: " << change.message << "\noutput: " << output;
    }
  }

  fs::path m_folder;
};

TEST_F(ContentCompiler, AcceptsTheGamesScreens) { EXPECT_EQ(Run("screens", "screenc screens art out words"), ""); }

TEST_F(ContentCompiler, ReportsErrorsInScreens) {
  const Case cases[] = {
      {"screens/RecyclePopup.screen", "button red", "buton red",
       "RecyclePopup.screen:13: no widget is called \"buton\""},
      {"screens/RecyclePopup.screen", "code=10003", "cod=10003",
       "RecyclePopup.screen:13: \"button\" has no key \"cod\""},
      {"screens/RecyclePopup.screen", "0 214 420 UI", "0 2l4 420 UI",
       "RecyclePopup.screen:13: \"2l4\" is not a number"},
      {"screens/RecyclePopup.screen", "Button_Plus", "Button_Pluss",
       "RecyclePopup.screen:12: no image is called \"Button_Pluss\""},
      {"screens/RecyclePopup.screen", "ItemCount title", "ItemCount titel",
       "RecyclePopup.screen:11: no text style is called \"titel\""},
      {"screens/RecyclePopup.screen", " / 3,000\"", " / 3,000", "RecyclePopup.screen:11: a quote is not closed"},
      {"screens/RecyclePopup.screen", "UI_Recycle", "UI_Recycel",
       "RecyclePopup.screen:13: no phrase is called \"UI_Recycel\""},
      {"screens/RecyclePopup.screen", "red 0 214 420", "red 0 214 220",
       "RecyclePopup.screen:13: \"Wegwerfen\" (german) has a word that is too long"},
      {"screens/RecyclePopup.screen", "group 330 -40", "group 200 180", "share 95 x 139 of their touch areas"},
      {"screens/RecyclePopup.screen", "Button_Minus 0 0 170", "Button_Minus 0 0 90",
       "has a touch area of only 90 x 90"},
      {"screens/RecyclePopup.screen", "text ItemCount", "text ItemCont", "the game looks for the text \"ItemCount\""},
      {"screens/RecyclePopup.screen", "group Box {", "group Box", "RecyclePopup.screen:16: unmatched closing brace"},
      {"screens/Casino.screen", "sequence spin_prompt", "sequence spin_promt",
       "the game looks for the sequence \"spin_prompt\""},
      {"screens/HUDUpgrade.screen", "PanelFan     x 0 -1260", "Time x 0 -1260", "only groups and images can move"},
      {"screens/HUD.screen", "AlertFan x 0 1100 6 -24 9 0", "AlertFan x 0 1100 6 -24 5 0",
       "the frames must be in ascending order"},
      {"screens/HUDCampStatus.screen", "rep=13,0,92", "rep=11,0,92", "is 1002 high, but its rows cover only 920"},
      {"screens/menus.screen", "MenuLayerCredits", "MenuLayerCredit", "MenuLayerCredits is in no list"},
      {"screens/style.screen", "def close {", "def close { close", "\"close\" contains itself"}};
  ExpectNamed(cases, "screens", "screenc screens art out words");
}

TEST_F(ContentCompiler, ReportsErrorsInTranslations) {
  const Case cases[] = {
      {"words/german.csv", "Title,", "Titel,", "german.csv:2: expected the tag \"Title\""},
      {"words/german.csv", "{0}", "{1}", "has other placeholders"},
      {"words/french.csv", "Yes,Oui", "Yes,Oui mais seulement si tu veux", "has space for 22"},
      {"words/french.csv", "Yes,Oui", "Yes,", "french.csv:5: \"\" is empty"},
      {"words/french.csv", "Yes,Oui", "Yes,Oui !", "needs a no-break space"},
      {"words/french.csv", "Yes,Oui", "Yes,« Oui\u00a0»", "no-break spaces within its quotation marks"},
      {"words/french.csv", "Yes,Oui", "Yes,\"Mais « oui », oui\"", "no-break spaces within its quotation marks"},
      {"words/russian.csv", "Yes,Да", "Yes,نعم", "which the language does not use"},
      {"words/turkish.csv", "Yes,Evet", "Yes,\"Evet", "turkish.csv:5: a quote is not closed"},
      {"words/phrases.csv", "Yes,Yes,", "OK,Yes,", "\"OK\" is defined twice"},
  };
  ExpectNamed(cases, "words", "wordc words out");
}

TEST_F(ContentCompiler, AcceptsTheQuotationMarksOfEachLanguage) {
  const Case cases[] = {{"words/german.csv", "Yes,Ja", "Yes,Sag »ja« oder »›ja‹!«", ""},
                        {"words/german.csv", "Yes,Ja", "Yes,Sag «ja» oder «ja»!", ""},
                        {"words/german.csv", "Yes,Ja", "Yes,„Sag ‚ja‘ zu mir“", ""},
                        {"words/french.csv", "Yes,Oui", "Yes,«\u00a0Oui\u00a0» ou «\u00a0non\u00a0»", ""},
                        {"words/russian.csv", "Yes,Да", "Yes,Скажи «да»", ""}};
  for (const Case& change : cases) EXPECT_EQ(RunWith(change, "words", "wordc words out"), "") << change.is;
}

TEST_F(ContentCompiler, ReportsErrorsInArtAndFonts) {
  const Case art[] = {{"art/images.art", "take widgets", "take widgetz", "there is no drawing in \"widgetz\""},
                      {"art/images.art", "white Fill_32", "wite Fill_32", "\"wite\" is not allowed here"},
                      {"art/images.art", "size 720", "size 72o", "the size should be a whole number, not \"72o\""}};
  ExpectNamed(art, "art", "artc art/images.art out");
  const Case fonts[] = {
      {"fonts/interface.fonts", "20-7E", "7E-20", "\"7E-20\" is not a range of characters"},
      {"fonts/interface.fonts", "layer fill", "layer fil", "expected layer shadow"},
      {"fonts/interface.fonts", "Cantarell-ExtraBold", "Cantarell-Bald", "is its package installed?"}};
  ExpectNamed(fonts, "fonts", "fontc fonts/interface.fonts out/fonts");
}

TEST_F(ContentCompiler, ReportsErrorsInEffectsAndLand) {
  const Case effects[] = {
      {"effects/World.effects", "rate ", "rat ", "World.effects:7: an emitter has no key \"rat\""},
      {"effects/World.effects", "image   Rain", "image   Rian", "World.effects:5: no drawing is called \"Rian\""}};
  ExpectNamed(effects, "effects", "effects effects/World.effects effects/sprites out");
  const Case land[] = {
      {"land/Island.land", "\nground HomeMeadow", "\ngrund HomeMeadow", "Island.land:17: unknown word grund"},
      {"land/Island.land", "hold HomeMeadow", "hold Nowhere", "there is no ground Nowhere above this line"},
      {"land/Island.land", "coast rough", "coast ruff", "Island.land:11: \"coast\" has no key \"ruff\""},
      {"land/Island.scenery", "oak looks", "oak loks", "Island.scenery:8: \"kind\" has no key \"loks\""}};
  ExpectNamed(land, "land", "land land/Island.land out/World.palette out");
}

TEST_F(ContentCompiler, ReportsMisspeltKeysInModels) {
  ASSERT_TRUE(files::replace(m_folder / "models/hut.recipe",
                             "def post lean=0 {\n"
                             "  pole oak 0 0 0 lean 1 0 r=thick\n"
                             "}\n"
                             "model hut seed=3 paint=red {\n"
                             "  post oak 0 0 0 lean=.1 thick=.05 mir=x\n"
                             "  @9+ group 0 1 0 { roof paint 0 0 0 2 1 2 cover=plank }\n"
                             "}\n"));
  const char* file = "models/hut.recipe";
  const Case cases[] = {
      {file, "r=thick", "r=thick yaw=9", "hut.recipe:2: \"pole\" has no key \"yaw\""},
      {file, "seed=", "sede=", "hut.recipe:4: \"model\" has no key \"sede\""},
      {file, "paint=", "piant=", "hut.recipe:4: \"model\" has no key \"piant\""},
      {file, "lean=.1", "laen=.1", "hut.recipe:5: \"post\" has no key \"laen\" (possible keys: thick lean"},
      // Reported although no level uses this line.
      {file, "cover=", "covre=", "hut.recipe:6: \"roof\" has no key \"covre\""}};
  ExpectNamed(cases, "models", "modelc . out out/models.made");
}

}  // namespace
