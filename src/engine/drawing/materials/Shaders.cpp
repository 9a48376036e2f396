/*
 * Parses the shader list and builds GPU programs from it on demand. The first call to All reads
 * the list; from then on the map keeps its entries, which is why Find can hand out references. A
 * Shader holds only file names, defines and state until GetProgram reads its sources, expands the
 * includes and compiles one of two variants, plain or snow, each kept for later calls.
 */
#include "engine/drawing/materials/Shaders.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/files/Resources.h"

namespace {

constexpr const char* kList = "Shaders/All.shaders";
constexpr const char* kPlain = "Plain";

// Reads a shader source and expands its includes.
std::string readText(const std::string& file, int depth = 0) {
  const std::optional<std::string> text = Resources::LoadText("Shaders/" + file);
  // The depth limit ends a chain of files that include each other, which would otherwise recurse
  // without end.
  if (!text || depth > 8) {
    logError("Shaders/" + file + " is missing");
    return "";
  }
  std::string expanded;
  for (std::string_view line : split(*text, '\n')) {
    // The name starts at column 10, right after the opening quote, and is relative to the Shaders
    // folder rather than to the including file. An indented #include is not expanded.
    if (line.starts_with("#include \""))
      expanded += readText(std::string(line.substr(10, line.find('"', 10) - 10)), depth + 1);
    else
      expanded.append(line).append("\n");
  }
  return expanded;
}

Graphics::Blend readBlend(const SourceLine& line) {
  const std::string name = line.Get("blend", "opaque");
  const std::pair<const char*, Graphics::Blend> all[] = {
      {"opaque", Graphics::eOpaque},     {"mix", Graphics::eMix},       {"add", Graphics::eAdd},
      {"multiply", Graphics::eMultiply}, {"screen", Graphics::eScreen}, {"premultiplied", Graphics::ePremultiplied}};
  for (auto& [word, blend] : all)
    if (name == word) return blend;
  throw SourceError(line, "unknown blend " + name);
}

}  // namespace

Shader::Shader(const SourceLine& line) {
  if (line.word != "shader") throw SourceError(line, "unknown word " + line.word);
  m_name = line.Argument(0, "the shader's name");
  m_vertex = line.Argument(1, "the vertex shader");
  if (line.arguments.size() > 2) m_fragment = line.arguments[2];

  const std::string defines = line.Get("define");
  for (std::string_view define : split(defines, ','))
    if (!define.empty()) m_defines += "#define " + std::string(define) + "\n";

  m_state.blend = readBlend(line);
  const bool isSolid = m_state.blend == Graphics::eOpaque;
  // "write" both tests and writes depth, "none" does neither, and another word such as "test" only
  // tests.
  const std::string depth = line.Get("depth", isSolid ? "write" : "test");
  m_state.writesDepth = depth == "write";
  m_state.testsDepth = depth != "none";
  m_state.isTwoSided = line.Get("sides") == "2";
  m_state.usesStencil = line.Get("once") == "1";
  m_state.hasDepthBias = line.Get("back") == "1";
  m_number = line.number;
  m_hasSnow = line.Get("snow") == "1";
  m_queue = toInt(line.KeyNumber("queue", isSolid ? 2000 : 3000));
}

Graphics::Id Shader::GetProgram(bool inSnow) const {
  Graphics& graphics = Graphics::Get();
  // A shader without a snow variant answers with its plain program, so Prepare can ask for both
  // without compiling twice.
  const bool withSnow = inSnow && m_hasSnow;
  GpuResource& program = withSnow ? m_snowProgram : m_program;
  if (program || m_hasFailed || !graphics.IsDrawing()) return program.Get();

  // GLSL ES requires #version on the first line, so the defines and sources must follow this head.
  std::string head =
      "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2DShadow;\n";
  if (!graphics.IsSoftware()) head += "#define GPU\n";
  if (withSnow) head += "#define SNOW\n";
  head += m_defines;
  const std::string fragment = m_fragment.empty() ? "" : head + readText(m_fragment + ".frag.glsl");
  program = {Graphics::eProgram, graphics.MakeProgram(m_name, head + readText(m_vertex + ".vert.glsl"), fragment)};
  m_hasFailed = !program;
  return program.Get();
}

const Shader& Shaders::Find(const std::string& name) {
  const auto shader = All().find(name);
  return shader == All().end() ? All().at(kPlain) : shader->second;
}

void Shaders::Prepare() {
  for (auto& [name, shader] : All()) {
    shader.GetProgram();
    shader.GetProgram(true);
  }
}

std::map<std::string, Shader>& Shaders::All() {
  static std::map<std::string, Shader> all = ReadList();
  return all;
}

std::map<std::string, Shader> Shaders::ReadList() {
  std::map<std::string, Shader> shaders;
  if (const std::optional<std::string> text = Resources::LoadText(kList))
    for (const SourceLine& line : readSourceText(*text, kList))
      shaders.insert_or_assign(line.Argument(0, "the shader's name"), Shader(line));
  else
    logError(std::string(kList) + " is missing");
  // Find relies on this entry. try_emplace leaves a listed "Plain" as it is and adds the built-in
  // one only when there is none.
  shaders.try_emplace(kPlain, readSourceText("shader Plain mesh plain", kList)[0]);
  return shaders;
}
