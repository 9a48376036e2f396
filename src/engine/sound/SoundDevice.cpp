#include "engine/sound/SoundDevice.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <algorithm>
#include <chrono>
#include <functional>
#include <future>
#include <thread>
#include <utility>

#include "engine/base/Log.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Voice.h"

namespace {

constexpr int kSilentRate = 22050;
// The game mixes for a phone's speaker at full volume. On a desktop that is 12 dB too quiet; the limiter catches peaks.
constexpr float kOutputGain = 4;
// Seconds until the first search for hardware that was lost, or that was missing from the start. The interval doubles
// with each search, because OpenAL reports every failure to the terminal.
constexpr float kSearchAfterLoss = 1, kSearchAfterStart = 60, kLongestInterval = 300;

// A device and the context that holds its sources and buffers.
struct Output {
  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;
};

void close(const Output& output) {
  if (!output.context) return;
  alcDestroyContext(output.context);
  alcCloseDevice(output.device);
}

struct Device {
  Output output;  // none while the first search for hardware is running
  bool isOpen = false;
  bool isSilent = false;    // as passed to Open
  bool isHardware = false;  // whether `output` is a hardware device
  bool isPaused = false;
  float volume = 1;
  double pendingSamples = 0;  // the fraction of a sample that the last step left over
  int session = 0;
  std::vector<int16_t> samples;
  std::vector<Ref<AudioSource>> playing;
  Ref<AudioListener> listener;

  std::future<void> serverCall;  // the latest one
  Output found;                  // the hardware that the last search has opened
  float untilSearch = 0, searchInterval = 0;

  // OpenAL extension functions for the silent device.
  LPALCLOOPBACKOPENDEVICESOFT openSilent = nullptr;
  LPALCRENDERSAMPLESSOFT render = nullptr;

  ~Device() { close(output); }
};
Device s_device;

template <class Function>
void find(const char* name, Function& function) {
  function = reinterpret_cast<Function>(alcGetProcAddress(nullptr, name));
}

Output openSilentDevice() {
  find("alcLoopbackOpenDeviceSOFT", s_device.openSilent);
  find("alcRenderSamplesSOFT", s_device.render);
  ALCdevice* device = s_device.openSilent(nullptr);
  const ALCint format[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                           ALC_SHORT_SOFT,           ALC_FREQUENCY,   kSilentRate,
                           ALC_OUTPUT_LIMITER_SOFT,  ALC_TRUE,        0};
  return {device, alcCreateContext(device, format)};
}

// Without a context if the hardware is missing or busy.
Output openHardwareDevice() {
  ALCdevice* device = alcOpenDevice(nullptr);
  if (!device) return {};
  const ALCint attributes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
  ALCcontext* context = alcCreateContext(device, attributes);
  if (context) return {device, context};
  alcCloseDevice(device);
  return {};
}

// Makes a call that waits for the sound server, in another thread and after all earlier ones. A server that hangs
// answers after 30 s or never, and neither the game nor its end may wait for that.
void callServer(std::function<void()> call) {
  std::promise<void> done;
  std::future<void> previous = std::exchange(s_device.serverCall, done.get_future());
  std::thread([call = std::move(call), previous = std::move(previous), done = std::move(done)]() mutable {
    if (previous.valid()) previous.wait();
    call();
    done.set_value_at_thread_exit();
  }).detach();
}

bool isServerBusy() {
  return s_device.serverCall.valid() &&
         s_device.serverCall.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

// Sources and buffers of the last output become invalid.
void use(const Output& output, bool isHardware) {
  alcMakeContextCurrent(output.context);
  if (s_device.output.context) callServer([last = s_device.output] { close(last); });
  s_device.output = output;
  s_device.isHardware = isHardware;
  s_device.session++;
  s_device.samples.clear();
  SoundDevice::SetVolume(s_device.volume);
}

void searchAfter(float seconds) { s_device.untilSearch = s_device.searchInterval = seconds; }

// Without a context unless the silent device stands in for hardware that has now been found.
Output findHardware(float seconds) {
  if (s_device.isHardware || s_device.isSilent) return {};
  if (s_device.found.context) return std::exchange(s_device.found, {});
  if ((s_device.untilSearch -= seconds) <= 0) {
    searchAfter(std::min(2 * s_device.searchInterval, kLongestInterval));
    callServer([] { s_device.found = openHardwareDevice(); });
  }
  return {};
}

// Mixes as many samples as the step lasts. The fraction of a sample is carried over to the next step.
void renderSilently(float seconds) {
  s_device.pendingSamples += double(seconds) * kSilentRate;
  const int frames = int(s_device.pendingSamples);
  s_device.pendingSamples -= frames;
  s_device.samples.resize(size_t(frames) * 2);
  s_device.render(s_device.output.device, s_device.samples.data(), frames);
}

}  // namespace

void SoundDevice::Open(bool silent) {
  if (s_device.isOpen && s_device.isSilent == silent) return;
  Close();
  s_device.isOpen = true;
  s_device.isSilent = silent;
  if (silent) return use(openSilentDevice(), false);
  // Even the silent device would wait for the sound server here, because OpenAL's first call looks for all servers.
  callServer([] { s_device.found = openHardwareDevice(); });
}

bool SoundDevice::Close() {
  if (s_device.isOpen) {
    for (const Ref<AudioSource>& source : s_device.playing)
      if (source) source->Stop();
    s_device.playing.clear();
    s_device.isPaused = s_device.isOpen = false;
    use({}, false);
    callServer([] { close(std::exchange(s_device.found, {})); });
    s_device.serverCall.wait_for(std::chrono::seconds(1));
  }
  return !isServerBusy();
}

bool SoundDevice::IsSilent() { return s_device.isSilent; }

bool SoundDevice::IsLost() {
  ALCint isConnected = ALC_TRUE;
  if (s_device.isHardware) alcGetIntegerv(s_device.output.device, ALC_CONNECTED, 1, &isConnected);
  return !isConnected;
}

void SoundDevice::FollowHardware(float seconds) {
  const bool isMissing = !s_device.output.context && !s_device.found.context;  // since the first search
  const bool isLost = isMissing || IsLost();
  const Output next = isLost ? openSilentDevice() : findHardware(seconds);
  if (!next.context) return;
  if (isMissing) logInfo("No audio device was found, so there is no sound");
  if (isLost) searchAfter(isMissing ? kSearchAfterStart : kSearchAfterLoss);
  for (const Ref<AudioSource>& source : s_device.playing)
    if (source) source->m_voice.reset();
  use(next, !isLost);
}

void SoundDevice::Step(float seconds) {
  if (!s_device.isOpen || s_device.isPaused) return;
  const bool isWaiting = isServerBusy();
  if (!isWaiting) FollowHardware(seconds);
  if (isWaiting && (s_device.isHardware || !s_device.output.context)) {
    // The hardware is being resumed or opened. If it was lost during a pause, all voices look as if they had ended.
    for (const Ref<AudioSource>& source : s_device.playing)
      if (source) source->Wait(seconds);
  } else {
    const Matrix4 toListener =
        s_device.listener ? inverted(s_device.listener->GetObject().GetLocalToWorld()) : identityMatrix();
    for (const Ref<AudioSource>& source : s_device.playing)
      if (source && source->IsPlaying()) source->UpdateVoice(toListener);
    if (!s_device.isHardware) renderSilently(seconds);
  }
  std::erase_if(s_device.playing, [](const Ref<AudioSource>& source) { return !source || !source->IsPlaying(); });
}

void SoundDevice::SetVolume(float volume) {
  s_device.volume = volume;
  if (s_device.output.context) alListenerf(AL_GAIN, volume * kOutputGain);
}

void SoundDevice::SetPaused(bool paused) {
  s_device.isPaused = paused;
  if (!s_device.isHardware) return;
  LPALCDEVICEPAUSESOFT call = nullptr;
  find(paused ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT", call);
  if (call) callServer([call, device = s_device.output.device] { call(device); });
}

const std::vector<int16_t>& SoundDevice::GetLastSamples() { return s_device.samples; }

void SoundDevice::Add(AudioSource& source) {
  if (!s_device.isOpen) Open(true);
  if (std::find(s_device.playing.begin(), s_device.playing.end(), &source) == s_device.playing.end())
    s_device.playing.push_back(&source);
}

void SoundDevice::SetListener(AudioListener* listener) { s_device.listener = listener; }
int SoundDevice::GetSession() { return s_device.session; }
