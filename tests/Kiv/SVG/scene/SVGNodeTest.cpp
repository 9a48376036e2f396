/*
 * Runs an SVGNode on a generated scene with one 10 by 10 image and the sequences A, B and C. The
 * fixture writes the file before it gives the node its names; the tests then render or animate the
 * node.
 */
#include "Kiv/SVG/SceneTools.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGNode.h"

namespace {

class SVGNodeTest : public SceneTest {
 protected:
  SVGNodeTest() {
    SceneBytes bytes;
    auto& image = bytes.Entity(2, "Lamp");
    image.w = image.h = 10;
    bytes.Layer("Lamp");
    bytes.Frame(0, 0);
    for (const char* name : {"A", "B", "C"}) bytes.Sequence(name, 1, {{0, 1, 0}});
    Write("AssetManager/SVG/Lamp.aeb", bytes.File());
    m_node.SetSVGFile("Lamp.svg");
    m_node.SetAnimationFile("Lamp.xml");
  }
  SVGNode m_node;
};

TEST_F(SVGNodeTest, ANodeScalesAndFadesItsWholeScene) {
  m_node.SetScale(2, 3);
  m_node.SetViewOpacity(.5f);
  m_node.Render(0);
  ASSERT_EQ(m_renderer.m_Corners.size(), 4u);
  // The lower right corner is (10 * 2, 10 * 3), with y negated because the renderer's y axis
  // points up.
  EXPECT_EQ(m_renderer.m_Corners[3].position, Vector2(20, -30));
  EXPECT_EQ(m_node.GetSVGResource()->FindImage("Lamp")->GetRenderColour().a, .5f);
}

TEST_F(SVGNodeTest, InTestModeAllSequencesPlayInTurn) {
  KIVNode::g_PollRate = .06f;
  m_node.SetTestMode(true);
  std::string played;
  // The frame limit makes a player that is stuck on one sequence fail the test instead of hanging
  // it.
  for (int frame = 0; frame < 40 && played.size() < 5; frame++) {
    m_node.Animate();
    const std::string& name = m_node.GetAnimationPlayer().GetCurrentSequence()->GetName();
    if (!played.ends_with(name)) played += name;
  }
  EXPECT_EQ(played, "ABCAB");
}

}  // namespace
