// Measures the layout of 40 wrapped paragraphs with 2,000 letters in total, first for new texts and then for unchanged
// ones. The reference is Dear ImGui.
#include <imgui.h>
#include <memory>

#include "BuildPaths.h"
#include "Kiv/SVG/SVGHost.h"
#include "Kiv/SVG/sprites/SpriteMeshBatcher.h"
#include "Kiv/SVG/text/FontResource.h"
#include "Kiv/SVG/text/SVGText.h"
#include "Race.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"

namespace {

constexpr int kParagraphs = 40;
const std::string kWords = "The villagers carry wood and water to the store house before";  // 50 letters
constexpr float kWidth = 150, kSize = 13;

class Paragraphs {
 public:
  Paragraphs() {
    Resources::SetFolder(dataFolder());
    ImGui::CreateContext();
    ImGui::GetIO().Fonts->Build();
    SVGHost::Get().renderer = &m_batcher;
    FontResource* font = m_fonts.LoadFont("QXBody");
    while (font->NumLayers() > 1) font->DropLayer(0);
    for (auto& text : m_texts) {
      text = std::make_unique<SVGText>();
      text->SetSVGSourceFormat(eUIT);
      text->SetFont(font);
      text->SetFontSize(kSize);
      text->SetTextBox(SVGTextBox_Wrap, Vector2(0), {kWidth, 100});
      text->SetText(kWords);
    }
  }
  void Draw(bool isNew) {
    m_batcher.ClearSprites();
    for (auto& text : m_texts) {
      if (isNew) text->Touch();
      text->Render();
    }
    m_batcher.FlushQueuedSprites();
    benchmark::DoNotOptimize(m_batcher.GetVertices().data());
  }
  void DrawReference() {
    m_list._ResetForNewFrame();
    m_list.PushClipRect({0, 0}, {1280, 2000});
    m_list.PushTextureID(ImGui::GetIO().Fonts->TexID);
    for (int i = 0; i < kParagraphs; i++)
      m_list.AddText(ImGui::GetIO().Fonts->Fonts[0], kSize, {10, float(i) * 40}, 0xFF80FFFF, kWords.data(),
                     kWords.data() + kWords.size(), kWidth);
    benchmark::DoNotOptimize(m_list.VtxBuffer.Data);
  }
  bool DrawsAsManyAsReference() const { return int(m_batcher.GetSpriteCount()) * 4 == m_list.VtxBuffer.Size; }

 private:
  SpriteMeshBatcher& m_batcher = Scenes::CreateObject("Batcher").AddComponent<SpriteMeshBatcher>();
  FontManager m_fonts;
  std::unique_ptr<SVGText> m_texts[kParagraphs];
  ImDrawList m_list{(ImGui::CreateContext(), ImGui::GetDrawListSharedData())};
};

void ui_text(benchmark::State& state, bool isNew, double target) {
  Paragraphs paragraphs;
  race(state, target, [&] { paragraphs.Draw(isNew); }, [&] { paragraphs.DrawReference(); });
  if (!paragraphs.DrawsAsManyAsReference()) state.SkipWithError("not the same number of letters");
}
BENCHMARK_CAPTURE(ui_text, new, true, .8)->UseManualTime();
BENCHMARK_CAPTURE(ui_text, unchanged, false, .5)->UseManualTime();

}  // namespace
