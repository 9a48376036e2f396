#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/ColourBytes.h"

// An interface screen in memory: a tree of entities and the sequences that animate them. ScreenBuilder makes it from
// its source, and the writers convert it to the formats of the game. The canvas is 2726 x 1536 units with the origin at
// its centre, and y grows downwards.
namespace screens {

inline constexpr int kCanvasWidth = 2726, kCanvasHeight = 1536;
inline constexpr float kFramesPerSecond = 30;

enum class Kind { Group, Image, Panel, Text, Hit, Clip };

// What happens when an entity is pressed. It becomes an option of the menu list.
struct Button {
  std::optional<int> code;  // the menu event that the press raises
  std::string action;       // a text action that runs as well
  std::string rowClass;     // the class of a row of a scrolling list, else ""
  std::string touch;        // the name of the hit box; "" means the whole entity
};

// A group that scrolls behind a clip box. It becomes a scroll panel of the menu list.
struct Scroll {
  std::string window;  // the name of the clip box
  bool recycling = true;
  float growth = 1;  // the factor by which the game may enlarge the window
};

struct Entity {
  Kind kind = Kind::Group;
  std::string name;
  float x = 0, y = 0;                  // the centre, relative to the parent
  float w = 0, h = 0;                  // a panel has the size of its image and is stretched by the scale
  float sx = 1, sy = 1, rotation = 0;  // radians, clockwise on screen
  ColourBytes tint;                    // colour and opacity; for a text, its fill colour
  bool hidden = false;

  std::string image;       // of an image or panel, for example PNG/Card.png
  std::string text, font;  // a phrase tag, or literal text in single quotes
  float size = 0;
  ColourBytes outline;
  int alignX = 1, alignY = 1;  // 0 left or top, 1 centre, 2 right or bottom

  std::vector<Entity> children;

  // Only for the menu lists and the checks; the scene file does not contain these.
  std::optional<Button> button;
  std::optional<Scroll> scroll;
  std::string sample;           // example content of a text that the game fills
  std::string possiblePhrases;  // tags of the phrases that the game may show here, with * as a wildcard
  bool shrinksToFit = false;    // the game squeezes the text into its box
  int line = 0;                 // in its source
};

// The full pose of an entity at one moment.
struct Key {
  float time = 0;  // frames
  float x = 0, y = 0, sx = 1, sy = 1, rotation = 0;
  float alpha = 1;
};

struct Track {
  std::string target;
  std::vector<Key> keys;
};

struct Sequence {
  std::string name;
  float length = 0;  // frames
  std::vector<Track> tracks;
  int line = 0;
};

struct Screen {
  std::string name;
  std::vector<Entity> entities;
  std::vector<Sequence> sequences;

  std::string file;  // the path of its source
  std::string renderGroup;
  std::vector<std::pair<std::string, std::string>> attributes;  // of the layer in the menu list
};

// Returns the first entity with that name, parents before their children, or null.
const Entity* findEntity(const std::vector<Entity>& entities, const std::string& name);

}  // namespace screens
