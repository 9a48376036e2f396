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

// Everything that is built into the game, by path below the data folder ("Database/Economy.Economy", "UI/splash").
//
// Names contain dots, so an extension is never stripped: the exact path is tried first, then the path with each
// extension of the wanted kind. What is missing, damaged or of another kind is absent and nothing else happens; asking
// again is cheap. Paths that would leave the data folder are absent as well.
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

  // The paths that were asked for and are absent, for the check that nothing of the game's content is missing.
  static void ForEachMissing(void (*visit)(const std::string& path, void* user), void* user);
};
