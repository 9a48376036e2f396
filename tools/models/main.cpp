/*
 * Loads the palette and recipes, collects the variants, and compiles those whose fingerprint
 * differs from the stored list. A pool of threads takes variants from a common counter;
 * fingerprints and results are shared under a mutex, while compiling runs outside it. The new list
 * is written once all threads have finished. Errors of single variants are printed and lead to
 * exit code 1, whereas an exception during loading ends the run.
 */
#include <atomic>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <mutex>
#include <thread>

#include "ModelCompiler.h"
#include "ModelVariants.h"
#include "RecipeKeyCheck.h"
#include "TemplateWriter.h"
#include "ToolFiles.h"
#include "engine/files/Files.h"

namespace fs = std::filesystem;

// Compiles the recipes of all models:  modelc CONTENT DATA LIST
// It writes a mesh for each variant and the object templates that show it. LIST stores a fingerprint of every variant,
// so that only those that have changed are compiled again.

namespace {

using Fingerprints = std::map<std::string, uint64_t>;  // by variant name

// A missing file gives an empty map, so everything is compiled. Reading stops at the first entry
// that does not parse. Names must not contain spaces, because the stream splits there.
Fingerprints readFingerprints(const std::string& path) {
  Fingerprints all;
  std::ifstream in(path);
  std::string name;
  for (uint64_t value; in >> name >> value;) all[name] = value;
  return all;
}

// The result depends on the order of the calls, so the same values must always be mixed in the
// same sequence. Overflow simply wraps around.
uint64_t mix(uint64_t a, uint64_t b) { return (a ^ b) * 1099511628211ull; }
uint64_t mix(uint64_t a, const std::string& text) { return mix(a, std::hash<std::string>()(text)); }

// Compiles variants on all cores.
class CompileJobs {
 public:
  CompileJobs(const Recipes& recipes, std::string data, Fingerprints fingerprints)
      : m_recipes(recipes), m_data(std::move(data)), m_fingerprints(std::move(fingerprints)) {}

  // Returns false if a variant has an error. It is printed, and all others are still compiled.
  bool CompileAll(const std::vector<ModelVariant>& variants) {
    std::atomic<size_t> next = 0;
    const auto work = [&] {
      // The atomic counter gives each index to exactly one thread, and a thread that finishes
      // early just takes the next one.
      for (size_t i; (i = next++) < variants.size();) CompileIfChanged(variants[i]);
    };
    std::vector<std::jthread> threads;
    // Starts at 1 because the calling thread works too. If the number of cores is unknown it is 0,
    // and all the work is done here.
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); i++) threads.emplace_back(work);
    work();
    // Destroying a jthread joins it. This must come before m_isGood is read without the lock.
    threads.clear();
    return m_isGood;
  }

  // Not locked, so this and GetCount may be called only when CompileAll is not running.
  const Fingerprints& GetFingerprints() const { return m_fingerprints; }
  size_t GetCount() const { return m_count; }

 private:
  void CompileIfChanged(const ModelVariant& variant) {
    const uint64_t fingerprint = FingerprintOf(variant);
    {
      // Held only for the lookup. If it covered Compile as well, the threads would take turns.
      const std::lock_guard lock(m_mutex);
      const auto known = m_fingerprints.find(variant.name);
      // The file must exist too, so a mesh that was deleted is made again although its fingerprint
      // still matches.
      if (known != m_fingerprints.end() && known->second == fingerprint && files::exists(FileOf(variant))) return;
    }
    std::string error;
    // An exception that left a thread's function would end the whole program, so it is turned into
    // text here.
    try {
      Compile(variant);
    } catch (const std::exception& thrown) {
      error = thrown.what();
    }
    const std::lock_guard lock(m_mutex);
    if (error.empty()) {
      // Stored only after success. A failed variant keeps its old entry, or none, and is tried
      // again on the next run.
      m_fingerprints[variant.name] = fingerprint;
      m_count++;
    } else {
      std::cerr << error << '\n';
      m_isGood = false;
    }
  }

  void Compile(const ModelVariant& variant) const {
    const ModelMesh mesh = compileModel(m_recipes, *variant.model, variant.options);
    writeCompiled(FileOf(variant), mesh.Write());
    for (auto& path : variant.templates) writeCompiled(m_data + "/" + path + ".objects", writeTemplate(variant, mesh));
  }

  std::string FileOf(const ModelVariant& variant) const { return m_data + "/Models/" + variant.name + ".model"; }

  // Combines everything that the output depends on: the tool, the recipe, the options and the
  // template paths. A new option that affects the mesh must be added here, or existing files would
  // not be renewed.
  uint64_t FingerprintOf(const ModelVariant& variant) const {
    uint64_t value = mix(m_program, m_recipes.GetFingerprint(*variant.model));
    for (uint32_t part : {uint32_t(variant.options.level), uint32_t(variant.options.season),
                          uint32_t(variant.options.state), variant.options.seed})
      value = mix(value, part);
    for (auto& path : variant.templates) value = mix(value, path);
    return value;
  }

  // Only a reference, so the recipes must outlive the jobs. All threads read them at once.
  const Recipes& m_recipes;
  const std::string m_data;
  // A hash of the running executable, so that a rebuilt tool compiles all models again.
  const uint64_t m_program = mix(0, files::read("/proc/self/exe").value_or(""));

  std::mutex m_mutex;  // guards the members below
  Fingerprints m_fingerprints;
  size_t m_count = 0;
  bool m_isGood = true;
};

int run(const std::string& content, const std::string& data, const std::string& list) {
  Recipes recipes;
  recipes.LoadPalette(content + "/World.palette");
  for (auto& file : fs::directory_iterator(content + "/models"))
    if (file.path().extension() == ".recipe") recipes.Load(file.path());
  checkKeys(recipes);
  ModelVariants variants(recipes);
  variants.AddFromTables(content + "/Database");
  variants.AddFromSource(content + "/models/Extra.variants");

  CompileJobs jobs(recipes, data, readFingerprints(list));
  const bool isGood = jobs.CompileAll(variants.GetAll());
  std::string text;
  for (auto& [name, fingerprint] : jobs.GetFingerprints()) text += name + " " + std::to_string(fingerprint) + "\n";
  // Written even if some variants failed, so that the successful ones are not repeated. Entries of
  // variants that are no longer in use are carried along.
  writeCompiled(list, text);
  std::cout << jobs.GetCount() << " of " << variants.GetAll().size() << " models compiled\n";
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
