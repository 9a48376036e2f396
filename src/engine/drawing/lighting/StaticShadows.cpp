/*
 * Decides each frame whether the shadow map needs nothing, small patches or a full redraw. A new
 * sun direction or number of passes redraws everything at once; a burst of changes starts a
 * countdown instead.
 */
#include "engine/drawing/lighting/StaticShadows.h"

#include "engine/drawing/Drawing.h"
#include "engine/ground/LandFile.h"

namespace {

constexpr int kMapSide = 2048;
constexpr size_t kMaxPartialRedraws = 12;  // per frame
constexpr int kQuietFrames = 4, kMaxDeferredFrames = 40;
constexpr GroundArea kLand{LandFile::kCorner, LandFile::kCorner + LandFile::kSide};

}  // namespace

StaticShadows::StaticShadows() : m_map(kMapSide) { Graphics::Get().SetGlobalTexture("_ShadowMap", m_map.GetTexture()); }

bool StaticShadows::Update(ModelRenderPass& models, Vector3 towardsSun) {
  const size_t passCount = Drawing::GetPasses().size();
  const auto& changes = models.GetChanges();
  if (changes.size() > kMaxPartialRedraws) {
    // Later bursts do not restart the countdown, so constant change cannot postpone the redraw for
    // ever.
    if (!m_framesUntilRedraw) m_framesUntilRedraw = kMaxDeferredFrames;
    m_quietFrames = 0;
  } else if (m_framesUntilRedraw) {
    m_quietFrames++;
  }
  // Due on the fifth quiet frame, or when the countdown ends.
  const bool isDue = m_framesUntilRedraw && (--m_framesUntilRedraw == 0 || m_quietFrames > kQuietFrames);
  if (towardsSun != m_towardsSun || passCount != m_passCount || isDue) {
    m_towardsSun = towardsSun;
    m_passCount = passCount;
    m_framesUntilRedraw = 0;
    m_map.Aim(towardsSun, kLand, kMapSide);
    m_map.Draw(models, kLand);
    return true;
  }
  // While a full redraw is pending, patches would be wasted.
  if (!m_framesUntilRedraw)
    for (const GroundArea& area : changes) m_map.Draw(models, area);
  return false;
}
