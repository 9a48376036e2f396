#include "engine/sound/SoundReader.h"

#include <sndfile.h>

static SNDFILE* soundFile(void* file) { return static_cast<SNDFILE*>(file); }
static int closeFile(void* file) { return sf_close(soundFile(file)); }

SoundReader::SoundReader(const std::string& file) : m_file(nullptr, closeFile) {
  SF_INFO info{};
  m_file.reset(sf_open(file.c_str(), SFM_READ, &info));
  if (info.channels < 1 || info.channels > 2 || info.samplerate < 1 || info.frames < 1) m_file.reset();
  m_channels = info.channels;
  m_rate = info.samplerate;
  m_frames = info.frames;
}

std::vector<int16_t> SoundReader::Read(int64_t frames) {
  std::vector<int16_t> samples(size_t(frames * m_channels));
  samples.resize(size_t(sf_readf_short(soundFile(m_file.get()), samples.data(), frames) * m_channels));
  return samples;
}

void SoundReader::Rewind() { sf_seek(soundFile(m_file.get()), 0, SEEK_SET); }
