#include "engine/drawing/backends/GlesGraphics.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/objects/ObjectTemplate.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "play/FakeServices.h"
#include "play/Player.h"
#include "services/ServiceComponents.h"
#include "services/platform/FullScreenVideoPlayer.h"
#include "services/platform/MobilePlatform.h"
#include "services/platform/PortunServices.h"
#include "services/platform/ScreenShotCapture.h"

namespace {

class PlatformServices : public Player {
 protected:
  FakeServices m_services;
};

TEST_F(PlatformServices, StatisticsAreCollectedOnlyWhileThePlayerAllowsIt) {
  std::vector<bool>& switches = m_services.push.collectionSwitches;
  EXPECT_TRUE(m_services.push.isMessaging);
  PlayerProfile::Instance().SetAnalyticsEnabled(false);
  Pass(.1);
  EXPECT_EQ(switches, (std::vector{true, false}));

  Scenes::Pause(true);
  Scenes::Clear();
  PlayerProfile::Instance().SetAnalyticsEnabled(true);  // as in a new process, until the profile is read
  switches.clear();
  ASSERT_TRUE(StartWithLessons());
  EXPECT_EQ(switches, std::vector{false});
}

TEST_F(PlatformServices, ASecondRootRemovesItself) {
  using Portun::Services::PortunServices;
  const PortunServices* first = PortunServices::Instance();
  const Ref<PortunServices> second = &Scenes::CreateObject("Second").AddComponent<PortunServices>();
  Pass(.1);
  EXPECT_FALSE(second);
  EXPECT_EQ(PortunServices::Instance(), first);
}

TEST(VideoPlayer, IsBusyUntilItsGraceFramesAreUsedUp) {
  EXPECT_FALSE(FullScreenVideoPlayer::IsBusy()) << "there is no player";
  addServiceComponents();
  Scenes::Instantiate(ObjectTemplate::Read("object Video {\n FullScreenVideoPlayer m_graceFrames=3\n}", "Video"));
  for (const bool isBusy : {true, true, false, false}) EXPECT_EQ(FullScreenVideoPlayer::IsBusy(), isBusy);
  Scenes::Clear();
}

class ScreenCapture : public Player {
 protected:
  void SetUp() override {
    std::string error;
    if (!m_window.Open(320, 180, true, true, error)) GTEST_SKIP() << error;
    Drawing::SetGraphics(std::make_unique<GlesGraphics>());
    SetScreenSize(320, 180);
    ASSERT_TRUE(Start());
    Settle();
  }
};

TEST_F(ScreenCapture, CopiesAPartOfTheNextRenderedFrame) {
  const auto target = Texture::Create("Capture", 8, 8, Colour{0, 0, 0, 0});
  ScreenShotCapture::QueueCapture(target, {100, 50, 20, 20}, 4, 4);
  Step();
  EXPECT_TRUE(ScreenShotCapture::IsCaptureQueued()) << "that frame was not rendered";
  StepAnd([] { DrawFrame(true); });
  EXPECT_FALSE(ScreenShotCapture::IsCaptureQueued());
  EXPECT_EQ(target->Pixels()[3 * 8 + 3], 0u);
  EXPECT_EQ(target->Pixels()[5 * 8 + 6], Drawing::ReadPixels()[51 * 320 + 102]);
}

TEST(StoreVendor, IsToldByTheDeviceModel) {
  EXPECT_EQ(MobilePlatform::DetectVendor(true, "AFTMM"), MobilePlatform::eAmazon);
  EXPECT_EQ(MobilePlatform::DetectVendor(true, "Phone 7"), MobilePlatform::eGoogle);
  EXPECT_EQ(MobilePlatform::DetectVendor(false, "AFTMM"), MobilePlatform::eUnknown);
}

}  // namespace
