/*
 * Draws panels, paths, rings, waves and shattered images on their own, without a scene, and checks
 * the quads they are made of. Draw clears the recording, renders one entity and returns its quad
 * count; Corner and Vertex then read that latest drawing, so they must follow the Draw they refer
 * to. A separate test checks the spline interpolation by itself.
 */
#include "Kiv/SVG/SceneTools.h"
#include "Kiv/SVG/scene/SVGDonut.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/scene/SVGPath.h"
#include "Kiv/SVG/scene/SVGShatter.h"
#include "Kiv/SVG/scene/SVGWave.h"
#include "core/framework/KIVNode.h"

namespace {

// The entities that are drawn as many quads.
class SVGShapesTest : public SceneTest {
 protected:
  size_t Draw(SVGEntity& entity) {
    m_renderer.ClearSprites();
    entity.Render();
    return m_renderer.m_Corners.size() / 4;
  }
  // Corners count upper left, upper right, lower left, lower right; y grows down.
  const SpriteVertex& Vertex(size_t quad, size_t corner) const { return m_renderer.m_Corners.at(quad * 4 + corner); }
  Vector2 Corner(size_t quad, size_t corner) const { return Vertex(quad, corner).position * Vector2(1, -1); }

  const std::shared_ptr<Texture> m_texture = Texture::Create("Texture", 4, 4);
};

testing::AssertionResult isAt(Vector2 point, Vector2 expected) {
  if (distance(point, expected) < .001f) return testing::AssertionSuccess();
  return testing::AssertionFailure() << point.x << ", " << point.y;
}

TEST_F(SVGShapesTest, APanelIsUprightAndItsCornersKeepTheirSizeWhenScaled) {
  SVGPanel panel;
  panel.SetSize({100, 30});
  // The sign of a corner size is ignored, so -8 acts as 8. The scaled panel measures 200 by 60,
  // and its last corner cell therefore starts at (190, 52), while an unscaled 10 by 8 remains for
  // each corner.
  panel.SetCornerSize({10, -8});
  panel.SetScale(Vector4(2, 2, 1, 1));
  ASSERT_EQ(Draw(panel), 9u);
  EXPECT_TRUE(isAt(Corner(0, 3), {10, 8}));
  EXPECT_TRUE(isAt(Corner(8, 0), {190, 52}));
  EXPECT_TRUE(isAt(Vertex(0, 0).uv, {0, 1}));
  EXPECT_TRUE(isAt(Vertex(8, 3).uv, {1, 0}));
  panel.SetHorizontalFillCrop(std::nanf(""));
  EXPECT_EQ(Draw(panel), 0u) << "the progress 0 / 0 is an empty bar";
}

TEST_F(SVGShapesTest, APathIsARibbonThroughItsPoints) {
  SVGPath path;
  path.SetLineWidth(10);
  path.SetPoints({{0, 0, 0}, {80, 0, 0}});
  EXPECT_EQ(Draw(path), 0u) << "without an image";
  path.SetTexture(m_texture);
  ASSERT_EQ(Draw(path), 7u);
  // Quad 4 starts halfway along the path, and its upper edge lies half the line width above it.
  EXPECT_TRUE(isAt(Corner(4, 0), {40, -5}));

  path.SetSplineFactor(1);
  EXPECT_EQ(Draw(path), 7u) << "until the points change";
  path.AddPoint({80, 80, 0});
  ASSERT_EQ(Draw(path), 2u);
  // At the right-angled bend the edge is shifted diagonally by 5, which is about 3.54 on each
  // axis. Both quads use that same corner, so the ribbon has no gap.
  const float half = 5 / std::sqrt(2.f);
  EXPECT_TRUE(isAt(Corner(0, 1), {80 + half, -half}));
  EXPECT_TRUE(isAt(Corner(1, 0), Corner(0, 1)));
  EXPECT_TRUE(isAt(Corner(1, 3), {75, 80}));
}

TEST(Spline, PassesThroughItsPoints) {
  const std::vector<Vector3> points{{0, 0, 0}, {10, 5, 0}, {20, -5, 0}, {40, 0, 0}, {50, 50, 0}};
  Spline spline;
  spline.SetPoints(points);
  Vector3 point;
  for (size_t i = 0; i < 4; i++) {
    // Five points make four segments, so i / 4 falls exactly on point i, and the returned index is
    // that of the point after it.
    EXPECT_EQ(spline.InterpolatePoint(float(i) / 4, point), int(i) + 1);
    EXPECT_TRUE(isAt(point, points[i]));
  }
  // This is the middle of the second segment: x = 9/16 * (10 + 20) - 1/16 * (0 + 40) = 14.375.
  spline.InterpolatePoint(.375f, point);
  EXPECT_TRUE(isAt(point, {14.375f, 0})) << "weights of 9/16 for the near points and -1/16 for the far ones";
}

TEST_F(SVGShapesTest, ARingFillsClockwiseFromTheTop) {
  SVGDonut ring;
  ring.SetFillPercent(.25f);
  ASSERT_EQ(Draw(ring), 30u);
  // The first corner lies on the inner radius of 150 at the top, the last one on the outer radius
  // of 180 at the right, a quarter turn on.
  EXPECT_TRUE(isAt(Corner(0, 0), {0, -150}));
  EXPECT_TRUE(isAt(Corner(29, 3), {180, 0}));
  ring.SetFillPercent(0);
  EXPECT_EQ(Draw(ring), 0u);
}

TEST_F(SVGShapesTest, EntitiesWithoutATextureArePinkForOneFrame) {
  SVGDonut ring;
  SVGWave wave;
  for (SVGEntity* entity : std::initializer_list<SVGEntity*>{&ring, &wave}) {
    Draw(*entity);
    EXPECT_EQ(Vertex(0, 0).colour, ColourBytes(Colour{1, 0, .4f, 1}));
    Draw(*entity);
    EXPECT_EQ(Vertex(0, 0).colour, ColourBytes());
  }
}

TEST_F(SVGShapesTest, AWaveSwaysBetweenFixedEdgesAndCanStutter) {
  KIVNode::g_PollRate = .2f;
  SVGWave wave;
  wave.SetSize({20, 100});
  wave.EnableStutter(.5f, .5f);
  ASSERT_EQ(Draw(wave), 10u);
  EXPECT_TRUE(isAt(Corner(0, 0), {0, 0}));
  EXPECT_TRUE(isAt(Corner(9, 3), {20, 100}));
  EXPECT_TRUE(isAt(Corner(5, 1), {20 + wave.GetOffset(.5f), 50}));
  // Two rows a quarter of a wave apart, which cannot both stand still.
  const auto sway = [&] { return Vector2(wave.GetOffset(.25f), wave.GetOffset(.5f)); };
  const Vector2 before = sway();
  // Rows a quarter of a wave apart sway like a sine and a cosine, so this length equals the
  // amplitude of 10 in every phase.
  EXPECT_NEAR(glm::length(before), 10, .01f);
  Draw(wave), Draw(wave);
  EXPECT_EQ(sway(), before);
  Draw(wave);
  EXPECT_NE(sway(), before);
}

TEST_F(SVGShapesTest, ShardsFormTheWholeImageUntilTheyFly) {
  SVGShatter shatter;
  shatter.SetSize(Vector2(100));
  EXPECT_EQ(Draw(shatter), 0u) << "without an image";
  shatter.SetTexture(m_texture);
  ASSERT_EQ(Draw(shatter), 25u);
  // The 25 shards form a 5 by 5 grid, so shard 6 in the second row and column touches shard 12 in
  // the third.
  EXPECT_TRUE(isAt(Corner(6, 3), Corner(12, 0)));
  EXPECT_TRUE(isAt(Corner(24, 3), {100, 100}));
  EXPECT_TRUE(isAt(Vertex(0, 0).uv, {0, 1}));
  shatter.SetShatterDist(100);
  Draw(shatter);
  EXPECT_TRUE(isAt(Corner(0, 0), {-5, -5}));
}

}  // namespace
