/*
 * Stores recipes by name, definitions and models in separate maps, and answers questions about
 * what a model depends on. Load fills the maps; the later queries look up each line's word as a
 * definition and follow it, so a model's answer covers the definitions that it calls. The returned
 * pointers lead into the maps and stay valid as long as this object keeps its entries.
 */
#include "Recipes.h"

#include <algorithm>
#include <set>

namespace {

// The FNV-1a hash: 32 bits wide to seed random numbers, 64 bits wide for fingerprints.
template <class Number>
struct FnvHash {
  static constexpr Number kPrime = sizeof(Number) == 4 ? Number(16777619u) : Number(1099511628211ull);
  Number value = sizeof(Number) == 4 ? Number(2166136261u) : Number(14695981039346656037ull);
  void Add(std::string_view text) {
    // Without the cast, a signed char from 128 up would be sign-extended and change the upper bits
    // of the hash as well.
    for (char c : text) value = (value ^ uint8_t(c)) * kPrime;
  }
};

template <class Number>
void addLine(FnvHash<Number>& hash, const SourceLine& line) {
  for (auto& guard : line.guards) hash.Add("@"), hash.Add(guard);
  hash.Add(line.word);
  for (auto& argument : line.arguments) hash.Add(argument);
  for (auto& [key, value] : line.keys) hash.Add(key), hash.Add("="), hash.Add(value);
  if (line.hasBody) hash.Add("{");
}

}  // namespace

uint32_t hashOf(const SourceLine& line) {
  FnvHash<uint32_t> hash;
  addLine(hash, line);
  return hash.value;
}

void Recipes::Load(const std::string& path) {
  for (SourceLine& line : readSourceFile(path)) {
    if (line.word != "def" && line.word != "model") throw SourceError(line, "\"" + line.word + "\" is no def or model");
    // A copy, because the line that holds the name is moved into a map below. Both maps are
    // searched, so a definition and a model cannot share a name either.
    const std::string name = line.Argument(0, "its name");
    if (FindModel(name) || FindDefinition(name)) throw SourceError(line, name + " exists already");
    (line.word == "def" ? m_definitions : m_models).emplace(name, std::move(line));
  }
}

const SourceLine* Recipes::FindModel(std::string_view name) const {
  const auto found = m_models.find(name);
  return found == m_models.end() ? nullptr : &found->second;
}

const SourceLine* Recipes::FindDefinition(std::string_view name) const {
  const auto found = m_definitions.find(name);
  return found == m_definitions.end() ? nullptr : &found->second;
}

std::vector<const SourceLine*> Recipes::GetAll() const {
  std::vector<const SourceLine*> all;
  for (const Lines* lines : {&m_definitions, &m_models})
    for (auto& [name, line] : *lines) all.push_back(&line);
  return all;
}

bool Recipes::DependsOnWinter(const SourceLine& model) const {
  // Searches depth-first through called definitions and nested blocks, and stops at the first hit.
  // A guard counts as soon as it contains one of the two season names.
  const auto changesInWinter = [&](const auto& self, const SourceLine& line) -> bool {
    if (line.word == "roof") return true;  // it gets a layer of snow
    for (auto& guard : line.guards)
      if (guard.find("winter") != std::string::npos || guard.find("summer") != std::string::npos) return true;
    const SourceLine* definition = FindDefinition(line.word);
    return (definition && self(self, *definition)) ||
           std::any_of(line.body.begin(), line.body.end(), [&](auto& inner) { return self(self, inner); });
  };
  return changesInWinter(changesInWinter, model);
}

uint64_t Recipes::GetFingerprint(const SourceLine& model) const {
  FnvHash<uint64_t> hash;
  for (int i = 0; i < m_palette.Count(); i++) hash.Add(m_palette.Name(i));
  // Each definition is hashed at its first call only, which also ends the recursion if definitions
  // call each other.
  std::set<std::string_view> seen;
  const auto add = [&](const auto& self, const SourceLine& line) -> void {
    addLine(hash, line);
    const SourceLine* definition = FindDefinition(line.word);
    if (definition && seen.insert(line.word).second) self(self, *definition);
    for (auto& inner : line.body) self(self, inner);
    // Marks the end of the nested lines, so that moving a line out of a block changes the hash.
    hash.Add("}");
  };
  add(add, model);
  // These two count for each model, even if its own lines do not call them.
  for (std::string_view always : {"scaffold", "rubble"})
    if (auto* definition = FindDefinition(always); definition && seen.insert(always).second) add(add, *definition);
  return hash.value;
}
