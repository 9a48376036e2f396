/*
 * Simulates a graphics card whose frame time grows with the rendered area, and checks which render
 * width has been chosen by the time the load screen goes.
 */
#include "core/shell/Game.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/backends/RecordingGraphics.h"
#include "engine/drawing/textures/RenderTarget.h"
#include "play/Village.h"
#include "presentation/camera/CameraController.h"
#include "presentation/camera/LODManager.h"

using PictureQuality = Village;

// A weak card has no trouble with the splash, but takes 60 milliseconds for the island in full size.
TEST_F(PictureQuality, IsFoundBehindTheLoadScreen) {
  Drawing::SetSize(1000, 500);
  Drawing::SetGraphics(std::make_unique<RecordingGraphics>());
  const auto share = [] { return float(LODManager::Instance().GetRenderBufferWidth()) / 1000; };
  Scenes::LoadNow("Main");
  for (int frame = 0; frame < 4000 && Game::Instance()->ShouldLoadScreenBeVisible(); frame++) {
    Step();
    Drawing::RenderFrame(true);
    // The cost follows the area, hence the squared share of the width: 60 ms at full size, but 60
    // * .36 = 21.6 ms at 600 of 1000 pixels.
    Drawing::SetFrameTime(CameraController::GetInstance() ? 60 * share() * share() : 1);
  }
  ASSERT_FALSE(Game::Instance()->ShouldLoadScreenBeVisible());
  EXPECT_EQ(CameraController::GetInstance()->GetRenderTarget()->GetWidth(), 600);
}
