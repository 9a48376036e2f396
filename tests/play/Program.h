#pragma once
#include <functional>
#include <string>
#include <vector>

#include "BuildPaths.h"
#include "engine/base/Maths.h"
#include "engine/drawing/textures/Png.h"

// Runs the game itself without a window, as fast as it can, and looks at what it leaves behind. Everything lies in a
// folder of its own that goes with it.
class Program {
 public:
  explicit Program(std::string executable = programPath());
  ~Program();

  // Runs to the end with these options, on top of --headless, --fixed-step and --saves. Returns the exit status, or the
  // number of the signal that killed it, as a negative number.
  int Run(const std::vector<std::string>& options);
  // Kills it without a warning as soon as the time has come. False when it ended before that.
  bool Kill(const std::vector<std::string>& options, const std::function<bool()>& isTime);
  const std::string& GetErrors() const { return m_errors; }  // what it wrote to the error stream

  // A file in the folder: --input, --screenshot, --stats take its path.
  std::string GetPath(const std::string& name) const { return m_folder + "/" + name; }
  std::string Write(const std::string& name, const std::string& text) const;

 private:
  pid_t Start(std::vector<std::string> options) const;  // -1 when it cannot be started
  std::string m_executable, m_folder, m_errors;
};

// A screenshot, asked as somebody would who looks at it. Places are shares of the picture from the lower left corner.
class Picture {
 public:
  explicit Picture(const std::string& path);  // fails the test when there is none
  bool IsEmpty() const { return m_png.pixels.empty(); }

  // How much of an area has about this colour.
  float ShareOf(const Colour& colour, const Rect& area, float tolerance = .12f) const;
  // How much of an area looks otherwise than in another picture of the same size.
  float ShareThatDiffers(const Picture& other, const Rect& area, float tolerance = .06f) const;

 private:
  template <class Test>
  float Count(const Rect& area, const Test& test) const;
  PngImage m_png;
};
