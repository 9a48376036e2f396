#pragma once
#include <map>
#include <string>

#include "engine/base/SourceLines.h"
#include "engine/drawing/backends/Graphics.h"

// A way to draw surfaces: a program, how its pixels meet what is there already, and its turn within a picture.
class Shader {
 public:
  // Takes a line of the list:  shader NAME vertex [fragment], then
  //   define=A,B   blend=mix|add|multiply|screen|shine   depth=write|test|none   sides=2   once=1   back=1   snow=1
  //   queue=N
  explicit Shader(const SourceLine& line);

  // Made at first use, which takes some milliseconds. While snow lies, some have another program.
  Graphics::Id GetProgram(bool inSnow = false) const;
  const Graphics::State& GetState() const { return m_state; }
  // Lower ones draw first: 2000 and more is solid, 3000 and more lets shine through what lies behind it.
  int GetQueue() const { return m_queue; }
  int GetNumber() const { return m_number; }  // in the list

 private:
  std::string m_name, m_vertex, m_fragment, m_defines;
  Graphics::State m_state;
  int m_queue = 2000, m_number = 0;
  bool m_hasSnow = false;
  mutable GpuResource m_program, m_snowProgram;
  mutable bool m_isWrong = false;  // told once, not again for every draw
};

// All shaders by the names that materials use, as Shaders/All.shaders lists them.
class Shaders {
 public:
  // One that draws the material's plain colour for a name that is not listed. The reference stays good.
  static const Shader& Find(const std::string& name);
  // Makes all programs, so that none is made while somebody plays.
  static void Prepare();

 private:
  static std::map<std::string, Shader> ReadList();
  static std::map<std::string, Shader>& All();
};
