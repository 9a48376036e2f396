#pragma once
#include <limits>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/base/SourceLines.h"

class Texture;

// One emitter of an effect, as defined in content/effects. Values are in world units, seconds and degrees.
class ParticleEmitter {
 public:
  static constexpr float kNever = std::numeric_limits<float>::infinity();

  // A range from which each particle picks a random value.
  struct Span {
    float from = 0, to = 0;
  };
  // A palette colour, which follows the season, or a fixed colour if `palette` is -1. The opacity is always colour.a.
  struct Tint {
    int palette = -1;
    Colour colour;
  };
  enum Shape : uint8_t { ePoint, eBox, eDisc, eRing, eCone, eView };
  enum Landing : uint8_t { eFallsOn, eVanishes, eRests };

  std::string name;

  // ---- the texture: a strip of frames in one row ----
  std::string image;
  int frames = 1;
  float framesPerSecond = 0;  // 0: the frames play once during its life

  // ---- timing ----
  Span life{1, 1};
  size_t maxCount = 1000;
  float rate = 0, rateSeconds = kNever;  // particles per second, and for how long
  int burst = 0;
  float burstAt = 0, burstEvery = kNever;

  // ---- position and direction ----
  Shape shape = ePoint;
  Vector3 at{0};
  Vector3 size3{0};                 // of a box
  float radius = 0;                 // of a disc, ring or cone
  float outwards = 0;               // added to the aim on the rim
  float nearest = 0, farthest = 0;  // of the view
  Vector3 aim{0, 1, 0};
  float spread = 0;  // tangent
  Span speed;
  float gravity = 0, drag = 0, wind = 0;
  float sway = 0, swings = 1;

  // ---- appearance ----
  Span size;                  // half the width
  float ratio = 1;            // height to width
  std::vector<float> growth;  // spread evenly over life
  Span turn, spin;
  std::vector<Tint> colours;        // spread evenly over life
  std::vector<Tint> colourChoices;  // each particle gets a random one of these
  bool isLit = false;
  bool isAlignedToVelocity = false;  // the sprite's right edge points along its velocity
  bool isFlat = false;               // lies on the ground
  float stretch = 0;                 // stretches it to the distance it travels in this time
  float glow = 0;                    // 0 covers what is behind it, 1 only adds light

  // ---- on the ground ----
  Landing landing = eFallsOn;
  float restSeconds = 0;
  std::vector<std::pair<std::string, int>> splashes;  // the emitters to trigger on landing, each with a particle count

  // Throws SourceError.
  void Read(const SourceLine& source);
  bool HasEnd() const { return (rate <= 0 || rateSeconds < kNever) && (burst <= 0 || burstEvery == kNever); }
  // The time of the last emission, for emitters that end.
  float GetEnd() const { return std::max(rate > 0 ? rateSeconds : 0, burst > 0 ? burstAt : 0); }
};

// Several emitters that play together, drawn in their order.
class ParticleEffect {
 public:
  std::string name;
  std::vector<ParticleEmitter> emitters;

  size_t FindEmitter(const std::string& emitter) const;  // returns the emitter count for an unknown name

  // Reads the effects of a file. Throws SourceError for an unknown word, colour or emitter.
  static std::vector<std::shared_ptr<const ParticleEffect>> Read(const std::vector<SourceLine>& source);
  // Finds an effect by name, such as "Weather/HeavyRain"; null for an unknown name.
  static std::shared_ptr<const ParticleEffect> Find(const std::string& name);
};

// A texture atlas of all effects' sprites, so that everything is drawn in one batch.
class ParticleSprites {
 public:
  static std::shared_ptr<Texture> GetTexture();
  // A sprite's rectangle in the atlas, from the lower left corner; empty for an unknown sprite.
  static Rect Find(const std::string& image);
};
