/*
 * Reads material files line by line and caches the results by path. LoadMaterial hands the text to
 * readMaterial, which passes each "material" line to readMain and handles "texture" and "value"
 * lines itself. Errors in the text travel up as SourceError to LoadMaterial, which logs them and
 * returns null, so a half-read material never reaches a caller.
 */
#include "engine/base/Log.h"
#include "engine/drawing/materials/Material.h"
#include "engine/files/Files.h"
#include "engine/files/ResourceCache.h"
#include "engine/files/Resources.h"
#include "engine/objects/ComponentTypes.h"

// A material file:
//
//   material World/Solid colour=#ffeedd texture=WorldEffects/Surf tiling=2,2 offset=0,0 queue=1220
//   texture _ShadowTex WorldEffects/CloudMap
//   value _WaveSize 1 2 3 4
static void readMain(const SourceLine& line, Material& material) {
  material.m_Shader = line.Argument(0, "a shader");
  for (const auto& [key, value] : line.keys) {
    if (key == "colour")
      readField(value, line, material.m_Colour);
    else if (key == "texture")
      material.m_Texture = Resources::LoadTexture(value);
    else if (key == "tiling")
      readField(value, line, material.m_TextureTiling);
    else if (key == "offset")
      readField(value, line, material.m_TextureOffset);
    else if (key == "queue")
      readField(value, line, material.m_RenderQueue);
    else
      throw SourceError(line, "\"material\" has no key \"" + key + "\"");
  }
}

static std::shared_ptr<Material> readMaterial(const std::string& text, const std::string& path) {
  auto material = Material::Create("");
  // Without a slash, rfind gives npos, and adding 1 wraps to 0, so the whole path becomes the
  // name.
  material->m_Name = path.substr(path.rfind('/') + 1);
  for (const SourceLine& line : readSourceText(text, path)) {
    if (line.word == "material") {
      readMain(line, *material);
    } else if (line.word == "texture") {
      material->m_Textures[line.Argument(0, "a name")] = Resources::LoadTexture(line.Argument(1, "a path"));
    } else if (line.word == "value") {
      // Components that the line leaves out stay 0, and arguments after the fourth number are
      // ignored: "value _WaveSize 1 2" gives (1, 2, 0, 0).
      Vector4& value = material->m_Values[line.Argument(0, "a name")] = Vector4(0);
      for (size_t i = 1; i < std::min<size_t>(line.arguments.size(), 5); i++)
        value[int(i) - 1] = line.Number(i, "a value");
    } else {
      throw SourceError(line, "unknown word \"" + line.word + "\" in a material");
    }
  }
  // A file that can't be read arrives here as empty text and fails this check too.
  if (material->m_Shader.empty()) throw SourceError(path, 0, "the shader is missing");
  return material;
}

std::shared_ptr<Material> Resources::LoadMaterial(const std::string& path) {
  static ResourceCache<Material> cache({".material"}, ResourceCache<Material>::eUntilReleased);
  return cache.Get(path, [&path](const std::string& file) -> std::shared_ptr<Material> {
    try {
      return readMaterial(files::read(file).value_or(""), path);
    } catch (const SourceError& error) {
      logError(error.what());
      return nullptr;
    }
  });
}
