#include "Kiv/SVG/SceneTools.h"
#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "engine/drawing/textures/Png.h"

namespace {

class TexturePageLoaderTest : public SceneTest {
 protected:
  TexturePageLoaderTest() { SVGHost::Get().texturePages = &m_loader; }
  // Adds a page of 1024 by 512 pixels. Each name is an image of 64 by 32 in its upper left corner.
  void AddPage(const std::string& file, const std::string& tag, const std::vector<std::string>& names = {"Wood"}) {
    std::string xml = "<pages><texturepage source='C:\\Art\\" + file + ".png' width='1024' height='512'><!-- art -->";
    for (const std::string& name : names) xml += "<i name='Icons\\" + name + ".png' x='0' y='0' w='64' h='32'/>";
    Write("AssetManager/UI/" + file + ".xml", xml + "</texturepage></pages>");
    m_loader.AddPageFile({.m_TexturePagePath = "UI/" + file + ".xml", .m_Tag = tag});
  }
  void WriteImage(const std::string& path) { Write(path, PngImage{2, 1, {0, 0}}.Write()); }

  TexturePageLoader& m_loader = Scenes::CreateObject("Pages").AddComponent<TexturePageLoader>();
};

TEST_F(TexturePageLoaderTest, ImagesOnLoadedPagesAreFoundFirst) {
  AddPage("Near", "HUD");
  AddPage("Far", "Shop");
  m_loader.LoadTexturePages();
  const auto wood = m_loader.GetTextureMapping("WOOD");
  ASSERT_TRUE(wood);
  EXPECT_EQ(wood->m_UVRange, Vector4(0, .9375f, .0625f, .0625f));
  EXPECT_EQ(wood->m_TexturePageRef->m_Name, "UI/Near");
  m_loader.ReloadTextures(std::vector<std::string>{"Shop"}, false);
  EXPECT_EQ(m_loader.GetTextureMapping("wood")->m_TexturePageRef->m_Name, "UI/Far");
  EXPECT_TRUE(wood->m_TexturePageRef->m_IsUnloaded);
  EXPECT_TRUE(wood->m_TexturePageRef->m_Material->m_Texture) << "an unloaded page has a plain texture";
  m_loader.ReloadTextures("HUD");
  EXPECT_EQ(m_loader.GetTextureMapping("wood"), wood);
  EXPECT_FALSE(m_loader.GetTextureMapping("stone"));
  EXPECT_FALSE(m_loader.DoesTextureExist("")) << "a comment is not an image";
}

TEST_F(TexturePageLoaderTest, ImageNamesIgnoreCase) {
  // Names of many lengths. They end in letters, in the ASCII characters next to the letters, or in umlauts.
  std::vector<std::string> names;
  for (size_t length = 0; length < 20; length++)
    for (const char* last : {"a", "z", "@", "`", "[", "{", "\xC3\x84", "\xC3\xA4"})
      names.push_back(std::string(length, 'n') + last);
  AddPage("Many", "", names);
  m_loader.LoadTexturePages();
  for (const std::string& name : names) {
    std::string upper = name;
    for (char& letter : upper) letter = letter >= 'a' && letter <= 'z' ? char(letter - 32) : letter;
    const auto mapping = m_loader.GetTextureMapping(upper);
    EXPECT_EQ(mapping ? mapping->m_Name : "", name);
    EXPECT_FALSE(m_loader.DoesTextureExist(name + "_"));
  }
}

TEST_F(TexturePageLoaderTest, PagesLoadFromPngBytesAndAMissingFileStopsLoading) {
  AddPage("Packed", "");
  WriteImage("AssetManager/UI/Packed.png.bytes");
  m_loader.AddPageFile({.m_TexturePagePath = "UI/Missing.xml", .m_Tag = ""});
  AddPage("Late", "", {"Stone"});
  m_loader.LoadTexturePages();
  const auto page = m_loader.GetFirstTexturePage();
  EXPECT_TRUE(page->m_Data->m_LoadFromBytes);
  m_loader.UnloadTextures();
  m_loader.ReloadTextures();
  ASSERT_TRUE(page->m_Texture);
  EXPECT_EQ(page->m_Texture->GetWidth(), 2);
  EXPECT_FALSE(m_loader.DoesTextureExist("Stone"));
}

TEST_F(TexturePageLoaderTest, AnImageUsesAPageOrALooseFileAndFollowsReloads) {
  AddPage("Near", "HUD");
  AddPage("Far", "Shop");
  WriteImage("AssetManager/SVG/PNG/Loose.png");
  m_loader.LoadTexturePages();
  SVGHierarchy scene;
  auto& image = scene.Create<SVGImage>();
  EXPECT_FALSE(image.SetTexture("Icons/Loose.png"));
  EXPECT_EQ(image.GetTextureSourceSize(), Vector2(2, 1));

  image.SetTexCoord0(Vector2(.5f));
  EXPECT_TRUE(image.SetTexture("SVG/PNG/Wood.PNG", true, {2, 1}));
  EXPECT_EQ(image.GetSize(), Vector2(128, 32));
  EXPECT_EQ(image.GetTexCoord0(), Vector2(0, .9375f));
  EXPECT_FALSE(image.SetTexture("Nowhere.png"));
  EXPECT_EQ(image.GetTexturePath(), "SVG/PNG/wood.png") << "the old image stays";

  m_loader.UnloadTextures("HUD");
  scene.RefreshAssets();
  EXPECT_EQ(image.GetTextureMapping()->m_TexturePageRef->m_Name, "UI/Far");
  EXPECT_EQ(SVGImage(image).GetSprite().m_material, image.GetTextureMapping()->m_TexturePageRef->m_Material);
}

}  // namespace
