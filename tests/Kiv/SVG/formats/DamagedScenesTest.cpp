/*
 * Scene files in three formats are cut short or changed value by value, then loaded, animated and
 * drawn. Each good file holds many kinds of elements, so that damage reaches many parts of the
 * readers. Show() does the work for one file, and ExpectCutsAreRefused() and SpoilEveryValue()
 * call it for the variants. Cut files must be refused and draw nothing; for changed text values it
 * is enough that Show() returns.
 */
#include <regex>

#include "Kiv/SVG/SceneTools.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/scene/SVGNode.h"
#include "Kiv/SVG/sprites/TexturePageLoader.h"
#include "Kiv/SVG/text/FontResource.h"

// Damaged scene files must not crash the game. The sanitizers also find invalid reads that do not crash it.

namespace {

// The counts build the tree: "Bar" holds "Inside", which holds five entities from "Icon" to
// "Room", and "Lost" lies below "Room". References from Entity() are used up before the next
// entity is added.
SceneBytes everyRecord() {
  SceneBytes scene;
  scene.Entity(1 | 32, "Bar", 1);
  scene.Entity(1 | 16, "Inside", 5);
  scene.Entity(2, "Icon").source = scene.Text("PNG/Dot.png");
  auto& panel = scene.Entity(5, "Box");
  panel.w = panel.h = 30;
  auto& text = scene.Entity(3 | 256 | 2048, "Label");
  // The test font has only the slash, code 47. \xE4 is a letter in Latin-1 that is not valid UTF-8
  // on its own and has no glyph here.
  text.w = 50, text.fontsize = 12, text.fontfamily = scene.Text("Slash"), text.fonttext = scene.Text("// /\xE4");
  scene.Entity(4 | 16384, "Clip").w = 7;
  scene.Entity(4 | 4096, "Room", 1);
  scene.Entity(2, "Lost");
  scene.Layer("(unused)");
  scene.Layer("Bar");
  scene.Frame(0, 0), scene.Frame(10, 100);
  // The sequence lasts 20 frames but its keys end at 10, so the second half has to be filled by
  // the reader.
  scene.Sequence("In", 20, {{1, 2, 0}});
  SceneBytes::Put(scene.markers, Aeb::AebMarker{scene.Text("Half"), -1, 0, 1});
  return scene;
}

// Numbers stand behind a quote, a parenthesis, a blank, a comma or a colon, where
// SpoilEveryValue() finds them.
const char* const kEveryUitElement = R"(<uit width="400" height="300" fill="#336699">
  <a><g id="Road" dx="10" dy="1" sx="2" sy="3" r="90">
    <image id="Sign" width="200" height="100" ax="0.5" ay="0.5" c="255 128 0" o="0.5" xlink:href="a/PNG/Dot.png"/>
    <box9 width="40" height="20" split="0.25,0.5,0,0"/><path cp="0,0 10,5 20,0" xlink:href="Dot.png"/>
    <text id="Label" width="50" height="20" font="Slash" fontSize="18" textTag="// /" sc="1 2 3" hAlign="eLeft"/>
  </g></a>
  <animations fps="25"><anim name="Go" length="100">
    <e name="Sign"><k t="0" i-r="5"/><k t="50" dx="7" dy="8" sx="1" sy="2" o="1"/></e>
  </anim></animations></uit>)";

// In this format names can decide what an element becomes, as with "9box:Coin" and "ClipBox", so
// cutting a name is damage too.
const char* const kEverySvgElement = R"x(<svg width="800" height="600">
  <g id="Coin" dropshadow="opacity:1;angle:45;distance:3"><g anchor="1" x="1" y="2">
    <image id="9box:Coin" width="20" height="20" xlink:href="Dot.png" fill="#102030" opacity="0.5"/></g></g>
  <g id="Row" transform="translate(10 20) scale(2,3) rotate(30) ">
    <rect id="TextBox1" x="1" y="2" width="30" height="40"/><rect id="ClipBox" width="9" height="9"/>
    <text font-family="Slash" font-size="9" style="font-size:24px;fill:#FF0000;stroke:#000;text-align:end;opacity:1">
      // <tspan id="Part" x="3">/</tspan></text>
  </g></svg>)x";

class DamagedScenesTest : public SceneTest {
 protected:
  DamagedScenesTest() {
    // Show() writes with a plain stream, which does not create folders.
    files::makeFolder(m_folder + "/AssetManager/SVG");
    Write("AssetManager/Fonts/Slash.xml",
          "<Font><Header><Bitmap Count='1'/><Stats Entries='1'/></Header>"
          "<Font Index='0' BitmapIndex='0' BitmapWidth='9' BitmapHeight='9'>"
          "<Char C='47' W='9' H='9' BW='9' BH='9'/></Font></Font>");
    // The texture page knows Dot.png, so images find a texture although no such picture is on
    // disk.
    auto& pages = Scenes::CreateObject("Pages").AddComponent<TexturePageLoader>();
    Write("AssetManager/Dots.xml", "<texturepage width='9' height='9'><i name='Dot.png' w='1' h='1'/></texturepage>");
    pages.AddPageFile({.m_TexturePagePath = "Dots.xml", .m_Tag = ""});
    pages.LoadTexturePages();
    SVGHost::Get().texturePages = &pages;
    KIVNode::g_PollRate = .025f;
  }

  // Loads and draws the file as a menu would. Returns whether it could be read.
  bool Show(const std::string& name, const std::string& bytes) {
    // This runs thousands of times, and files::replace would wait for the disk each time.
    const std::string path = m_folder + "/AssetManager/SVG/" + name;
    std::filesystem::remove(path);
    // The stream is a temporary and closes at the end of this statement, so the bytes are written
    // before the node reads them.
    std::ofstream(path, std::ios::binary) << bytes;
    SVGNode node;
    node.SetSVGFile(name);
    // The same file also goes through the animation reader, which meets the same damage.
    node.SetAnimationFile(name);
    m_renderer.ClearSprites();
    node.Animate();
    node.Render(0);
    node.GetHierarchy()->GetBounds();
    // A separate resource loads the file again just for the result.
    return SVGResource().Load(name);
  }
  size_t QuadsDrawn() const { return m_renderer.m_Corners.size() / 4; }

  void ExpectCutsAreRefused(const std::string& name, const std::string& good) {
    // The whole file has to load and draw first, otherwise refusing the shorter ones would prove
    // nothing. Twelve quads are nine parts of a panel and three slashes.
    ASSERT_TRUE(Show(name, good));
    ASSERT_GE(QuadsDrawn(), 12u) << "a panel and letters at least";
    // Starts with an empty file and ends one byte before the complete one.
    for (size_t length = 0; length < good.size(); length++) {
      EXPECT_FALSE(Show(name, good.substr(0, length))) << length;
      EXPECT_EQ(QuadsDrawn(), 0u) << length;
    }
  }
  // Each value in turn is cut at every length, and each number within it replaced.
  void SpoilEveryValue(const std::string& name, const std::string& good) {
    // Hands over the position and length of the first group only, so quotes and separators around
    // a value stay intact.
    const auto forEach = [&](const char* pattern, const auto& spoil) {
      const std::regex wanted(pattern);
      for (std::sregex_iterator found(good.begin(), good.end(), wanted), end; found != end; ++found)
        spoil(size_t(found->position(1)), size_t(found->length(1)));
    };
    forEach("=\"([^\"]*)\"", [&](size_t at, size_t length) {
      // For "255 128 0" this makes nine files, from an empty value to "255 128 " without the last
      // digit.
      for (size_t kept = 0; kept < length; kept++) Show(name, std::string(good).erase(at + kept, length - kept));
    });
    forEach("[\"( ,:]([0-9.]+)", [&](size_t at, size_t length) {
      // 2147483648 is one more than a signed 32-bit integer holds. 3e38 still fits a float but
      // overflows when doubled, and 1e99 does not fit at all.
      for (const char* bad : {"0", "-1", "2147483648", "1e-38", "3e38", "-3e38", "1e99", "nan", "inf", "x"})
        Show(name, std::string(good).replace(at, length, bad));
    });
  }

  FontManager m_fonts;
};

TEST_F(DamagedScenesTest, SurvivesTruncatedAndCorruptedBinaryFiles) {
  const std::string good = everyRecord().File();
  ExpectCutsAreRefused("Scene.aeb", good);
  // Replaces the four bytes at every position, because tables are not aligned.
  for (size_t at = 0; at + 4 <= good.size(); at++) {
    int32_t old = 0;
    std::memcpy(&old, &good[at], sizeof old);
    // Old values are shifted by one to hit counts and offsets at their limits. The sums are made
    // in 64 bits, as the old value may be the largest integer. 0x7F7FFFFF, read as a float, is the
    // largest finite one.
    for (const int64_t value : {-1ll, 0ll, old - 1ll, old + 1ll, 1000ll, 0x7F7FFFFFll, 0x7FFFFFFFll, -0x80000000ll}) {
      std::string bad = good;
      const auto word = int32_t(value);
      std::memcpy(&bad[at], &word, sizeof word);
      // Many changes leave a readable file. If it is refused, nothing of it may be drawn.
      EXPECT_TRUE(Show("Scene.aeb", bad) || QuadsDrawn() == 0) << at << ": " << value;
    }
  }
}

TEST_F(DamagedScenesTest, SurvivesTruncatedAndCorruptedUitFiles) {
  ExpectCutsAreRefused("Scene.uit", kEveryUitElement);
  SpoilEveryValue("Scene.uit", kEveryUitElement);
}

TEST_F(DamagedScenesTest, SurvivesTruncatedAndCorruptedSvgFiles) {
  ExpectCutsAreRefused("Scene.svg", kEverySvgElement);
  SpoilEveryValue("Scene.svg", kEverySvgElement);
}

TEST_F(DamagedScenesTest, RefusesEndlessNesting) {
  const auto nested = [](int depth) {
    std::string open, close;
    for (int i = 0; i < depth; i++) open += "<g id='g'>", close += "</g>";
    return open + close;
  };
  for (const char* name : {"Deep.uit", "Deep.svg"}) {
    EXPECT_TRUE(Show(name, nested(150)));
    // A reader that calls itself for each level would run out of stack here.
    EXPECT_FALSE(Show(name, nested(100000)));
  }
  SceneBytes deep;
  // Each entity has one child, the next record, except the last one, where i is 0.
  for (int i = 100000; i >= 0; i--) deep.Entity(1, "g", i > 0);
  EXPECT_FALSE(Show("Deep.aeb", deep.File()));
}

}  // namespace
