#pragma once
#include <map>
#include <string>

#include "engine/base/SourceLines.h"
#include "engine/drawing/backends/Graphics.h"

// A shader program with its render state and render queue.
class Shader {
 public:
  // Parses a line of All.shaders, which explains the format.
  explicit Shader(const SourceLine& line);

  // Compiled on first use, which takes a few milliseconds. Some shaders have a variant for snow.
  Graphics::Id GetProgram(bool inSnow = false) const;
  const Graphics::State& GetState() const { return m_state; }
  // Lower queues draw first. The default is 2000 for opaque shaders and 3000 for blended ones.
  int GetQueue() const { return m_queue; }
  int GetNumber() const { return m_number; }  // the line in All.shaders; groups draw calls by shader

 private:
  std::string m_name, m_vertex, m_fragment, m_defines;
  Graphics::State m_state;
  int m_queue = 2000, m_number = 0;
  bool m_hasSnow = false;
  mutable GpuResource m_program, m_snowProgram;
  mutable bool m_hasFailed = false;  // compilation failed; do not retry and log on every draw
};

// All shaders by the names that materials use, as Shaders/All.shaders lists them.
class Shaders {
 public:
  // An unknown name gives a shader that draws the material's plain colour. The reference stays valid.
  static const Shader& Find(const std::string& name);
  // Compiles all programs up front, to avoid hitches during play.
  static void Prepare();

 private:
  static std::map<std::string, Shader> ReadList();
  static std::map<std::string, Shader>& All();
};
