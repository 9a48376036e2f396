#include "engine/sound/Voice.h"

#include <AL/al.h>
#include <AL/alext.h>

#include "engine/sound/AudioClip.h"
#include "engine/sound/SoundDevice.h"

// A chunk is slightly longer than a game step, so that decoding costs about the same in every step. The queued chunks
// together cover stalls of the game, such as the first frame of the island with a software rasteriser. Decoding all of
// them at the start would cause a stall itself, so the queue grows by one chunk in each step.
constexpr double kChunkLength = 0.05;  // seconds
constexpr size_t kFirstChunks = 16, kChunks = 40;

Voice::Voice(std::shared_ptr<const AudioClip> clip) : m_session(SoundDevice::GetSession()), m_clip(std::move(clip)) {
  alGenSources(1, &m_source);
  alSourcei(m_source, AL_SOURCE_RELATIVE, AL_TRUE);
  alSourcef(m_source, AL_ROLLOFF_FACTOR, 0);
  if (!m_clip->IsStreamed()) {
    alSourcei(m_source, AL_BUFFER, ALint(m_clip->GetBuffer()));
    return;
  }
  m_stream = std::make_unique<SoundReader>(m_clip->m_file);
  m_hasEnded = !m_stream->IsGood();
  while (m_streamBuffers.size() < kFirstChunks) AddChunk();
}

// A source that was destroyed in the frame in which the device was replaced still has a voice of the last device. The
// numbers of its OpenAL source and buffers may belong to another voice by now.
Voice::~Voice() {
  if (m_session != SoundDevice::GetSession()) return;
  alDeleteSources(1, &m_source);
  if (!m_streamBuffers.empty()) alDeleteBuffers(ALsizei(m_streamBuffers.size()), m_streamBuffers.data());
}

void Voice::SetGain(float gain) {
  if (gain != m_gain) alSourcef(m_source, AL_GAIN, m_gain = gain);
}

void Voice::SetLooping(bool looping) {
  if (looping == m_isLooping) return;
  m_isLooping = looping;
  if (!m_stream) alSourcei(m_source, AL_LOOPING, looping);
}

void Voice::SetDirection(Vector3 direction, float nearness) {
  alSource3f(m_source, AL_POSITION, direction.x, direction.y, -direction.z);  // the device is right-handed
  alSourcef(m_source, AL_SOURCE_RADIUS, nearness);
}

bool Voice::Play() {
  for (int done = Get(AL_BUFFERS_PROCESSED); m_stream && done > 0; done--) {
    ALuint buffer = 0;
    alSourceUnqueueBuffers(m_source, 1, &buffer);
    Feed(buffer);
  }
  if (m_stream && m_streamBuffers.size() < kChunks) AddChunk();
  if (m_isPlaying && Get(AL_SOURCE_STATE) == AL_PLAYING) return true;
  // The device has stopped, either at the end of the sound or because the stream's buffers ran empty during a stall.
  if (m_isPlaying && (!m_stream || Get(AL_BUFFERS_QUEUED) == 0)) return false;
  alSourcePlay(m_source);
  m_isPlaying = true;
  return true;
}

void Voice::Pause() {
  if (!m_isPlaying || Get(AL_SOURCE_STATE) != AL_PLAYING) return;  // a sound that has just ended must not restart
  alSourcePause(m_source);
  m_isPlaying = false;
}

void Voice::AddChunk() {
  alGenBuffers(1, &m_streamBuffers.emplace_back());
  Feed(m_streamBuffers.back());
}

void Voice::Feed(uint32_t buffer) {
  if (m_hasEnded) return;
  const auto frames = int64_t(m_stream->GetRate() * kChunkLength);
  std::vector<int16_t> samples = m_stream->Read(frames);
  if (samples.empty() && m_isLooping) {
    m_stream->Rewind();
    samples = m_stream->Read(frames);
  }
  m_hasEnded = samples.empty();
  if (m_hasEnded) return;
  alBufferData(buffer, m_stream->GetChannels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
               ALsizei(samples.size() * sizeof samples[0]), m_stream->GetRate());
  alSourceQueueBuffers(m_source, 1, &buffer);
}

int Voice::Get(int property) const {
  ALint value = 0;
  alGetSourcei(m_source, property, &value);
  return value;
}
