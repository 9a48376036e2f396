#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

class AudioClip;
class Material;
class ModelMesh;
class ObjectTemplate;
class Texture;

// Loads the game's built-in content by its path below the data folder, such as "Database/Economy.Economy" or
// "UI/splash".
//
// Resource names contain dots, so extensions are never stripped. The exact path is tried first, then the path with each
// extension of the requested kind. The result is null or empty for a resource that is missing or damaged, and for a
// path that leaves the data folder. Repeated requests for a missing resource are cheap.
//
// Loaded objects are shared and cached until ReleaseUnused, except textures, which are freed with their last reference.
class Resources {
 public:
  static void SetFolder(const std::string& folder);
  static const std::string& GetFolder();

  static std::optional<std::string> LoadText(const std::string& path);   // .xml .txt .json .csv; no byte-order mark
  static std::optional<std::string> LoadBytes(const std::string& path);  // .bytes
  static std::shared_ptr<const ObjectTemplate> LoadTemplate(const std::string& path);  // .objects
  static std::shared_ptr<Texture> LoadTexture(const std::string& path);                // .pixels .png
  static std::shared_ptr<Material> LoadMaterial(const std::string& path);              // .material
  static std::shared_ptr<const ModelMesh> LoadModel(const std::string& path);          // .model
  static std::shared_ptr<AudioClip> LoadSound(const std::string& path);                // .ogg .wav

  // The total size of all files loaded so far, for spreading loading over frames.
  static uint64_t GetBytesRead();

  // Frees resources that nothing else references, and lets missing ones be looked up again.
  static void ReleaseUnused();

  // Visits the paths of all resources that were requested but missing, for tests of the content.
  static void ForEachMissing(void (*visit)(const std::string& path, void* user), void* user);
};
