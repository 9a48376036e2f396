#include "engine/sound/SoundDevice.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <algorithm>

#include "engine/base/Log.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioSource.h"

namespace {

constexpr int kSilentRate = 22050;
// The game mixes for a phone's speaker at full volume. On a desktop that is 12 dB too quiet; the limiter catches peaks.
constexpr float kOutputGain = 4;

struct Device {
  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;
  bool isSilent = false, isPaused = false;
  float volume = 1;
  double pendingSamples = 0;  // the fraction of a sample that the last step left over
  int session = 0;
  std::vector<int16_t> samples;
  std::vector<Ref<AudioSource>> playing;
  Ref<AudioListener> listener;

  // OpenAL extension functions for the silent device and for pausing.
  LPALCLOOPBACKOPENDEVICESOFT openSilent = nullptr;
  LPALCRENDERSAMPLESSOFT render = nullptr;
  LPALCDEVICEPAUSESOFT pause = nullptr;
  LPALCDEVICERESUMESOFT resume = nullptr;

  void Shut() {
    if (!context) return;
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
    context = nullptr;
    device = nullptr;
    isPaused = false;
    session++;
  }
  ~Device() { Shut(); }
};
Device s_device;

template <class Function>
void find(ALCdevice* device, const char* name, Function& function) {
  function = reinterpret_cast<Function>(alcGetProcAddress(device, name));
}

void openSilentDevice() {
  find(nullptr, "alcLoopbackOpenDeviceSOFT", s_device.openSilent);
  find(nullptr, "alcRenderSamplesSOFT", s_device.render);
  s_device.isSilent = true;
  s_device.device = s_device.openSilent(nullptr);
  const ALCint format[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                           ALC_SHORT_SOFT,           ALC_FREQUENCY,   kSilentRate,
                           ALC_OUTPUT_LIMITER_SOFT,  ALC_TRUE,        0};
  s_device.context = alcCreateContext(s_device.device, format);
}

void openHardwareDevice() {
  s_device.isSilent = false;
  s_device.device = alcOpenDevice(nullptr);
  if (!s_device.device) return;
  const ALCint attributes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
  s_device.context = alcCreateContext(s_device.device, attributes);
  find(s_device.device, "alcDevicePauseSOFT", s_device.pause);
  find(s_device.device, "alcDeviceResumeSOFT", s_device.resume);
}

// Mixes as many samples as the step lasts. The fraction of a sample is carried over to the next step.
void renderSilently(float seconds) {
  s_device.pendingSamples += double(seconds) * kSilentRate;
  const int frames = int(s_device.pendingSamples);
  s_device.pendingSamples -= frames;
  s_device.samples.resize(size_t(frames) * 2);
  s_device.render(s_device.device, s_device.samples.data(), frames);
}

}  // namespace

void SoundDevice::Open(bool silent) {
  if (s_device.context && s_device.isSilent == silent) return;
  Close();
  if (!silent) openHardwareDevice();
  if (!s_device.context) {
    if (!silent) logInfo("No audio device was found, so there is no sound");
    if (s_device.device) alcCloseDevice(s_device.device);
    openSilentDevice();
  }
  alcMakeContextCurrent(s_device.context);
  s_device.session++;
  SetVolume(s_device.volume);
}

void SoundDevice::Close() {
  if (!s_device.context) return;
  for (const Ref<AudioSource>& source : s_device.playing)
    if (source) source->Stop();
  s_device.playing.clear();
  s_device.Shut();
}

bool SoundDevice::IsSilent() { return s_device.isSilent; }

void SoundDevice::Step(float seconds) {
  if (!s_device.context || s_device.isPaused) return;
  const Matrix4 toListener =
      s_device.listener ? inverted(s_device.listener->GetObject().GetLocalToWorld()) : identityMatrix();
  for (const Ref<AudioSource>& source : s_device.playing)
    if (source && source->IsPlaying()) source->UpdateVoice(toListener);
  if (s_device.isSilent) renderSilently(seconds);
  std::erase_if(s_device.playing, [](const Ref<AudioSource>& source) { return !source || !source->IsPlaying(); });
}

void SoundDevice::SetVolume(float volume) {
  s_device.volume = volume;
  if (s_device.context) alListenerf(AL_GAIN, volume * kOutputGain);
}

void SoundDevice::SetPaused(bool paused) {
  s_device.isPaused = paused;
  if (const auto call = paused ? s_device.pause : s_device.resume; s_device.context && !s_device.isSilent && call)
    call(s_device.device);
}

const std::vector<int16_t>& SoundDevice::GetLastSamples() { return s_device.samples; }

void SoundDevice::Add(AudioSource& source) {
  if (!s_device.context) Open(true);
  if (std::find(s_device.playing.begin(), s_device.playing.end(), &source) == s_device.playing.end())
    s_device.playing.push_back(&source);
}

void SoundDevice::SetListener(AudioListener* listener) { s_device.listener = listener; }
int SoundDevice::GetSession() { return s_device.session; }
