/*
 * Writes material files into the test's data folder and loads them by name, checking that the
 * values reach their fields and that one unknown key makes the whole load fail.
 */
#include "DataFolder.h"
#include "engine/drawing/materials/Material.h"

namespace {

using MaterialLoading = DataFolderTest;

TEST_F(MaterialLoading, ReadsMaterialsAndRejectsUnknownKeys) {
  Write("Sea.material", "material Sea colour=#ff000080 tiling=2 queue=1220\nvalue _Wave 1 2\n");
  Write("Wrong.material", "material Sea shine=1\n");
  const auto sea = Resources::LoadMaterial("Sea");
  ASSERT_TRUE(sea);
  EXPECT_EQ(sea->m_Name + sea->m_Shader, "SeaSea");
  EXPECT_EQ(sea->m_Colour.r, 1);
  EXPECT_EQ(sea->m_TextureTiling, Vector2(2));
  EXPECT_EQ(sea->m_RenderQueue, 1220);
  // Only two numbers are given, so the others become 0.
  EXPECT_EQ(sea->m_Values["_Wave"], Vector4(1, 2, 0, 0));
  EXPECT_EQ(Resources::LoadMaterial("Sea"), sea);
  EXPECT_EQ(Resources::LoadMaterial("Wrong"), nullptr);
}

}  // namespace
