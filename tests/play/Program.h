#pragma once
#include <functional>
#include <string>
#include <vector>

#include "BuildPaths.h"
#include "engine/base/Maths.h"
#include "engine/drawing/textures/Png.h"

// Runs the game's executable headless and as fast as possible. Its saves and other files lie in a temporary folder,
// which the destructor removes.
class Program {
 public:
  explicit Program(std::string executable = programPath());
  ~Program();

  // Runs to the end with these options in addition to --headless, --fixed-step and --saves. Returns the exit status, or
  // the negative number of the signal that killed it.
  int Run(const std::vector<std::string>& options);
  // Sends SIGKILL as soon as `isTime` returns true. Returns false when the program ended before that.
  bool Kill(const std::vector<std::string>& options, const std::function<bool()>& isTime);
  const std::string& GetErrors() const { return m_errors; }  // what it wrote to the error stream

  // The path of a file in the temporary folder, for options such as --input, --screenshot and --stats.
  std::string GetPath(const std::string& name) const { return m_folder + "/" + name; }
  std::string Write(const std::string& name, const std::string& text) const;

 private:
  pid_t Start(std::vector<std::string> options) const;  // -1 when it cannot be started
  std::string m_executable, m_folder, m_errors;
};

// A screenshot whose colours can be checked. Areas are fractions of the image size, from the lower left corner.
class ScreenshotImage {
 public:
  explicit ScreenshotImage(const std::string& path);  // fails the test when there is none
  bool IsEmpty() const { return m_png.pixels.empty(); }

  // The fraction of an area's pixels that have about this colour.
  float ShareOf(const Colour& colour, const Rect& area, float tolerance = .12f) const;
  // The fraction of an area's pixels that differ from another image of the same size.
  float ShareThatDiffers(const ScreenshotImage& other, const Rect& area, float tolerance = .06f) const;

 private:
  template <class Test>
  float Count(const Rect& area, const Test& test) const;
  PngImage m_png;
};
