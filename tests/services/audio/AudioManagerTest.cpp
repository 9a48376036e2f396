#include <sndfile.h>

#include "DataFolder.h"
#include "engine/base/Clock.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/sound/SoundDevice.h"
#include "services/audio/AudioManager.h"

namespace {

constexpr float kStep = Clock::kStep;

// A data folder with a few silent sounds, and an audio manager of its own.
class AudioManagerTest : public DataFolderTest {
 protected:
  void SetUp() override {
    Write("Audio/MusicAudioSource.objects", "object MusicAudioSource { AudioSource }");
    for (const auto& [name, seconds] : {std::pair{"Pop", .1}, {"Bell", .5}, {"Song", 3.0}, {"Rain", 2.0}})
      MakeSound(name, seconds);
    addEngineComponents();
    SoundDevice::Open(true);
    m_audio = std::make_unique<AudioManager>();
  }

  void MakeSound(const std::string& name, double seconds) {
    SF_INFO info{};
    info.samplerate = 8000, info.channels = 1, info.format = SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    SNDFILE* file = sf_open((m_folder + "/Audio/" + name + ".wav").c_str(), SFM_WRITE, &info);
    const std::vector<short> samples(size_t(seconds * 8000));
    sf_write_short(file, samples.data(), sf_count_t(samples.size()));
    sf_close(file);
  }

  void Frame(float delta = kStep) {
    Clock::BeginStep(delta);
    m_audio->Process();
    Scenes::Step();
    SoundDevice::Step(delta);
    Scenes::EndFrame();
  }
  void Pass(float seconds) {
    for (float passed = 0; passed < seconds; passed += kStep) Frame();
  }
  const AudioSource& Source(const std::string& id) {
    return *Scenes::Find("/Audio:" + id)->GetComponent<AudioSource>();
  }
  const AudioSource& Music() { return *Scenes::Find("/MusicAudioSource")->GetComponent<AudioSource>(); }

  std::unique_ptr<AudioManager> m_audio;
};

TEST_F(AudioManagerTest, ASoundHasOneVoiceThatStartsOnceAFrame) {
  m_audio->SetSFXMasterVolume(.25f);
  AudioClip* clip = m_audio->PlaySFX("Bell");
  ASSERT_NE(clip, nullptr);
  EXPECT_EQ(m_audio->PlaySFX("Bell"), nullptr);
  EXPECT_FLOAT_EQ(Source("Bell").m_Volume, .25f);
  EXPECT_FLOAT_EQ(m_audio->GetSFXVolume(clip), 1);

  Pass(.4f);
  EXPECT_EQ(m_audio->PlaySFX("Bell"), clip) << "it restarts";
  Pass(.4f);
  EXPECT_TRUE(m_audio->IsSFXPlaying("Bell"));
  Pass(.2f);
  EXPECT_FALSE(m_audio->IsSFXPlaying("Bell"));

  m_audio->RestrictClipReplay("Bell", 1);
  EXPECT_EQ(m_audio->PlaySFX("Bell"), nullptr);
  Pass(1.1f);
  EXPECT_NE(m_audio->PlaySFX("Bell"), nullptr);
}

TEST_F(AudioManagerTest, MissingSoundsAreSilent) {
  EXPECT_EQ(m_audio->PlaySFX("Nothing"), nullptr);
  EXPECT_EQ(m_audio->PlaySFX({}, Vector3(0), 1), nullptr);
  EXPECT_EQ(m_audio->GetSFXVolume(nullptr), -1);
  m_audio->SetSFXMasterVolume(0);
  EXPECT_EQ(m_audio->GetSFXVolume(m_audio->PlaySFX("Pop")), 0);
  m_audio->StopSFX("Nothing");
  m_audio->QueueNarration("Nothing", 0);
  Frame();
  EXPECT_FALSE(m_audio->IsPlayingNarration());
}

TEST_F(AudioManagerTest, DelayedSoundsPlayAfterTheirDelay) {
  m_audio->PlayDelayedSX("Pop", .2f);
  m_audio->PlayDelayedSX("Bell", .5f, .5f);
  Pass(.15f);
  EXPECT_FALSE(m_audio->IsSFXPlaying("Pop"));
  Pass(.1f);
  EXPECT_TRUE(m_audio->IsSFXPlaying("Pop"));
  EXPECT_FALSE(m_audio->IsSFXPlaying("Bell"));
  Pass(.3f);
  EXPECT_TRUE(m_audio->IsSFXPlaying("Bell"));
  EXPECT_FLOAT_EQ(Source("Bell").m_Volume, .5f);
}

TEST_F(AudioManagerTest, MutingKeepsNewSoundsFromStarting) {
  m_audio->PlaySFX("Bell");
  m_audio->MuteSFX(true);
  EXPECT_EQ(m_audio->PlaySFX("Pop"), nullptr);
  m_audio->QueueNarration("Pop", 0);
  Frame();
  EXPECT_TRUE(m_audio->IsSFXPlaying("Bell"));
  EXPECT_FALSE(m_audio->IsPlayingNarration());
}

TEST_F(AudioManagerTest, MusicFadesInAndGoesOnWhenAskedForAgain) {
  m_audio->SetMasterVolume(.5f);
  m_audio->PlayMusic("Song", .9f, false);
  EXPECT_EQ(Music().m_Volume, 0);
  Frame();
  EXPECT_NEAR(Music().m_Volume, kStep, .001);
  Frame(.05f);
  EXPECT_NEAR(Music().m_Volume, kStep, .001) << "a long frame does not make it jump";
  Pass(.3f);
  EXPECT_NEAR(Music().m_Volume, .225, .001);

  m_audio->PlayMusic("Song", .9f, false);
  EXPECT_NEAR(Music().m_Volume, .225, .001);
  m_audio->PlayMusic("Rain", .5f, true);
  EXPECT_EQ(m_audio->GetCurrentMusic(), "Rain");
  Pass(5);
  EXPECT_TRUE(m_audio->IsMusicPlaying());
  EXPECT_NEAR(Music().m_Volume, .125, .001);

  m_audio->MuteMusic(true);
  EXPECT_TRUE(Music().m_Mute);
  m_audio->StopMusic();
  EXPECT_FALSE(m_audio->IsMusicPlaying());
  EXPECT_EQ(m_audio->GetCurrentMusic(), "");
  m_audio->MuteMusic(false);
  m_audio->PlayMusic("Song", 1, false);
  EXPECT_FALSE(Music().m_Mute);
}

TEST_F(AudioManagerTest, NarrationClipsPlayOneAfterAnother) {
  const auto playing = [&] {
    std::string all;
    for (const char* id : {"Bell", "Pop", "Rain"})
      if (m_audio->IsSFXPlaying(id)) all += id;
    return all;
  };
  m_audio->QueueNarration("Bell", .1f);
  m_audio->QueueNarration("Rain", 0);
  Frame(.6f);
  EXPECT_EQ(playing(), "") << "a very long frame does not count";
  Pass(.15f);
  EXPECT_EQ(playing(), "Bell");

  m_audio->QueuePriorityNarration("Pop", 0);
  m_audio->PauseNarrationQueue(true);
  Pass(.7f);
  EXPECT_EQ(playing(), "") << "what plays ends, nothing new begins";
  m_audio->PauseNarrationQueue(false);
  Frame();
  EXPECT_EQ(playing(), "Pop");
  Pass(.2f);
  EXPECT_EQ(playing(), "Rain");
  m_audio->StopNarration();
  EXPECT_EQ(playing(), "");
  EXPECT_FALSE(m_audio->IsPlayingNarration());
}

TEST_F(AudioManagerTest, TranslatedNarrationFallsBackToThePlainOne) {
  MakeSound("Pop_german", .1);
  m_audio->SetLocalisedFormat("{0}_german");
  m_audio->QueueNarration("Pop", 0);
  m_audio->QueueNarration("Bell", 0);
  Frame();
  EXPECT_TRUE(m_audio->IsSFXPlaying("Pop_german"));
  EXPECT_FALSE(m_audio->IsSFXPlaying("Pop"));
  Pass(.2f);
  EXPECT_TRUE(m_audio->IsSFXPlaying("Bell"));
}

}  // namespace
