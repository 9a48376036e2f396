/*
 * Goes through the lines of each recipe, with the lines nested in them, and works out which keys a
 * line may have before allowOnly compares them with those it has. Keys that act as variables are
 * judged by text alone: the names in the expressions below are collected, without being evaluated,
 * and a key passes if it is among them.
 */
#include "RecipeKeyCheck.h"

#include <algorithm>
#include <cctype>
#include <set>

#include "Recipes.h"
#include "Shapes.h"
#include "engine/base/KnownKeys.h"

namespace {

using Keys = std::vector<std::string>;
using Names = std::set<std::string>;

const Keys kModelKeys = {"size",     "h",        "seed",  "plain",     "float",    "drop", "rough",
                         "two",      "ground",   "reach", "aomin",     "swept",    "keep", "wild",
                         "noshadow", "straight", "turns", "untouched", "passable", "sails"};
const Keys kCopyKeys = {"rep", "row", "ring", "mir"}, kTransformKeys = {"yaw", "pitch", "roll", "scale"};
const Keys kStyleKeys = {"tone", "sway"};

void append(Keys& keys, const Keys& more) { keys.insert(keys.end(), more.begin(), more.end()); }

// Collects the names in an expression: "w*.5+rise" contains w and rise.
void addNames(std::string_view text, Names& names) {
  // std::isalpha and std::isalnum need values that fit an unsigned char, which a negative char
  // does not.
  const auto isLetter = [](unsigned char c) { return std::isalpha(c); };
  const auto isOfName = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
  for (auto end = text.begin(); end != text.end();) {
    const auto begin = std::find_if(end, text.end(), isLetter);
    end = std::find_if_not(begin, text.end(), isOfName);
    // After the last name the rest is searched once more, which can add an empty name: "w*.5"
    // gives w and an empty one.
    names.emplace(begin, end);
  }
}

class KeyCheck {
 public:
  explicit KeyCheck(const Recipes& recipes) : m_recipes(recipes) {}

  void CheckRecipe(const SourceLine& recipe) {
    Keys allowed = FindVariables(recipe, recipe);
    if (recipe.word == "model") append(allowed, kModelKeys);
    allowOnly(recipe, allowed);
    for (const SourceLine& line : recipe.body) CheckLine(line);
  }

 private:
  void CheckLine(const SourceLine& line) {
    Keys allowed;
    if (const SourceLine* definition = m_recipes.FindDefinition(line.word)) {
      allowed = FindVariables(line, *definition);
      // A default that the line sets is left out here, so such a key passes only if it is used as
      // a variable or is among the keys added below.
      for (auto& [key, value] : definition->keys)
        if (!line.Find(key)) allowed.push_back(key);
      allowed.push_back("tone");
    } else if (const Shape* shape = findShape(line.word)) {
      allowed = shape->keys;
      append(allowed, kStyleKeys);
    } else if (line.word != "group" && line.word != "bone" && line.word != "mark" && line.word != "set") {
      throw SourceError(line, "there is no shape \"" + line.word + "\"");
    }
    append(allowed, kCopyKeys);
    // RecipeReader does not read these for shapes that run between two points.
    if (!runsBetweenPoints(line.word)) append(allowed, kTransformKeys);
    allowOnly(line, allowed);
    for (const SourceLine& inner : line.body) CheckLine(inner);
  }

  // The keys of a line that `recipe` uses as variables.
  Keys FindVariables(const SourceLine& line, const SourceLine& recipe) const {
    // Names in the recipe's own key values count too, since a default may refer to a key of the
    // line.
    Names used, seen;
    for (auto& [key, value] : recipe.keys) addNames(value, used);
    AddUsed(recipe.body, used, seen);
    Keys keys;
    for (auto& [key, value] : line.keys)
      if (used.contains(key)) keys.push_back(key);
    return keys;
  }

  // Follows calls, because a variable is also visible in the definitions that are called below it.
  void AddUsed(const std::vector<SourceLine>& lines, Names& used, Names& seen) const {
    for (const SourceLine& line : lines) {
      for (auto& guard : line.guards) addNames(guard, used);
      for (auto& argument : line.arguments) addNames(argument, used);
      for (auto& [key, value] : line.keys) addNames(value, used);
      AddUsed(line.body, used, seen);
      const SourceLine* definition = m_recipes.FindDefinition(line.word);
      // Each definition is followed once. That is enough, since its names stay in `used`, and it
      // ends the recursion when definitions call each other.
      if (!definition || !seen.insert(line.word).second) continue;
      for (auto& [key, value] : definition->keys) addNames(value, used);
      AddUsed(definition->body, used, seen);
    }
  }

  const Recipes& m_recipes;
};

}  // namespace

void checkKeys(const Recipes& recipes) {
  for (const SourceLine* recipe : recipes.GetAll()) KeyCheck(recipes).CheckRecipe(*recipe);
}
