#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// A screen in memory: a tree of entities and the sequences that move them. The builder makes it from its source, the
// writers turn it into what the game reads. Units: the canvas is 2726 x 1536, the origin its middle, y grows downwards.
namespace screens {

inline constexpr int kCanvasWidth = 2726, kCanvasHeight = 1536;
inline constexpr float kFramesPerSecond = 30;

struct Tint {
  uint8_t r = 255, g = 255, b = 255, a = 255;
};

enum class Kind { Group, Image, Panel, Text, Hit, Clip };

// What a press on an entity does; an entry of the menu list.
struct Button {
  std::optional<int> code;  // tells the screen's own code which button it was
  std::string action;       // a text action to run as well
  std::string rowClass;     // set for a row of a scrolling list
  std::string touch;        // name of what takes the touch, "" = the whole entity
};

// A group that scrolls under its window; an entry of the menu list.
struct Scroll {
  std::string window;  // name of the clip box
  bool recycling = true;
  float growth = 1;  // the game may enlarge the window by this factor
};

struct Entity {
  Kind kind = Kind::Group;
  std::string name;
  float x = 0, y = 0;  // of the middle, relative to the parent
  float w = 0, h = 0;  // a panel's is that of its art: corners keep their size, the scale stretches the rest
  float sx = 1, sy = 1, turn = 0;  // turn in radians, clockwise on screen
  Tint tint;                       // colour and opacity; of a text, the colour of its letters
  bool hidden = false;

  std::string picture;      // of an image or panel, for example PNG/Card.png
  std::string words, font;  // of a text: phrase tag, or 'words in single quotes'
  float size = 0;
  Tint outline;
  int across = 1, down = 1;  // of a text: 0 left or top, 1 middle, 2 right or bottom

  std::vector<Entity> children;

  // Kept for the menu lists and the checks, not in the scene file.
  std::optional<Button> button;
  std::optional<Scroll> scroll;
  std::string sample;  // what may stand in a text that the game fills
  std::string holds;   // phrase tags that the game may write into a text; * stands for anything
  bool fit = false;    // the game squeezes this text into its box
  int line = 0;        // where it stands in its source
};

// The pose of an entity at one moment; always complete.
struct Key {
  float time = 0;  // frames
  float x = 0, y = 0, sx = 1, sy = 1, turn = 0;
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

  std::string file;  // its source
  std::string renderGroup;
  std::vector<std::pair<std::string, std::string>> attributes;  // of the layer, as the game names them
};

// The first entity of a name, parents before their children; null when there is none.
const Entity* findEntity(const std::vector<Entity>& entities, const std::string& name);

}  // namespace screens
