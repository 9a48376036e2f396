#include "nature/Thunder.h"

#include <algorithm>
#include <cmath>

#include "synthesis/Curve.h"

namespace {

struct Place {
  double x, y;  // metres from the listener, to the side and up
};

// The way of a flash: upright from its foot, then off into the clouds, and crooked at every scale.
std::vector<Place> flash(double nearest, double farthest, RandomSequence& random) {
  constexpr int kPieces = 4096;
  constexpr double kCrookedness = 0.33;
  std::vector<Place> way(kPieces + 1);
  way[0] = {nearest, 0};
  way[kPieces / 2] = {nearest * 1.1, nearest * 0.8};
  way[kPieces] = {farthest * 0.8, farthest * 0.6};
  for (int step = kPieces / 2; step > 1; step /= 2)
    for (int k = 0; k < kPieces; k += step) {
      const Place a = way[size_t(k)], b = way[size_t(k + step)];
      const double bend = kCrookedness * std::hypot(b.x - a.x, b.y - a.y);
      const double x = random.Between(-bend, bend), y = random.Between(-bend, bend);
      way[size_t(k + step / 2)] = {(a.x + b.x) / 2 + x, (a.y + b.y) / 2 + y};
    }
  return way;
}

}  // namespace

Stage thunder(double seconds, double nearest, double farthest, RandomSequence& random) {
  constexpr double kSpeed = 340;  // metres a second
  const std::vector<Place> way = flash(nearest, farthest, random);
  const int pieces = int(way.size()) - 1;
  double first = farthest;
  for (const Place& place : way) first = std::min(first, std::hypot(place.x, place.y));

  Stage stage(seconds);
  const Signal heat = wander({pieces, false}, pieces / kRate / 16, random.Seed());  // some parts clap, others mutter
  for (int k = 0; k < pieces; ++k) {
    const Place a = way[size_t(k)], b = way[size_t(k + 1)];
    const double distance = std::hypot(a.x, a.y), along = double(k) / pieces, hot = heat[size_t(k)];
    const double force = (0.12 + hot * hot) * std::sqrt(1 - along) + std::exp(-12 * along);
    const double gain = force * std::hypot(b.x - a.x, b.y - a.y) / distance * random.Between(0.2, 1);
    Signal clap(size_t(frames(random.Between(0.0015, 0.006))));  // pressure jumps up, falls evenly, jumps back
    for (size_t i = 0; i < clap.size(); ++i) clap[i] = float(1 - 2 * (double(i) + 0.5) / double(clap.size()));
    stage.Add((distance - first) / kSpeed + 0.02, clap, gain, std::clamp(a.y / farthest, -0.6, 0.6));
  }

  double power = 0;
  for (const float x : stage.left) power += x * x / double(stage.left.size());
  const double full = 3.2 * std::sqrt(power);  // the loudest claps press against each other instead of piling up
  shape(stage, [=] {
    return [=, air = Filter(), i = 0](double x) mutable {
      if (i % 32 == 0) air.Tune(6500 * std::pow(300 / (first + kSpeed * i / kRate), 1.2), 0.6);
      ++i;
      return air.Below(std::tanh(x / full));
    };
  });
  brighten(stage, 320, 1);
  return stage;
}
