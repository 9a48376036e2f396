/*
 * Writes a buffer as Ogg Vorbis through libsndfile, then patches the finished file so that equal
 * input gives equal bytes. The patch reads the file again, so it must follow the closing of the
 * encoder.
 */
#include "synthesis/SoundFile.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <sndfile.h>
#include <stdexcept>

#include "synthesis/StereoBuffer.h"

namespace {

// The library gives every Ogg stream a random serial number. A fixed one makes the output reproducible.
void setStreamSerial(const std::string& path) {
  std::ifstream in(path, std::ios::binary);
  if (!in) throw std::runtime_error(path + ": cannot be read");
  std::string file((std::istreambuf_iterator<char>(in)), {});
  in.close();
  for (size_t page = 0; page + 27 <= file.size();) {
    // Byte 26 holds the number of segments, and one length byte for each follows the header.
    // Lengths of 255 and 10 give a page of 27 + 2 + 265 = 294 bytes. The casts matter where char
    // is signed.
    size_t size = 27 + uint8_t(file[page + 26]);
    for (size_t k = page + 27, end = page + size; k < end; ++k) size += uint8_t(file[k]);
    file.replace(page + 14, 4, "Isle");
    // The checksum covers the whole page with its own field set to zero, so this must precede the
    // calculation.
    file.replace(page + 22, 4, 4, '\0');
    uint32_t check = 0;
    for (size_t i = page; i < page + size; ++i) {
      check ^= uint32_t(uint8_t(file[i])) << 24;
      for (int bit = 0; bit < 8; ++bit) check = check << 1 ^ (check >> 31 ? 0x04c11db7u : 0);
    }
    // Stored with the lowest byte first.
    for (size_t k = 0; k < 4; ++k) file[page + 22 + k] = char(check >> (8 * k));
    page += size;
  }
  std::ofstream out(path, std::ios::binary);
  out << file;
  if (!out.flush()) throw std::runtime_error(path + ": cannot be written");
}

}  // namespace

void save(const StereoBuffer& buffer, bool mono, double quality, const std::string& path) {
  const int channels = mono ? 1 : 2;
  Signal interleaved;
  for (size_t i = 0; i < buffer.left.size(); ++i) {
    if (mono)
      interleaved.push_back((buffer.left[i] + buffer.right[i]) / 2);
    else
      interleaved.insert(interleaved.end(), {buffer.left[i], buffer.right[i]});
  }
  SF_INFO info{};
  info.samplerate = int(kRate);
  info.channels = channels;
  info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
  SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
  if (!file) throw std::runtime_error(path + ": " + sf_strerror(nullptr));
  // Must come before the first write. The library reads a double through the pointer, so `quality`
  // has to keep that type.
  sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
  constexpr sf_count_t kBlock = 4096;  // the encoder keeps a whole write on the stack
  const sf_count_t total = sf_count_t(buffer.left.size());
  sf_count_t written = 0;
  // Counts in frames, hence the factor for the sample offset. 10000 frames are written as 4096,
  // 4096 and 1808.
  for (sf_count_t at = 0; at < total; at += kBlock)
    written += sf_writef_float(file, interleaved.data() + at * channels, std::min(kBlock, total - at));
  // Closing comes first in the condition, so the file is closed even if frames are missing.
  if (sf_close(file) != 0 || written != total) throw std::runtime_error(path + ": cannot be written");
  setStreamSerial(path);
}
