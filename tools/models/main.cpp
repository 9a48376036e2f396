#include <atomic>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <mutex>
#include <thread>

#include "Bodies.h"
#include "KeyCheck.h"
#include "ModelCompiler.h"
#include "TemplateWriter.h"
#include "engine/files/Files.h"

namespace fs = std::filesystem;

// Makes the game's meshes and the templates that show them out of the recipes:  modelc CONTENT DATA LIST
// Only what changed is made again: the list tells for each body what it was made of.

namespace {

using Fingerprints = std::map<std::string, uint64_t>;  // by the name of a body

Fingerprints readFingerprints(const std::string& path) {
  Fingerprints all;
  std::ifstream in(path);
  std::string name;
  for (uint64_t value; in >> name >> value;) all[name] = value;
  return all;
}

void write(const std::string& path, const std::string& content) {
  if (!files::replace(path, content)) throw SourceError(path, 0, "cannot be written");
}

uint64_t mix(uint64_t a, uint64_t b) { return (a ^ b) * 1099511628211ull; }
uint64_t mix(uint64_t a, const std::string& text) { return mix(a, std::hash<std::string>()(text)); }

// Makes bodies on all cores.
class Workshop {
 public:
  Workshop(const Recipes& recipes, std::string data, Fingerprints made)
      : m_recipes(recipes), m_data(std::move(data)), m_made(std::move(made)) {}

  // False when one has an error; it is told on the error stream, and all others are made.
  bool Make(const std::vector<Body>& bodies) {
    std::atomic<size_t> next = 0;
    const auto work = [&] {
      for (size_t i; (i = next++) < bodies.size();) MakeIfChanged(bodies[i]);
    };
    std::vector<std::jthread> others;
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); i++) others.emplace_back(work);
    work();
    others.clear();
    return m_isGood;
  }

  const Fingerprints& GetMade() const { return m_made; }
  size_t GetCount() const { return m_count; }

 private:
  void MakeIfChanged(const Body& body) {
    const uint64_t fingerprint = FingerprintOf(body);
    {
      const std::lock_guard lock(m_talking);
      const auto known = m_made.find(body.name);
      if (known != m_made.end() && known->second == fingerprint && files::exists(FileOf(body))) return;
    }
    std::string error;
    try {
      Make(body);
    } catch (const std::exception& thrown) {
      error = thrown.what();
    }
    const std::lock_guard lock(m_talking);
    if (error.empty()) {
      m_made[body.name] = fingerprint;
      m_count++;
    } else {
      std::cerr << error << '\n';
      m_isGood = false;
    }
  }

  void Make(const Body& body) const {
    const ModelMesh mesh = compileModel(m_recipes, *body.model, body.look);
    write(FileOf(body), mesh.Write());
    for (auto& path : body.templates) write(m_data + "/" + path + ".objects", writeTemplate(body, mesh));
  }

  std::string FileOf(const Body& body) const { return m_data + "/Models/" + body.name + ".model"; }

  uint64_t FingerprintOf(const Body& body) const {
    uint64_t value = mix(m_program, m_recipes.GetFingerprint(*body.model));
    for (uint32_t part :
         {uint32_t(body.look.level), uint32_t(body.look.season), uint32_t(body.look.state), body.look.seed})
      value = mix(value, part);
    for (auto& path : body.templates) value = mix(value, path);
    return value;
  }

  const Recipes& m_recipes;
  const std::string m_data;
  const uint64_t m_program = mix(0, files::read("/proc/self/exe").value_or(""));

  std::mutex m_talking;  // for all below
  Fingerprints m_made;
  size_t m_count = 0;
  bool m_isGood = true;
};

int run(const std::string& content, const std::string& data, const std::string& list) {
  Recipes recipes;
  recipes.LoadPalette(content + "/World.palette");
  for (auto& file : fs::directory_iterator(content + "/models"))
    if (file.path().extension() == ".recipe") recipes.Load(file.path());
  checkKeys(recipes);
  Bodies bodies(recipes);
  bodies.AddFromTables(content + "/Database");
  bodies.AddFromSource(content + "/models/Others.bodies");

  for (const char* folder : {"Models", "Prefabs/BuildingAssets", "Prefabs/CharacterAssets"})
    fs::create_directories(data + "/" + folder);
  fs::create_directories(fs::path(list).parent_path());
  Workshop workshop(recipes, data, readFingerprints(list));
  const bool isGood = workshop.Make(bodies.GetAll());
  std::string text;
  for (auto& [name, fingerprint] : workshop.GetMade()) text += name + " " + std::to_string(fingerprint) + "\n";
  write(list, text);
  std::cout << workshop.GetCount() << " of " << bodies.GetAll().size() << " models made\n";
  return isGood ? 0 : 1;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 4) {
    std::cerr << "usage: modelc CONTENT DATA LIST\n";
    return 1;
  }
  try {
    return run(argv[1], argv[2], argv[3]);
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
