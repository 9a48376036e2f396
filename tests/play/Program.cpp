/*
 * Runs the game as a separate process and examines the screenshots it leaves. A Program owns a
 * temporary folder that holds its input files, saves and error output, and that disappears with
 * the object. Running waits for the exit and collects the errors, while killing stops the process
 * at a moment the test chooses. A screenshot is measured as the share of pixels in an area that
 * pass a test, with the area given in fractions of the image.
 */
#include "play/Program.h"

#include <algorithm>
#include <cmath>
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>

#include "engine/files/Files.h"

namespace {

// Red is in the lowest byte: 0x0080FF gives red 1, green about .5 and blue 0. The highest byte is
// ignored and alpha is set to 1.
Colour colourOf(uint32_t pixel) {
  const auto channel = [pixel](int shift) { return float(pixel >> shift & 255) / 255; };
  return {channel(0), channel(8), channel(16), 1};
}

bool isNear(const Colour& a, const Colour& b, float tolerance) {
  return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)}) <= tolerance;
}

}  // namespace

Program::Program(std::string executable) : m_executable(std::move(executable)) {
  // mkdtemp replaces the six X in place, so it needs a writable string.
  std::string folder = ::testing::TempDir() + "play-XXXXXX";
  m_folder = mkdtemp(folder.data());
}

Program::~Program() {
  // With an error code remove_all reports failures there instead of throwing out of the
  // destructor.
  std::error_code ignored;
  std::filesystem::remove_all(m_folder, ignored);
}

std::string Program::Write(const std::string& name, const std::string& text) const {
  files::replace(GetPath(name), text);
  return GetPath(name);
}

// The options are taken by value because the argument array points into these strings, which must
// be writable and live until the spawn.
pid_t Program::Start(std::vector<std::string> options) const {
  options.insert(options.begin(), {m_executable, "--headless", "--fixed-step", "--saves", GetPath("saves")});
  std::vector<char*> arguments;
  for (std::string& option : options) arguments.push_back(option.data());
  arguments.push_back(nullptr);

  posix_spawn_file_actions_t streams;
  posix_spawn_file_actions_init(&streams);
  // Sends the standard error stream to a file that is emptied at each start, so it holds the
  // messages of the latest run only.
  posix_spawn_file_actions_addopen(&streams, 2, GetPath("errors.txt").c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
  pid_t process = 0;
  const bool isRunning = posix_spawn(&process, m_executable.c_str(), &streams, nullptr, arguments.data(), environ) == 0;
  posix_spawn_file_actions_destroy(&streams);
  return isRunning ? process : -1;
}

int Program::Run(const std::vector<std::string>& options) {
  const pid_t process = Start(options);
  int status = 0;
  if (process < 0 || waitpid(process, &status, 0) < 0) return -1;
  m_errors = files::read(GetPath("errors.txt")).value_or("");
  // A normal end gives the exit code, a signal its negative number: a crash with SIGSEGV, 11 on
  // Linux, gives -11.
  return WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
}

bool Program::Kill(const std::vector<std::string>& options, const std::function<bool()>& isTime) {
  const pid_t process = Start(options);
  if (process < 0) return false;
  while (!isTime())
    if (waitpid(process, nullptr, WNOHANG) != 0) return false;
  kill(process, SIGKILL);
  // Waiting for the end removes the zombie and makes sure that the process no longer writes when
  // the caller reads its files.
  return waitpid(process, nullptr, 0) == process;
}

ScreenshotImage::ScreenshotImage(const std::string& path) {
  EXPECT_TRUE(m_png.Read(files::read(path).value_or(""))) << "there is no image " << path;
}

template <class Test>
float ScreenshotImage::Count(const Rect& area, const Test& test) const {
  // Turns a fraction into a pixel edge within the image: x = .25 and width = .5 of 1280 pixels
  // cover the columns 320 to 959.
  const auto pixel = [](float share, int size) { return std::clamp(int(std::lround(share * float(size))), 0, size); };
  const int left = pixel(area.x, m_png.width), right = pixel(area.x + area.width, m_png.width);
  const int bottom = pixel(area.y, m_png.height), top = pixel(area.y + area.height, m_png.height);
  int found = 0;
  for (int y = bottom; y < top; y++)
    for (int x = left; x < right; x++) found += test(size_t(y) * size_t(m_png.width) + size_t(x));
  // An empty area divides by 1 instead of 0 and gives a share of 0.
  return float(found) / float(std::max(1, (right - left) * (top - bottom)));
}

float ScreenshotImage::ShareOf(const Colour& colour, const Rect& area, float tolerance) const {
  return Count(area, [&](size_t i) { return isNear(colourOf(m_png.pixels[i]), colour, tolerance); });
}

float ScreenshotImage::ShareThatDiffers(const ScreenshotImage& other, const Rect& area, float tolerance) const {
  // Images with different numbers of pixels count as wholly different, which also keeps the index
  // below inside both.
  if (other.m_png.pixels.size() != m_png.pixels.size()) return 1;
  return Count(
      area, [&](size_t i) { return !isNear(colourOf(m_png.pixels[i]), colourOf(other.m_png.pixels[i]), tolerance); });
}
