#include <atomic>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <mutex>
#include <thread>

#include "Bodies.h"
#include "ModelCompiler.h"
#include "TemplateWriter.h"
#include "engine/files/Files.h"

namespace fs = std::filesystem;

// Makes the game's meshes and the templates that show them out of the recipes. Only what changed is made again: a list
// of fingerprints tells what each file was made of.
//
//   modelc PALETTE RECIPES TABLES DATA LIST

namespace {

using Fingerprints = std::map<std::string, uint64_t>;  // by the name of a body

Fingerprints readFingerprints(const std::string& path) {
  Fingerprints all;
  std::ifstream in(path);
  std::string name;
  for (uint64_t value; in >> name >> value;) all[name] = value;
  return all;
}

void writeFingerprints(const std::string& path, const Fingerprints& all) {
  std::string text;
  for (auto& [name, value] : all) text += name + " " + std::to_string(value) + "\n";
  if (!files::replace(path, text)) throw Mistake(path, 0, "cannot be written");
}

uint64_t mix(uint64_t a, uint64_t b) { return (a ^ b) * 1099511628211ull; }
uint64_t mix(uint64_t a, const std::string& text) { return mix(a, std::hash<std::string>()(text)); }

uint64_t fingerprintOf(const Recipes& recipes, const Body& body, uint64_t program) {
  uint64_t value = mix(program, recipes.GetFingerprint(*body.model));
  const Look& look = body.look;
  for (uint64_t part : {uint64_t(look.level), uint64_t(look.season), uint64_t(look.state), uint64_t(look.seed)})
    value = mix(value, part);
  for (auto& path : body.templates) value = mix(value, path);
  return value;
}

void write(const std::string& path, const std::string& content) {
  if (!files::replace(path, content)) throw Mistake(path, 0, "cannot be written");
}

class Compiler {
 public:
  Compiler(const Recipes& recipes, std::string data) : m_recipes(recipes), m_data(std::move(data)) {}

  // Makes all of them on all cores. False when one of them has a mistake; it is told on the error stream.
  bool Make(const std::vector<const Body*>& bodies) {
    std::atomic<size_t> next = 0;
    std::atomic<bool> isGood = true;
    const auto work = [&] {
      for (size_t i; (i = next++) < bodies.size();) try {
          Make(*bodies[i]);
        } catch (const std::exception& mistake) {
          const std::lock_guard lock(m_speaking);
          std::cerr << mistake.what() << '\n';
          isGood = false;
        }
    };
    std::vector<std::jthread> workers;
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); i++) workers.emplace_back(work);
    work();
    workers.clear();
    return isGood;
  }

 private:
  void Make(const Body& body) {
    const ModelMesh mesh = compileModel(m_recipes, *body.model, body.look);
    write(m_data + "/Models/" + body.name + ".model", mesh.Write());
    for (auto& path : body.templates) write(m_data + "/" + path + ".objects", writeTemplate(body, mesh));
  }

  const Recipes& m_recipes;
  std::string m_data;
  std::mutex m_speaking;
};

int run(const std::string& palette, const std::string& sources, const std::string& tables, const std::string& data,
        const std::string& list) {
  Recipes recipes;
  recipes.LoadPalette(palette);
  for (auto& file : fs::directory_iterator(sources))
    if (file.path().extension() == ".recipe") recipes.Load(file.path());
  Bodies bodies(recipes);
  bodies.AddFromTables(tables);
  bodies.AddFromSource(sources + "/Others.bodies");

  for (const char* folder : {"Models", "Prefabs/BuildingAssets", "Prefabs/CharacterAssets"})
    fs::create_directories(data + "/" + folder);
  fs::create_directories(fs::path(list).parent_path());
  const Fingerprints before = readFingerprints(list);
  const uint64_t program = mix(0, files::read("/proc/self/exe").value_or(""));
  Fingerprints now;
  std::vector<const Body*> changed;
  for (auto& body : bodies.GetAll()) {
    const uint64_t value = now[body.name] = fingerprintOf(recipes, body, program);
    const auto known = before.find(body.name);
    if (known == before.end() || known->second != value || !files::exists(data + "/Models/" + body.name + ".model"))
      changed.push_back(&body);
  }
  Compiler compiler(recipes, data);
  if (!compiler.Make(changed)) return 1;
  writeFingerprints(list, now);
  std::cout << changed.size() << " of " << now.size() << " models made\n";
  return 0;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 6) {
    std::cerr << "usage: modelc PALETTE RECIPES TABLES DATA LIST\n";
    return 1;
  }
  try {
    return run(argv[1], argv[2], argv[3], argv[4], argv[5]);
  } catch (const std::exception& mistake) {
    std::cerr << mistake.what() << '\n';
    return 1;
  }
}
