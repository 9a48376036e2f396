/*
 * Feeds sprites to a SpriteMeshBatcher and checks how it merges them into batches, in what order
 * queued sprites come out, and how its buffers follow the load. Sprites arrive through
 * SubmitSprite or QueueSprite, and the current clip and offset decide whether a new one can join
 * the last batch.
 */
#include "Kiv/SVG/SceneTools.h"
#include "Kiv/SVG/sprites/SpriteMeshBatcher.h"
#include "engine/drawing/textures/Texture.h"

namespace {

class SpriteMeshBatcherTest : public testing::Test {
 protected:
  ~SpriteMeshBatcherTest() override { Scenes::Clear(); }

  // Gives the four corners the same x, which identifies the sprite later in the vertex buffer.
  TRWSpriteRenderer::Sprite Make(const std::shared_ptr<Material>& material, float x = 0) {
    TRWSpriteRenderer::Sprite sprite;
    sprite.m_material = material;
    for (Vector2& corner : sprite.m_verts) corner.x = x;
    return sprite;
  }
  void Submit(const std::shared_ptr<Material>& material, int count = 1) {
    auto sprite = Make(material);
    while (count-- > 0) m_batcher.SubmitSprite(sprite);
  }
  std::vector<uint32_t> Counts() {
    std::vector<uint32_t> counts;
    // A sprite is two triangles and so takes six indices.
    for (auto& batch : m_batcher.GetBatches()) counts.push_back(batch.indexCount / 6);
    return counts;
  }

  SpriteMeshBatcher& m_batcher = Scenes::CreateObject("Batcher").AddComponent<SpriteMeshBatcher>();
  std::shared_ptr<Texture> m_wood = Texture::Create("wood", 1, 1), m_stone = Texture::Create("stone", 1, 1);
  std::shared_ptr<Material> m_first = Material::Create("", m_wood), m_second = Material::Create("", m_stone);
};

TEST_F(SpriteMeshBatcherTest, ANewTextureClipOrOffsetStartsABatch) {
  Submit(m_first);
  // A different material with the same texture joins the batch. The later return to m_first starts
  // a new one, because merging across m_second would change the drawing order.
  Submit(Material::Create("", m_wood));
  Submit(m_second);
  Submit(m_first);
  EXPECT_EQ(Counts(), (std::vector<uint32_t>{2, 1, 1}));
  m_batcher.ApplyClip({-.5f, -.25f, .5f, .75f});
  Submit(m_first);
  EXPECT_TRUE(m_batcher.GetBatches().back().clipped);
  // The clip comes in as left, top, right, bottom with y down. Negating y turns the top -.25 into
  // .25 and the bottom .75 into -.75.
  EXPECT_EQ(m_batcher.GetBatches().back().clip, Vector4(-.5f, -.75f, .5f, .25f)) << "left, bottom, right, top";
  m_batcher.ApplyClip({-2, -2, 2, 2});
  Submit(m_first);
  EXPECT_FALSE(m_batcher.GetBatches().back().clipped);
  m_batcher.SetOffset({5, 0}, false);
  Submit(m_first);
  EXPECT_EQ(Counts(), (std::vector<uint32_t>{2, 1, 1, 1, 1, 1}));
  m_batcher.SetOffset({7, 0}, false);
  m_batcher.ApplyClip({-1, -1, 1, 1});
  Submit(m_first);
  EXPECT_EQ(Counts().back(), 2u) << "an offset that is switched off and a clip as large as the screen start no batch";
}

TEST_F(SpriteMeshBatcherTest, QueuedSpritesAreGroupedByMaterial) {
  auto one = Make(m_second, 1), two = Make(m_first, 2), three = Make(m_second, 3);
  m_batcher.QueueSprite(one);
  m_batcher.QueueSprite(two);
  m_batcher.QueueSprite(three);
  Submit(m_first);
  // Changing the clip first writes out the queue. The directly submitted sprite, x 0, is already
  // in the buffer, then 1 and 3 follow with their shared material, then 2.
  m_batcher.ApplyClip({-.5f, -.5f, .5f, .5f});
  std::vector<float> order;
  for (size_t i = 0; i < m_batcher.GetSpriteCount(); i++) order.push_back(m_batcher.GetVertices()[i * 4].position.x);
  EXPECT_EQ(order, (std::vector<float>{0, 1, 3, 2}));
  EXPECT_FALSE(m_batcher.GetBatches().back().clipped) << "they were queued before the clip changed";
}

TEST_F(SpriteMeshBatcherTest, ASpriteWithoutMaterialIsPinkForOneFrame) {
  auto ring = Make(nullptr);
  ring.m_color = Colour{0, 1, 0, 1};
  m_batcher.SubmitSprite(ring);
  EXPECT_EQ(m_batcher.GetVertices()[0].colour, ColourBytes({1, 0, .4f, 1}));
  // Sets the colour again, so that the second call starts from green whatever the first one did to
  // the sprite.
  ring.m_color = Colour{0, 1, 0, 1};
  m_batcher.SubmitSprite(ring);
  EXPECT_EQ(m_batcher.GetVertices()[4].colour, ColourBytes({0, 1, 0, 1}));
}

TEST_F(SpriteMeshBatcherTest, BuffersGrowAndShrinkWithTheSpriteCount) {
  Submit(m_first, 1200);
  EXPECT_GE(m_batcher.GetCapacity(), 1200u);
  for (int frame = 0; frame < 7; frame++) {
    EXPECT_GT(m_batcher.GetCapacity(), 1000u);
    // The first late step still finds the 1200 sprites, the next six find 500. The buffer shrinks
    // at the last of them, to 4000 vertices or 1000 sprites.
    m_batcher.OnLateStep();
    m_batcher.ClearSprites();
    Submit(m_first, 500);
  }
  EXPECT_EQ(m_batcher.GetVertices().capacity(), 4000u);
  EXPECT_EQ(m_batcher.GetSpriteCount(), 500u);
}

}  // namespace
