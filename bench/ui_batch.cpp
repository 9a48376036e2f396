// Measures batching 10,000 interface quads, with a new clip rectangle after every 50. The reference is Dear ImGui.
#include <imgui.h>

#include "Kiv/SVG/sprites/SpriteMeshBatcher.h"
#include "Race.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/objects/Scenes.h"

namespace {

constexpr int kQuads = 10000, kPerClip = 50, kPerTexture = 500;

void ui_batch(benchmark::State& state) {
  ImGui::CreateContext();
  ImDrawList list(ImGui::GetDrawListSharedData());
  auto& batcher = Scenes::CreateObject("Batcher").AddComponent<SpriteMeshBatcher>();
  std::vector<std::shared_ptr<Material>> materials;
  for (int i = 0; i < 4; i++) materials.push_back(Material::Create("", Texture::Create("Page", 1, 1)));
  std::vector<TRWSpriteRenderer::Sprite> sprites(kQuads);
  for (int i = 0; i < kQuads; i++) {
    const float x = float(i * 37 % 1200), y = float(i * 11 % 700), size = 40;
    sprites[size_t(i)].m_verts = {Vector2(x, y), {x + size, y + 1}, {x - 1, y + size}, {x + size - 1, y + size + 1}};
    sprites[size_t(i)].m_material = materials[size_t(i / kPerTexture % 4)];
  }
  race(
      state, .5,
      [&] {
        batcher.ClearSprites();
        for (int i = 0; i < kQuads; i++) {
          if (i % kPerClip == 0) batcher.ApplyClip({-.5f, float(i) / kQuads - .5f, .5f, .5f});
          batcher.SubmitSprite(sprites[size_t(i)]);
        }
        benchmark::DoNotOptimize(batcher.GetVertices().data());
      },
      [&] {
        list._ResetForNewFrame();
        list.PushClipRect({0, 0}, {1280, 720});
        list.PushTextureID(ImTextureID(1));
        for (int i = 0; i < kQuads; i++) {
          if (i % kPerClip == 0) {
            if (i) list.PopClipRect();
            list.PushClipRect({float(i) / kQuads, 0}, {900, 700});
          }
          const auto& v = sprites[size_t(i)].m_verts;
          list.AddImageQuad(ImTextureID(1), {v[0].x, v[0].y}, {v[1].x, v[1].y}, {v[3].x, v[3].y}, {v[2].x, v[2].y});
        }
        benchmark::DoNotOptimize(list.VtxBuffer.Data);
      });
}
BENCHMARK(ui_batch)->UseManualTime();

}  // namespace
