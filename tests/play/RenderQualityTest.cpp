#include "RecordingGraphics.h"
#include "core/shell/Game.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/textures/RenderTarget.h"
#include "play/Village.h"
#include "presentation/camera/CameraController.h"
#include "presentation/camera/LODManager.h"

using RenderQuality = Village;

// A weak GPU draws the splash quickly, but needs 60 ms for the island at full resolution. The resolution must be
// reduced before the load screen disappears.
TEST_F(RenderQuality, IsReducedWhileTheLoadScreenIsVisible) {
  Drawing::SetSize(1000, 500);
  Drawing::SetGraphics(std::make_unique<RecordingGraphics>());
  const auto share = [] { return float(LODManager::Instance().GetRenderBufferWidth()) / 1000; };
  Scenes::LoadNow("Main");
  for (int frame = 0; frame < 4000 && Game::Instance()->ShouldLoadScreenBeVisible(); frame++) {
    Step();
    Drawing::RenderFrame(true);
    Drawing::SetFrameTime(CameraController::GetInstance() ? 60 * share() * share() : 1);
  }
  ASSERT_FALSE(Game::Instance()->ShouldLoadScreenBeVisible());
  EXPECT_EQ(CameraController::GetInstance()->GetRenderTarget()->GetWidth(), 600);
}
