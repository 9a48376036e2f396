/*
 * The tests play generated tones and judge them by the samples that the sound device mixed in its
 * last step. The fixture opens the device in the mode that keeps those samples and needs no
 * hardware; step() then moves the objects, the sound and the end of the frame on together. The
 * tests at the end open the device for real hardware and steer ALSA through a settings file, to
 * see what happens when the hardware hangs or turns up late. There becomesTrue() lets real time
 * pass but hardly any game time.
 */
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <gtest/gtest.h>
#include <sndfile.h>
#include <sys/stat.h>
#include <thread>

#include "engine/objects/Scenes.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/SoundDevice.h"

namespace {

constexpr float kStep = 1.f / 40;

// Writes a tone with half the maximum amplitude to a file, and loads it as a clip.
std::shared_ptr<AudioClip> makeClip(double seconds, int channels = 1) {
  // Each clip gets a file of its own, so a new clip does not overwrite one that may still be read
  // while it plays.
  static int s_count = 0;
  const std::string path = testing::TempDir() + "tone" + std::to_string(s_count++) + ".wav";
  SF_INFO info{};
  info.samplerate = 44100, info.channels = channels, info.format = SF_FORMAT_WAV | SF_FORMAT_PCM_16;
  SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
  std::vector<float> samples(size_t(std::lround(seconds * 44100)) * size_t(channels));
  // Samples of all channels are interleaved; dividing by their number gives each channel the same
  // tone, of about 420 Hz.
  for (size_t i = 0; i < samples.size(); i++) samples[i] = .5f * std::sin(float(i / size_t(channels)) * .06f);
  sf_write_float(file, samples.data(), sf_count_t(samples.size()));
  sf_close(file);
  return AudioClip::Load(path);
}

AudioSource& makeSource(std::shared_ptr<AudioClip> clip) {
  AudioSource& source = Scenes::CreateObject("Source").AddComponent<AudioSource>();
  source.SetClip(std::move(clip));
  return source;
}

void step(int count = 1) {
  for (; count > 0; count--) {
    Scenes::Step();
    SoundDevice::Step(kStep);
    Scenes::EndFrame();
  }
}

// The loudness of the last step in the left and right channel, relative to the tone at full volume.
Vector2 loudness() {
  Vector2 power(0);
  const std::vector<int16_t>& samples = SoundDevice::GetLastSamples();
  // Left samples have even indices and right ones odd. Dividing by 32768 brings them to a range of
  // -1 to 1.
  for (size_t i = 0; i < samples.size(); i++) power[int(i % 2)] += std::pow(float(samples[i]) / 32768, 2.f);
  // A sine of amplitude .5 has a mean square of .125, and the factor 8 turns that into 1. Without
  // any samples the result is not a number, so a test for "louder than" is false.
  return {std::sqrt(power.x / float(samples.size() / 2) * 8), std::sqrt(power.y / float(samples.size() / 2) * 8)};
}

class AudioSourceTest : public testing::Test {
 protected:
  void SetUp() override {
    SoundDevice::Open(true);
    SoundDevice::SetVolume(.25f);  // cancels the output gain, so that a tone is as loud as its source
  }
  void TearDown() override { Scenes::Clear(); }
};

TEST_F(AudioSourceTest, SoundsEndOnTime) {
  struct Case {
    double seconds;
    AudioSource* source;
    // Zero means that it has not ended yet.
    int endedAfter = 0;
  };
  std::vector<Case> cases;
  for (double seconds = .05; seconds < 1.2; seconds += .11) cases.push_back({seconds, nullptr});
  cases.push_back({15.9, nullptr});  // long enough to be streamed
  for (Case& example : cases) {
    example.source = &makeSource(makeClip(example.seconds));
    example.source->Play();
    EXPECT_TRUE(example.source->IsPlaying());
  }
  // 700 steps are 17.5 seconds, enough for the longest clip of 15.9. One that never ended would
  // keep its zero and fail below.
  for (int count = 0; count < 700; count++) {
    step();
    for (Case& example : cases)
      if (!example.endedAfter && !example.source->IsPlaying()) example.endedAfter = count;
  }
  for (const Case& example : cases) EXPECT_NEAR(example.endedAfter * kStep, example.seconds, 1.1 * kStep);
}

TEST_F(AudioSourceTest, VolumeAndMuteApplyWhilePlaying) {
  AudioSource& source = makeSource(makeClip(5, 2));
  source.Play();
  for (const float volume : {.25f, 1.f, 0.f}) {
    // The fields are read while the sound plays; no call is needed to apply them. Four steps give
    // the change time to come through.
    source.m_Volume = volume;
    step(4);
    EXPECT_NEAR(loudness().x, volume, .02);
  }
  source.m_Volume = 1;
  source.m_Mute = true;
  step(4);
  EXPECT_NEAR(loudness().x, 0, .001);
  EXPECT_TRUE(source.IsPlaying());
}

TEST_F(AudioSourceTest, TheOutputIsTwelveDecibelsLouderButNeverClips) {
  SoundDevice::SetVolume(1);
  AudioSource& source = makeSource(makeClip(5, 2));
  source.m_Volume = .1f;
  source.Play();
  step(4);
  // Twelve decibels are a factor of about 4, so a volume of .1 is heard as .4.
  EXPECT_NEAR(loudness().x, .4f, .02);

  source.m_Volume = 1;  // twice the full scale
  step(20);
  // A full-scale sine has a mean square of .5, and the root of .5 * 8 is 2. The output must
  // therefore have been turned down as a whole and not had its peaks cut off.
  EXPECT_NEAR(loudness().x, 2, .1) << "a sine wave at full scale; a clipped one would read 2.5";
}

TEST_F(AudioSourceTest, SpatialSoundsArePannedAndFadeWithDistance) {
  SceneObject& listener = Scenes::CreateObject("Ears");
  listener.AddComponent<AudioListener>();
  listener.SetPosition({100, 0, 0});
  listener.SetRotation(fromEuler(0, 90, 0));  // looks along x, so north lies to its left

  AudioSource& source = makeSource(makeClip(5));
  source.m_SpatialBlend = 1, source.m_NearDistance = 5, source.m_FarDistance = 50;
  source.Play();
  const auto heardAt = [&](Vector3 position) {
    source.GetObject().SetPosition(position);
    step(4);
    return loudness();
  };
  const Vector2 north = heardAt({100, 0, 20}), south = heardAt({100, 0, -20});
  EXPECT_GT(north.x, 2 * north.y);
  EXPECT_GT(south.y, 2 * south.x);
  EXPECT_GT(heardAt({102, 0, 0}).x, 2 * heardAt({130, 0, 0}).x);
  // The source is 51 away, just beyond its far distance of 50.
  EXPECT_NEAR(heardAt({151, 0, 0}).x, 0, .001);
}

TEST_F(AudioSourceTest, LoopsHaveNoGap) {
  // The 17.5 seconds below pass the end of the long clip once and that of the short one about 175
  // times. A step that fell into a gap would be close to silent.
  for (const double seconds : {.1, 15.01}) {
    AudioSource& source = makeSource(makeClip(seconds, 2));
    source.m_Loop = true;
    source.Play();
    step(2);
    for (int count = 0; count < 700; count++) {
      step();
      ASSERT_GT(loudness().x, .4) << "step " << count << " of a loop of " << seconds << " s";
    }
    source.Stop();
    EXPECT_FALSE(source.IsPlaying());
    step(4);
    EXPECT_NEAR(loudness().x, 0, .001);
  }
}

TEST_F(AudioSourceTest, LoopsOutOfEarshotUseNoVoices) {
  const auto hum = makeClip(1, 2);
  AudioSource* last = nullptr;
  for (int i = 0; i < 400; i++) {
    last = &makeSource(hum);
    last->m_Loop = true, last->m_SpatialBlend = 1;
    last->Play();
    step();  // each loop is heard for one step
    last->GetObject().SetPosition({500, 0, 0});
  }
  // If the distant loops still held their voices, this sound would have to compete with 400 of
  // them.
  makeSource(makeClip(.5, 2)).Play();
  step(4);
  EXPECT_NEAR(loudness().x, 1, .1);
  // One second lets the short sound end, so the loop is measured alone.
  step(40);
  last->GetObject().SetPosition(Vector3(0));
  step(4);
  EXPECT_NEAR(loudness().x, 1, .1) << "it is heard again";
}

TEST_F(AudioSourceTest, InactiveSourcesPauseAndDestroyedOnesFallSilent) {
  AudioSource& source = makeSource(makeClip(.5));
  source.Play();
  step(10);
  source.GetObject().SetActive(false);
  // Only .25 s of the tone is left, and a second passes. The sound can be heard afterwards only if
  // its position stood still meanwhile.
  step(40);
  EXPECT_NEAR(loudness().x, 0, .001);
  EXPECT_TRUE(source.IsPlaying());
  source.GetObject().SetActive(true);
  step(5);
  EXPECT_GT(loudness().x, .5);
  source.GetObject().Destroy();
  // The tone would last another five steps, so silence after four is due to the destruction and
  // not to its end.
  step(4);
  EXPECT_NEAR(loudness().x, 0, .001);
}

TEST_F(AudioSourceTest, RejectsDamagedAndMissingFiles) {
  const std::string path = testing::TempDir() + "damaged.ogg";
  EXPECT_EQ(AudioClip::Load(path + "missing"), nullptr);
  for (const std::string content : {"", "OggS", "This is no sound at all, but a letter home."}) {
    // The temporary stream is closed at the end of this statement, so the content is in the file
    // before it is loaded.
    std::ofstream(path) << content;
    EXPECT_EQ(AudioClip::Load(path), nullptr) << content;
  }
}

// Steps until the condition holds, for at most ten seconds. Almost no game time passes.
bool becomesTrue(const std::function<bool()>& condition) {
  for (int count = 0; count < 1000 && !condition(); count++) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    SoundDevice::Step(.0001f);
  }
  return condition();
}

// ALSA's null device stands for the hardware. It plays faster than in real time.
constexpr const char* kNullDevice = "pcm.!default { type null }";

// Lets ALSA read its settings from a file that the test then writes.
std::string useAlsa() {
  const std::string config = testing::TempDir() + "asound.conf";
  // A pipe or file left by an earlier test has to go: mkfifo fails if the name is taken.
  std::filesystem::remove(config);
  // Both variables have to be set before the device is opened, and they stay set for the rest of
  // the process.
  setenv("ALSOFT_DRIVERS", "alsa", 1);
  setenv("ALSA_CONFIG_PATH", config.c_str(), 1);
  return config;
}

TEST(SoundDeviceTest, SoundsStartOnceHardwareHasOpened) {
  // ALSA waits until the settings have been written to this pipe, as if the sound server hung.
  const std::string config = useAlsa();
  ASSERT_EQ(mkfifo(config.c_str(), 0600), 0);
  // Opening a pipe for reading blocks until somebody opens it for writing, so the hardware hangs
  // here, but this call must return all the same.
  SoundDevice::Open(false);
  AudioSource& early = makeSource(makeClip(1, 2));
  early.Play();
  AudioSource& loop = makeSource(makeClip(1, 2));
  loop.m_Loop = true;
  loop.Play();
  step(30);
  EXPECT_TRUE(early.IsPlaying());
  AudioSource& late = makeSource(makeClip(1, 2));
  late.Play();
  // 50 steps are now 1.25 s, longer than the early clip, while the late one is only half-way
  // through.
  step(20);
  EXPECT_FALSE(early.IsPlaying()) << "otherwise all sounds of a long wait would start at once";
  EXPECT_TRUE(late.IsPlaying());

  EXPECT_FALSE(SoundDevice::Close()) << "it does not wait either";
  SoundDevice::Open(false);
  loop.Play();
  late.Play();
  // The order matters. Opening the pipe for writing waits for ALSA to be reading it. The rename
  // then puts a plain file in its place, so that a later read of the settings does not hang, and
  // only after that does the waiting reader get its text and the end of the file.
  std::ofstream(config + ".new") << kNullDevice;
  std::ofstream pipe(config);
  std::filesystem::rename(config + ".new", config);
  pipe << kNullDevice << std::flush;
  pipe.close();
  // At most .1 s of game time passes in here, so a clip of one second can end only because the
  // device played it.
  EXPECT_TRUE(becomesTrue([&] { return !late.IsPlaying(); })) << "it has been played";
  EXPECT_TRUE(loop.IsPlaying());
  EXPECT_TRUE(SoundDevice::Close());
}

TEST(SoundDeviceTest, HardwareThatAppearsLaterTakesOver) {
  const std::string config = useAlsa();
  // Empty settings name no device, so the sounds run on a silent one at first.
  std::ofstream(config) << "";
  SoundDevice::Open(false);
  AudioSource& destroyed = makeSource(makeClip(1, 2));
  destroyed.m_Loop = true;
  destroyed.Play();
  AudioSource& loop = makeSource(makeClip(16, 2));
  loop.m_Loop = true;
  loop.Play();
  AudioSource& sound = makeSource(makeClip(1, 2));
  sound.Play();
  EXPECT_TRUE(becomesTrue([] { return loudness().x > .1; }));
  step(50);
  EXPECT_FALSE(sound.IsPlaying()) << "sounds end even though no hardware plays them";

  std::ofstream(config + ".new") << kNullDevice;
  // Renaming puts the complete file in place in one go; ALSA cannot find it half written.
  std::filesystem::rename(config + ".new", config);
  SoundDevice::Step(60);
  // The object is destroyed before the devices change and its frame ends only afterwards. That
  // late end must not hit a sound which has since been started on the new device.
  destroyed.GetObject().Destroy();
  EXPECT_TRUE(becomesTrue([] { return SoundDevice::GetLastSamples().empty(); }))
      << "the silent device has been replaced";
  Scenes::EndFrame();
  SoundDevice::Step(kStep);
  EXPECT_TRUE(loop.IsPlaying()) << "the source that was destroyed before has not ended it";
  // Pausing and resuming must leave the new device able to play, which the next sound shows.
  SoundDevice::SetPaused(true);
  SoundDevice::SetPaused(false);
  sound.Play();
  EXPECT_TRUE(becomesTrue([&] { return !sound.IsPlaying(); }));
  EXPECT_TRUE(SoundDevice::Close());
}

}  // namespace
