/*
 * Builds small entity trees under m_scene and checks what passes from parent to child: position,
 * rotation, scale, colour, visibility and clipping. Other tests cover searching, copying, pivots
 * and anchors, and the links that remain when entities are moved or destroyed. Where drawing
 * matters, Draw renders the scene into the recording renderer and returns the x position of each
 * sprite, so the images of those tests get distinct positions that serve as their identity and
 * show the drawing order.
 */
#include "Kiv/SVG/SVGMetrics.h"
#include "Kiv/SVG/SceneTools.h"
#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "Kiv/SVG/scene/SVGHitBox.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/SVGText.h"
#include "engine/drawing/Drawing.h"

namespace {

using Box = SVGEntity::Bounds;

SVGImage& addImage(SVGEntity& parent, const char* name, Vector2 size = Vector2(10)) {
  auto& image = parent.Create<SVGImage>();
  image.SetName(name);
  image.SetSize(size);
  return image;
}

class SVGEntityTest : public SceneTest {
 protected:
  // Draws the scene and returns the x positions of the drawn images, which tell them apart.
  std::vector<int> Draw() {
    m_renderer.ClearSprites();
    m_scene.Render();
    std::vector<int> positions;
    // A sprite has four corners, the upper left one first, hence the step of 4.
    for (size_t i = 0; i < m_renderer.m_Corners.size(); i += 4)
      positions.push_back(int(m_renderer.m_Corners[i].position.x));
    return positions;
  }
  SVGImage& At(SVGEntity& parent, float x) {
    auto& image = addImage(parent, "");
    image.SetPositionX(x);
    return image;
  }
  SVGHierarchy m_scene;
};

TEST_F(SVGEntityTest, WorldPositionsFollowTheParents) {
  auto& group = m_scene.Create<SVGGroup>();
  auto& child = group.Create<SVGEntity>();
  group.SetPosition({100, 50, 0, 1});
  // The quarter turn maps (x, y) to (-y, x). The child's origin (10, 0) lands at (100, 60), and
  // its 4 by 2 box becomes 2 wide and 4 high, reaching from x 98 to 100 and from y 60 to 64.
  group.SetRotation(kPi / 2);
  child.SetPosition({10, 0, 0, 0});
  child.SetSize({4, 2});
  EXPECT_NEAR(child.GetWorldPosition().x, 100, 1e-4);
  EXPECT_NEAR(child.GetWorldPosition().y, 60, 1e-4);
  const Box bounds = child.GetBounds();
  EXPECT_NEAR(bounds.tl.x, 98, 1e-4);
  EXPECT_NEAR(bounds.br.y, 64, 1e-4);

  group.SetRotation(0.f);
  // The scale applies to the child's offset as well as its size: it starts at 100 + 2 * 10 = 120
  // and ends at 120 + 2 * 4 = 128.
  group.SetScale(Vector4(2, 2, 1, 1));
  EXPECT_NEAR(child.GetBounds().br.x, 128, 1e-4);
  EXPECT_TRUE(child.HitTest({121, 51}));
  EXPECT_FALSE(child.HitTest({120, 51})) << "the edge itself is outside";
}

TEST_F(SVGEntityTest, ColoursMultiplyDownTheTree) {
  auto& group = m_scene.Create<SVGGroup>();
  auto& child = addImage(group, "");
  child.SetColour({1, .5f, 1, .5f});
  group.SetOpacity(.5f);
  EXPECT_EQ(child.GetRenderColour(), (Colour{1, .5f, 1, .25f}));
  // Going back to full opacity must restore the child exactly, so the product may not accumulate
  // in the child.
  group.SetOpacity(1);
  EXPECT_EQ(child.GetRenderColour(), (Colour{1, .5f, 1, .5f}));
  group.CreatePivot();
  m_scene.SetOpacity(.5f);
  EXPECT_EQ(child.GetRenderColour(), (Colour{1, .5f, 1, .25f}))
      << "the pivot that a scrolling list creates passes the opacity on";
  // Going through Parent() works whether the child hangs on the group or on its pivot. Once
  // detached, it has no colour but its own.
  child.Parent()->RemoveChild(child);
  EXPECT_EQ(child.GetRenderColour(), child.GetColour());
}

TEST_F(SVGEntityTest, HiddenTransparentAndZeroScaledEntitiesAreNotDrawn) {
  auto& group = m_scene.Create<SVGGroup>();
  auto &one = At(group, 1), &two = At(group, 2);
  EXPECT_EQ(Draw(), (std::vector{1, 2}));
  one.SetVisible(false);
  EXPECT_EQ(Draw(), (std::vector{2}));
  one.SetVisible(SVGVisibility_Inherit);
  two.SetOpacity(.03f);
  EXPECT_EQ(Draw(), (std::vector{1}));
  group.SetVisible(false);
  one.SetVisible(true);
  // IsVisible answers for the entity's own setting here, although drawing stops at the hidden
  // group. With -1 the answer comes from the parent instead.
  EXPECT_TRUE(one.IsVisible());
  EXPECT_TRUE(Draw().empty()) << "nothing below a hidden group";
  one.SetVisible(-1);
  EXPECT_FALSE(one.IsVisible()) << "-1 means the same as the parent, which is hidden";
  group.SetVisible(true);
  group.SetScale(Vector4(0, 1, 1, 1));
  EXPECT_TRUE(Draw().empty());
  group.SetScale(Vector4(1));
  // The second image still has an opacity of .03, which counts as transparent, so it stays away.
  EXPECT_EQ(Draw(), (std::vector{1}));
}

TEST_F(SVGEntityTest, AClipBoxClipsItsLaterSiblingsOnly) {
  Drawing::SetSize(2000, 1000);
  SVGHost::Get().canvasSize = {2000, 1000};
  auto& group = m_scene.Create<SVGGroup>();
  At(group, 1);
  auto& box = group.Create<SVGHitBox>();
  // The box covers -250 to 250 on both axes. Clips are measured in halves of the canvas, 1000 by
  // 500 here, which gives .25 across and .5 down. Image 1 precedes the box and image 3 lies
  // outside its group, so both keep the clip that reaches beyond the screen.
  box.SetAnchor(Vector2(-250));
  box.SetSize(Vector2(500));
  box.SetClipBox(true, true);
  auto& inner = group.Create<SVGGroup>();
  At(inner, 2);
  At(m_scene, 3);
  EXPECT_EQ(Draw(), (std::vector{1, 2, 3}));
  const Vector4 none(-2, -2, 2, 2);
  EXPECT_EQ(m_renderer.m_Clips, (std::vector{none, Vector4(-.25f, -.5f, .25f, .5f), none}));

  m_scene.SetClipBox(true, true);
  Draw();
  EXPECT_EQ(m_renderer.m_Clip, none) << "a scene that clips itself does not clip the next one";
}

TEST_F(SVGEntityTest, GroupsOutsideTheScreenCanBeSkipped) {
  At(m_scene.Create<SVGGroup>(), 1);
  At(m_scene.Create<SVGGroup>(), 50).Parent()->SetPositionX(1950);
  // This image is off the screen too but is still drawn, because it hangs directly on the scene
  // and not in a group that can be skipped.
  At(m_scene, 3000);
  SVGHierarchy::SetScreenClipping(true, {0, 0}, {1920, 720});
  EXPECT_EQ(Draw(), (std::vector{1, 3000}));
  EXPECT_EQ(SVGMetrics::NodesClipped, 1);
}

TEST_F(SVGEntityTest, PivotAndAnchorHoldTheContentOfAGroup) {
  auto& group = m_scene.Create<SVGGroup>();
  addImage(*group.GetAnchor(), "inside");
  addImage(group, "beside");
  EXPECT_EQ(group.ImageCount(), 1);
  // The offset works through the pivot, which becomes the first child and moves "beside" down by
  // 30 even though that image was added before it.
  group.SetOffset({0, 30, 0, 0});
  EXPECT_EQ(group.FirstChild(), group.GetPivot());
  EXPECT_EQ(group.CreatePivot(), group.GetPivot());
  EXPECT_EQ(group.FindImage("beside")->GetWorldPosition().y, 30);
  EXPECT_EQ(group.GetImage(0)->GetName(), "inside");
  // Removing the anchor must not lose its content, which moves up to the group itself.
  group.RemoveAnchor();
  EXPECT_EQ(group.FindImage("inside")->Parent(), &group);
}

TEST_F(SVGEntityTest, TheOldBoundsExcludeHiddenImages) {
  auto& group = m_scene.Create<SVGGroup>();
  const auto add = [&](SVGEntity& entity, float x, bool visible) {
    entity.SetPositionX(x);
    entity.SetSize({5, 5});
    entity.SetVisible(visible);
  };
  // The three entities span 10 to 15, 20 to 25 and 30 to 35. The old bounds leave out the hidden
  // image but keep the hidden hit box and so end at 25, while GetBounds counts both and ends at
  // 35.
  add(group.GetAnchor()->Create<SVGImage>(), 10, true);
  add(group.GetAnchor()->Create<SVGHitBox>(), 20, false);
  add(group.GetAnchor()->Create<SVGImage>(), 30, false);
  EXPECT_EQ(group.GetBoundsOLD().tl, Vector2(10, 0));
  EXPECT_EQ(group.GetBoundsOLD().br, Vector2(25, 5));
  EXPECT_EQ(group.GetBounds().br, Vector2(35, 5));
}

TEST_F(SVGEntityTest, SearchesFindTheFirstEntityOfAClass) {
  auto& group = m_scene.Create<SVGGroup>();
  group.SetName("x");
  auto& first = addImage(group, "x");
  auto& second = addImage(m_scene, "x");
  // This call indexes the names, so the image added further down tests a search that the index
  // does not yet cover.
  m_scene.Serialize();
  EXPECT_EQ(m_scene.FindImage("x"), &first);
  EXPECT_EQ(m_scene.FindGroup("x"), &group);
  EXPECT_EQ(m_scene.FindText("x"), nullptr);
  addImage(m_scene, "later");
  EXPECT_TRUE(m_scene.FindImage("later")) << "added after the names were indexed";
  EXPECT_EQ(m_scene.FindNextChildByNameRecursive("x", &first), &second);
  EXPECT_EQ(m_scene.FindNextChildByNameRecursive("x", &second), nullptr);
}

TEST_F(SVGEntityTest, CopyingSkipsTypesThatCannotBeCopied) {
  auto& source = m_scene.Create<SVGGroup>();
  auto& group = source.GetAnchor()->Create<SVGGroup>();
  group.SetName("card");
  addImage(*group.GetAnchor(), "icon");
  // The anchor's own shift has to be copied along with its content, or the copied icon would not
  // be at x 7.
  group.GetAnchor()->SetPositionX(7);
  source.GetAnchor()->Create<SVGHitBox>();
  source.GetAnchor()->Create<SVGText>();
  auto& copy = m_scene.Create<SVGGroup>();
  copy.CopyChildren(&source);
  ASSERT_EQ(copy.GroupCount(), 1);
  EXPECT_EQ(copy.HitBoxCount(), 0);
  EXPECT_EQ(copy.GetText(0)->GetSVGEntityType(), SVGEntityType_Text);
  SVGGroup& card = *copy.GetGroup(0);
  EXPECT_EQ(card.GetName(), "card");
  ASSERT_EQ(card.ImageCount(), 1);
  EXPECT_EQ(card.GetImage(0)->GetWorldPosition().x, 7);
  EXPECT_EQ(SVGEntity(card).GetSVGEntityType(), SVGEntityType_Entity) << "a copy of the base class is no group";
  card.CopyChildren(&copy);
  EXPECT_EQ(card.GroupCount(), 0) << "a group cannot be copied into its own descendant";
}

// Destroying or moving an entity must leave no dangling pointer in its parent or children.
TEST_F(SVGEntityTest, EntitiesMayBeDestroyedInAnyOrder) {
  auto free = std::make_unique<SVGImage>();
  m_scene.AddChild(*free);
  free->AddChild(m_scene.Create<SVGEntity>());
  free->AddChild(m_scene);  // ignored, because an entity cannot be its own descendant
  EXPECT_EQ(m_scene.Parent(), nullptr);
  // The image dies while it is still a child of the scene and holds an entity that the scene
  // created, so links in both directions have to be undone.
  free.reset();
  for (GeNode* child = m_scene.FirstChild(); child; child = child->NextSibling()) EXPECT_EQ(child->Parent(), &m_scene);
  m_scene.Serialize();
  EXPECT_EQ(m_scene.GetNumHierarchyNodes(), 1);
}

TEST_F(SVGEntityTest, APanelKeepsItsCornersAndFillsFromTheLeft) {
  auto& panel = m_scene.Create<SVGPanel>();
  panel.SetSize({100, 30});
  panel.SetCornerSize(Vector2(10));
  // Returns the cell widths of the panel's top row, whose upper left corners lie at y 0. The
  // corners stay recorded afterwards, so a test can still look at the texture coordinates of that
  // drawing.
  const auto widthsOfFirstRow = [&] {
    Draw();
    std::vector<float> widths;
    const auto& corners = m_renderer.m_Corners;
    for (size_t i = 0; i < corners.size(); i += 4)
      if (corners[i].position.y == 0) widths.push_back(corners[i + 1].position.x - corners[i].position.x);
    return widths;
  };
  EXPECT_EQ(widthsOfFirstRow(), (std::vector<float>{10, 80, 10}));
  // Half of 100 is 50: the left cap takes 10 and the middle 40. At .05 just 5 remain, half of the
  // cap, and since the cap spans a third of the texture, it is cut at u 1/6.
  panel.SetHorizontalFillCrop(.5f);
  EXPECT_EQ(widthsOfFirstRow(), (std::vector<float>{10, 40}));
  panel.SetHorizontalFillCrop(.05f);
  EXPECT_EQ(widthsOfFirstRow(), (std::vector<float>{5}));
  EXPECT_FLOAT_EQ(m_renderer.m_Corners[1].uv.x, 1 / 6.f) << "the cap is cut, not squeezed";
  panel.SetHorizontalFillCrop(0);
  EXPECT_TRUE(widthsOfFirstRow().empty());
  panel.SetHorizontalFillCrop(1);
  EXPECT_EQ(widthsOfFirstRow().size(), 3u);
}

}  // namespace
