/*
 * Runs the CharacterRenders scene for a fixed number of steps and checks the PNG files it leaves
 * below the current directory. One test draws the real data through OpenGL ES and counts opaque
 * pixels; the other uses a recording backend and a small made-up database to see which entries get
 * an image. Both change to a temporary folder first, because the images are looked up by relative
 * path.
 */
#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>
#include <set>

#include "BuildPaths.h"
#include "DataFolder.h"
#include "RecordingGraphics.h"
#include "core/shell/GameComponents.h"
#include "engine/app/Window.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/backends/GlesGraphics.h"
#include "engine/drawing/textures/Png.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"
#include "villagers/characters/CharacterDatabase.h"

namespace {

TEST(CharacterRenderTool, RendersEveryAppearance) {
  Resources::SetFolder(dataFolder());
  Window window;
  std::string error;
  // GL needs a window's context, so the window comes before the graphics. Where none can be
  // opened, the test is skipped instead of failing.
  if (!window.Open(64, 64, true, true, error)) GTEST_SKIP() << "this machine cannot draw: " << error;
  Drawing::SetGraphics(std::make_unique<GlesGraphics>());
  std::filesystem::current_path(testing::TempDir());
  addGameComponents();
  ASSERT_TRUE(Scenes::LoadNow("CharacterRenders"));
  const CharacterDatabase& looks = CharacterDatabase::Instance();
  // A fixed budget: an image that is not written within 600 steps fails the read below.
  for (int frame = 0; frame < 600; frame++) {
    Clock::BeginStep(Clock::kStep);
    Scenes::Step();
    Scenes::EndFrame();
  }
  EXPECT_GT(looks.GetNumCharacterIDS(), 0);
  for (int i = 0; i < looks.GetNumCharacterIDS(); i++) {
    const std::string& id = looks.GetCharacterID(i);
    const auto file = files::read("CharacterRenders/" + id + ".png");
    ASSERT_TRUE(file) << id;
    PngImage image;
    ASSERT_TRUE(image.Read(*file)) << id;
    // The top byte is the alpha value. The lower bound catches an image with almost nothing drawn,
    // the upper one an image whose background was filled in.
    const auto opaque = std::ranges::count_if(image.pixels, [](uint32_t pixel) { return pixel >> 24 > 0; });
    EXPECT_GT(opaque, 200'000) << id;
    EXPECT_LT(opaque, 900'000) << id;
  }
  Scenes::Clear();
  Drawing::SetGraphics(nullptr);
}

using CharacterRenderToolTest = DataFolderTest;

TEST_F(CharacterRenderToolTest, SkipsMissingModelsAndUnsafeFileNames) {
  namespace fs = std::filesystem;
  // NoData is listed without an entry, NoModel names a prefab that is not written here, and
  // "../Outside" would leave the image folder. Last stands behind them, so its image shows that
  // none of them ends the run.
  Write("Database/CharacterDatabase.json", R"({
    "CharacterAssignmentOrder": ["First", "NoData", "NoModel", "../Outside", "Last"],
    "Characters": {"First": {"AssetPrefab": "Body"}, "NoModel": {"AssetPrefab": "Nothing"},
                   "../Outside": {"AssetPrefab": "Body"}, "Last": {"AssetPrefab": "Body"}}})");
  Write("Body.objects", "object Body {\n}");
  // Links the rest of the real data beside the made-up database. Database has to be left out,
  // since create_symlink throws when the name already exists.
  for (const auto& entry : fs::directory_iterator(dataFolder()))
    if (entry.path().filename() != "Database") fs::create_symlink(entry, m_folder / entry.path().filename());
  fs::current_path(m_folder);
  Drawing::SetGraphics(std::make_unique<RecordingGraphics>());
  addGameComponents();
  ASSERT_TRUE(Scenes::LoadNow("CharacterRenders"));
  for (int frame = 0; frame < 100; frame++) {
    Clock::BeginStep(Clock::kStep);
    Scenes::Step();
    Scenes::EndFrame();
  }
  const std::set<fs::path> images(fs::directory_iterator("CharacterRenders"), {});
  EXPECT_EQ(images, (std::set<fs::path>{"CharacterRenders/First.png", "CharacterRenders/Last.png"}));
  // "CharacterRenders/../Outside.png" would end up here, beside the folder, where the set above
  // cannot see it.
  EXPECT_FALSE(fs::exists("Outside.png"));
}

}  // namespace
