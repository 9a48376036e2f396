/*
 * Small scenes and animations are written in the binary, UIT, SVG and XML formats, loaded, and
 * compared with what the entities should hold. The binary ones come from SceneBytes, the others
 * stand as text in the tests. Many expected values are derived from the input, such as fractions
 * turned into units, bytes into colour parts and frames into seconds. Other tests fix what happens
 * to invalid or missing values: some stop the load, others are skipped or replaced by a default.
 */
#include "Kiv/SVG/SceneTools.h"
#include "Kiv/SVG/animation/SVGAnimationResource.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/scene/SVGHitBox.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/scene/SVGPath.h"
#include "engine/drawing/textures/Png.h"

namespace {

class SVGResourceTest : public SceneTest {};

// "Inside" counts four children, which are the four entities behind it. References from Entity()
// are used before the next call, since that can move the table.
SceneBytes makeScene() {
  SceneBytes scene;
  auto& group = scene.Entity(1, "Bar", 1);
  group.px = 10;
  // The group is shifted across and its anchor down, so the world position of the icon, (10, 5),
  // shows that both are applied.
  auto& anchor = scene.Entity(1 | 16, "Inside", 4);
  anchor.py = 5;
  auto& image = scene.Entity(2 | 8, "Icon");
  image.w = image.h = 20, image.ax = -10, image.c = 0x80FFFFFF;
  scene.Entity(5, "Box").w = 30;
  auto& text = scene.Entity(3 | 256 | 2048, "Label");
  text.w = 50;
  text.fontsize = 12, text.fontfamily = scene.Text("Debug"), text.fonttext = scene.Text("Hello");
  scene.Entity(4 | 16384, "Clip").w = 7;
  scene.Layer("(unused)");
  scene.Layer("Bar");
  scene.Frame(0, 0);
  scene.Frame(10, 100);
  scene.Sequence("In", 20, {{1, 2, 0}});
  return scene;
}

TEST_F(SVGResourceTest, LoadsABinaryScene) {
  // The file ends in .aeb but is asked for as .svg here and as .xml for the animation below. Both
  // requests must find the binary file.
  Write("AssetManager/SVG/HUD/Main.aeb", makeScene().File());
  SVGResource scene;
  ASSERT_TRUE(scene.Load("HUD/Main.svg"));
  EXPECT_TRUE(scene.IsUIT());
  EXPECT_EQ(scene.GetWidth(), 200);
  SVGGroup* bar = scene.FindGroup("Bar");
  ASSERT_TRUE(bar);
  EXPECT_EQ(bar->GetAnchor()->GetName(), "Inside");
  EXPECT_EQ(bar->ImageCount() + bar->PanelCount() + bar->TextCount() + bar->HitBoxCount(), 4);
  SVGImage* icon = scene.FindImage("Icon");
  EXPECT_FALSE(icon->IsVisible());
  EXPECT_EQ(Vector2(icon->GetWorldPosition()), Vector2(10, 5));
  // The highest byte of the colour 0x80FFFFFF is the opacity, 128 of 255.
  EXPECT_FLOAT_EQ(icon->GetOpacity(), 128 / 255.f);
  SVGText* label = scene.FindText("Label");
  EXPECT_EQ(label->GetText(), "Hello");
  EXPECT_EQ(label->GetFontSize(), 12);
  EXPECT_EQ(label->GetAlignmentHorz(), SVGTextAlignmentHorz_Centre);
  EXPECT_EQ(label->GetAlignmentVert(), SVGTextAlignmentVert_Bottom);
  EXPECT_TRUE(scene.FindHitBox("Clip")->IsClipBox());

  SVGAnimationResource animation;
  animation.Load("HUD/Main.xml");
  const SVGAnimation* in = animation.FindSequence("in");
  ASSERT_TRUE(in);
  // 20 frames at 10 a second are 2 seconds.
  EXPECT_EQ(in->GetLength(), 2);
  // The file has two keys, the last at 1 second. The third repeats it at the end.
  EXPECT_EQ(in->GetNode(0).NumKeys(), 3) << "the last pose is held to the end";
  SVGResource::BindHierarchyToAnimation(scene.GetHierarchy(), animation);
  // Layer 1 is "Bar", so the group gets the id of that index.
  EXPECT_EQ(bar->GetAnimationId(), SVGResource::BoundId(1));
}

TEST_F(SVGResourceTest, ReadsSpecialBinaryRecords) {
  SceneBytes bytes;
  // The three children are "Box", "Unknown" and "Last". "BelowUnknown" belongs to the unknown
  // record and must be skipped with it, otherwise "Last" would end up under the wrong parent.
  auto& group = bytes.Entity(1, "T\xFCr", 3);
  group.sx = .5f, group.sy = 2;
  auto& panel = bytes.Entity(5, "Box");
  panel.w = panel.h = 100;
  bytes.Entity(7, "Unknown", 1);
  bytes.Entity(2, "BelowUnknown");
  bytes.Entity(2, "Last");
  // The rest is too short for a record and must not be read as one.
  bytes.entities += "half a record";
  // Removes the zero behind "Last", the text added last, so its name ends where the table ends.
  bytes.strings.pop_back();
  SVGResource scene;
  ASSERT_TRUE(scene.ParseAEB(bytes.File()));
  ASSERT_TRUE(scene.FindGroup("Tür")) << "Latin-1 names are converted to UTF-8";
  const Vector2 corners = scene.GetHierarchy().Find<SVGPanel>("Box")->GetCornerSize();
  EXPECT_FLOAT_EQ(corners.x, 33.3f);
  // A corner is 33.3 of the panel's 100. Across, the group shrinks and the corner stays as it is;
  // down, the group stretches by 2, so the corner is halved to 16.65.
  EXPECT_FLOAT_EQ(corners.y, 16.65f) << "a scaled-up group does not enlarge the corners";
  EXPECT_FALSE(scene.Find("BelowUnknown"));
  ASSERT_TRUE(scene.FindImage("Last")) << "the table ends without a terminator";
  EXPECT_EQ(scene.FindImage("Last")->Parent(), scene.FindGroup("Tür"));
}

TEST_F(SVGResourceTest, AnInvalidValueStopsTheLoadAndKeepsWhatCameBefore) {
  // Each element has one value with too few parts, a wrong digit or no end. "Bad.UIT" also shows
  // that the case of the extension does not matter.
  const std::pair<const char*, const char*> cases[] = {
      {"Bad.uit", "<image c='255 128'/>"},     {"Bad.UIT", "<text sc='1 2 x'/>"},
      {"Bad.uit", "<box9 split='1,2,3'/>"},    {"Bad.uit", "<box9 split='1,2,3,x'/>"},
      {"Bad.svg", "<image fill='#12345G'/>"},  {"Bad.svg", "<text style='stroke:#;'/>"},
      {"Bad.svg", "<g transform='scale(2 '/>"}};
  for (const auto& [file, element] : cases) {
    SCOPED_TRACE(element);
    Write(std::string("AssetManager/SVG/") + file,
          std::string("<scene><image id='Before'/>") + element + "<image id='Behind'/></scene>");
    SVGResource scene;
    EXPECT_FALSE(scene.Load(file));
    // The load fails, but the image read before the invalid element stays in the scene.
    EXPECT_TRUE(scene.GetHierarchy().FastFind("Before", typeid(SVGImage)));
    EXPECT_FALSE(scene.Find("Behind"));
  }
}

TEST_F(SVGResourceTest, SvgAttributesSetPositionAndOpacity) {
  // The comma in "1,200" separates thousands. Translations add up, so 10 and 1 make 11, but one
  // behind a rotation is ignored. A number that cannot be read becomes 0 in a translation and 1 in
  // a scale, and scale(2) leaves the height at 1. The opacity attribute wins over the style. In
  // #FF000033 the last byte is the opacity, 51 / 255 = .2.
  const struct {
    const char* attributes;
    // Cases that leave out scale and opacity expect 1 for both.
    Vector2 position, scale = Vector2(1);
    float opacity = 1;
  } cases[] = {{"x='1,200' y='0'", {1200, 0}},
               {"x='12' transform='translate(10,20)'", {0, 0}},
               {"transform='translate(10, 20) translate(1) '", {11, 20}},
               {"transform='translate(no 5) scale(2) '", {0, 5}, {2, 1}},
               {"transform='rotate(45 1 1) translate(5 5) scale(no 3) '", {0, 0}, {1, 3}},
               {"opacity='0'", {0, 0}},
               {"style='opacity:0.5; stroke-opacity:1'", {0, 0}, {1, 1}, .5f},
               {"style='opacity:0.5' opacity='0.25'", {0, 0}, {1, 1}, .25f},
               {"style='fill:#FF000033;'", {0, 0}, {1, 1}, .2f}};
  for (const auto& [attributes, position, scale, opacity] : cases) {
    SCOPED_TRACE(attributes);
    Write("AssetManager/SVG/One.svg", std::string("<svg><image id='It' ") + attributes + "/></svg>");
    SVGResource scene;
    ASSERT_TRUE(scene.Load("One.svg"));
    EXPECT_EQ(Vector2(scene.Find("It")->GetPosition()), position);
    EXPECT_EQ(Vector2(scene.Find("It")->GetScale()), scale);
    EXPECT_FLOAT_EQ(scene.Find("It")->GetOpacity(), opacity);
  }
}

TEST_F(SVGResourceTest, TwoHexadecimalDigitsMakeAByte) {
  // Only the first two digits count: "a0c" is read as a0, which is 10 * 16 = 160.
  for (const auto& [digits, value] : {std::pair("FF", 255), {"ff", 255}, {"09", 9}, {"a0c", 160}})
    EXPECT_EQ(SVGResource::HexToDec(digits), value) << digits;
}

TEST_F(SVGResourceTest, TextureNamesStartAtTheirFolderAndCanBeSubstituted) {
  // Backslashes become slashes, and what stands before the PNG folder is dropped. A path without
  // that folder gets it put in front, which doubles the slash in the next case.
  EXPECT_EQ(SVGResource::ExtractFilename("..\\art\\PNG\\Icons\\coin.png"), "PNG/Icons/coin.png");
  EXPECT_EQ(SVGResource::ExtractFilename("/coin.png"), "PNG//coin.png");
  // Only the new picture exists, so a texture on the path proves that the substitution took place.
  // The file's "images/old.png" first becomes "PNG/old.png", the name under which it is
  // substituted.
  Write("AssetManager/SVG/PNG/new.png", PngImage{1, 1, {0}}.Write());
  Write("AssetManager/SVG/One.uit", "<uit><path id='It' xlink:href='images/old.png'/></uit>");
  SVGResource scene;
  // Must come before the load, which is when the textures are looked up.
  scene.SetTextureSubstitution("PNG/old.png", "PNG/new.png");
  ASSERT_TRUE(scene.Load("One.uit"));
  EXPECT_TRUE(scene.GetHierarchy().Find<SVGPath>("It")->GetTextureMapping());
}

TEST_F(SVGResourceTest, LoadsAUitScene) {
  Write("AssetManager/SVG/Map.uit", R"(<uit width="400" height="300" fill="#336699">
    <rect><g id="Road" dx="10" sx="2" sy="3" r="90">
      <image id="Sign" width="200" height="100" ax="0.5" ay="0.5" c="255 128 0" o="0.5" xlink:href="a/PNG/Sign.png"/>
      <box9 id="Box" width="40" height="20" split="0.25,0.5,0,0"/>
      <path id="Way" cp="0,0 10,5 bad 20,0"/>
      <text id="Label" width="50" height="20" fontSize="18" textTag="Hello" hAlign="eLeft"/>
      <text width="wide"/>
    </g></rect>
    <animations fps="25"><anim name="Go" length="100">
      <e name="Sign"><k t="50" dx="7" dy="8"/></e><e name="Box" nobind="false"><k t="0"/></e>
    </anim></animations></uit>)");
  SVGResource scene;
  ASSERT_TRUE(scene.Load("Map.uit"));
  SVGImage* sign = scene.FindImage("Sign");
  ASSERT_TRUE(sign);
  // The anchor is given as a fraction and stored as a shift: -.5 * 200 and -.5 * 100.
  EXPECT_EQ(sign->GetAnchor(), Vector2(-100, -50));
  EXPECT_EQ(sign->GetColour(), (Colour{1, 128 / 255.f, 0, .5f}));
  // The elements of a group hang below its anchor, not directly below the group.
  EXPECT_EQ(sign->Parent(), scene.FindGroup("Road")->GetAnchor());
  // The first two split values are fractions of the size: .25 * 40 and .5 * 20 are both 10.
  EXPECT_EQ(scene.GetHierarchy().Find<SVGPanel>("Box")->GetCornerSize(), Vector2(10));
  // The unreadable point is left out, and the one behind it is still read.
  EXPECT_EQ(scene.GetHierarchy().Find<SVGPath>("Way")->GetPoints().size(), 3u);
  EXPECT_EQ(scene.FindText("Label")->GetAlignmentVert(), SVGTextAlignmentVert_Middle);
  const SVGText* unnamed = scene.FindGroup("Road")->GetText(1);
  EXPECT_EQ(unnamed->GetTextBoxSize(), Vector2(0, 1)) << "the width is invalid, and the height is missing";
  EXPECT_EQ(unnamed->GetSVGSourceFormat(), eSVG);
  // The last byte of #336699 is 0x99, and 153 / 255 = .6.
  EXPECT_FLOAT_EQ(scene.GetClearColour().b, .6f);

  SVGAnimationResource* animation = scene.GetAnimationResource();
  ASSERT_TRUE(animation);
  const SVGAnimation* go = animation->GetSequence(0);
  // "Box" has the attribute nobind and gets no node, even though its value is "false".
  ASSERT_EQ(go->NumNodes(), 1);
  // Frame 50 at 25 frames a second is at 2 seconds, and the length of 100 frames makes 4.
  EXPECT_EQ(go->GetNode(0).GetKey(0).Time, 2);
  EXPECT_EQ(go->GetNode(0).GetKey(0).Data.m_Colour.a, .5f) << "taken from the entity";
  EXPECT_EQ(go->GetLength(), 4);
}

TEST_F(SVGResourceTest, LoadsAnSvgScene) {
  // The x in the delimiter is needed, because translate(1,2) is followed by a quote, which would
  // end a plain raw string.
  Write("AssetManager/SVG/Old.svg", R"x(<svg width="800" height="600"><metadata/>
    <g id="Coin"><g anchor="1" transform="translate(5 6) ">
      <image id="Other" width="20" height="20" xlink:href="Coin.png"/></g></g>
    <g id="Row" transform="translate(10 20) rotate(30) translate(5 5) ">
      <rect id="TextFit1" x="1" y="2" width="30" height="40"/>
      <text id="Name" style="font-size:24px;fill:#FF0000;text-anchor:middle;">
        Words</text>
      <image id="9Box:Frame" width="60" height="30" xlink:href="Frame.png" transform="translate(1,2)"/>
      <rect id="HitBox1" x="3" width="9" height="9"/>
      <image id="Sound" xlink:href="pop.wav"/>
    </g></svg>)x");
  SVGResource scene;
  ASSERT_TRUE(scene.Load("Old.svg"));
  EXPECT_FALSE(scene.IsUIT());
  SVGImage* coin = scene.FindImage("Coin");
  ASSERT_TRUE(coin) << "a group of one image becomes that image";
  // The inner group with the anchor attribute is gone as well; its translation became the anchor
  // of the image.
  EXPECT_EQ(coin->GetAnchor(), Vector2(5, 6));
  SVGGroup* row = scene.FindGroup("Row");
  EXPECT_EQ(Vector2(row->GetPosition()), Vector2(10, 20)) << "translations after a rotation are ignored";
  SVGText* name = scene.FindText("Name");
  // The line break behind the tag is dropped, but the blanks before the word are kept.
  EXPECT_EQ(name->GetText(), "        Words");
  EXPECT_EQ(name->GetFontSize(), 24);
  // The text has no size of its own. The rectangle "TextFit1" before it provides the box, and its
  // name the way of fitting.
  EXPECT_EQ(name->GetTextBoxType(), SVGTextBox_Fit);
  EXPECT_EQ(name->GetTextBoxSize(), Vector2(30, 40));
  EXPECT_EQ(name->GetAlignmentHorz(), SVGTextAlignmentHorz_Centre);
  EXPECT_TRUE(scene.GetHierarchy().Find<SVGPanel>("9Box:Frame"));
  EXPECT_EQ(scene.FindHitBox("HitBox1")->GetPosition().x, 3);
  // An image that refers to a sound file makes no entity.
  EXPECT_FALSE(scene.Find("Sound"));
}

TEST_F(SVGResourceTest, LoadsAnXmlAnimation) {
  // Bound names are numbered depth first: "Root" is 0, "Leaf" 1 and "Last" 2. Track 2 therefore
  // moves "Last", and as the only track it becomes node 0.
  Write("AssetManager/SVG/Move.xml", R"(<animation version="2"><meta framerate="20">
    <markers><marker id="open" time="1" event="Pop"/></markers>
    <binding><b name="Root"><b name="Leaf"/></b><b name="Last"/></binding></meta>
    <sequence name="Go" duration="3"><track id="2"><frame time="1"><p>10 20 0</p><r>90</r><s>bad</s></frame>
    <frame time="2"><p>30,20,0</p></frame></track></sequence></animation>)");
  SVGAnimationResource animation;
  animation.Load("Move.xml");
  ASSERT_EQ(animation.GetNumSequences(), 1);
  const SVGAnimation& go = *animation.GetSequence(0);
  EXPECT_EQ(go.GetRemap(2), 0);
  EXPECT_EQ(go.GetNode(0).GetName(), "Last");
  // Commas separate numbers as well as blanks do, and the invalid scale in the first frame does
  // not stop the second from being read.
  EXPECT_EQ(go.GetNode(0).GetKey(1).Data.m_Position, Vector2(30, 20));
  // The second frame has no rotation and takes over the 90 degrees of the first, stored in
  // radians.
  EXPECT_FLOAT_EQ(go.GetNode(0).GetKey(1).Data.m_Rotation, kPi / 2);
  // The given duration counts, although the last frame is at 2.
  EXPECT_EQ(go.GetLength(), 3);
  ASSERT_TRUE(animation.FindMarker("open"));
  EXPECT_EQ(animation.FindMarker("open")->m_EventName, "Pop");
}

}  // namespace
