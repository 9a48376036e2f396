/*
 * Simulates a bolt as a chain of short segments and adds one pressure pulse for each, delayed and
 * weakened by its distance. The sum is then compressed and sent through a low-pass filter that
 * closes as sound from farther away arrives. The compression level comes from the finished sum, so
 * this order matters.
 */
#include "nature/Thunder.h"

#include <algorithm>
#include <cmath>

#include "synthesis/Curve.h"

namespace {

struct Point {
  double x, y;  // metres from the listener, to the side and up
};

// Generates the path of a lightning bolt by midpoint displacement: first upwards, then away into the clouds.
std::vector<Point> flash(double nearest, double farthest, SoundRandom& random) {
  constexpr int kPieces = 4096;
  constexpr double kCrookedness = 0.33;
  std::vector<Point> path(kPieces + 1);
  path[0] = {nearest, 0};
  path[kPieces / 2] = {nearest * 1.1, nearest * 0.8};
  path[kPieces] = {farthest * 0.8, farthest * 0.6};
  // Each pass fills the midpoints between points that are already set, so the three points above
  // must come first and kPieces must be a power of two.
  for (int step = kPieces / 2; step > 1; step /= 2)
    for (int k = 0; k < kPieces; k += step) {
      const Point a = path[size_t(k)], b = path[size_t(k + step)];
      const double bend = kCrookedness * std::hypot(b.x - a.x, b.y - a.y);
      const double x = random.Between(-bend, bend), y = random.Between(-bend, bend);
      path[size_t(k + step / 2)] = {(a.x + b.x) / 2 + x, (a.y + b.y) / 2 + y};
    }
  return path;
}

}  // namespace

StereoBuffer thunder(double seconds, double nearest, double farthest, SoundRandom& random) {
  constexpr double kSpeed = 340;  // metres a second
  const std::vector<Point> path = flash(nearest, farthest, random);
  const int pieces = int(path.size()) - 1;
  double first = farthest;
  for (const Point& point : path) first = std::min(first, std::hypot(point.x, point.y));

  StereoBuffer buffer(seconds);
  // Varies the strength along the bolt.
  const Signal heat = smoothNoise({pieces, false}, pieces / kRate / 16, random.Seed());
  for (int k = 0; k < pieces; ++k) {
    const Point a = path[size_t(k)], b = path[size_t(k + 1)];
    const double distance = std::hypot(a.x, a.y), along = double(k) / pieces, hot = heat[size_t(k)];
    // The second term stresses the near end of the path: it is 1 at the start and about 0.05 after
    // a quarter.
    const double force = (0.12 + hot * hot) * std::sqrt(1 - along) + std::exp(-12 * along);
    const double gain = force * std::hypot(b.x - a.x, b.y - a.y) / distance * random.Between(0.2, 1);
    Signal clap(size_t(frames(random.Between(0.0015, 0.006))));  // an N-shaped pressure wave
    // The half sample centres the ramp, so that the pulse sums to zero: four samples give 0.75,
    // 0.25, -0.25, -0.75.
    for (size_t i = 0; i < clap.size(); ++i) clap[i] = float(1 - 2 * (double(i) + 0.5) / double(clap.size()));
    // Subtracting `first` removes the silence before the nearest segment is heard.
    buffer.Add((distance - first) / kSpeed + 0.02, clap, gain, std::clamp(a.y / farthest, -0.6, 0.6));
  }

  double power = 0;
  for (const float x : buffer.left) power += x * x / double(buffer.left.size());
  const double full = 3.2 * std::sqrt(power);  // the level at which the sum is compressed
  applyFilter(buffer, [=] {
    return [=, air = Filter(), i = 0](double x) mutable {
      // The argument of the power follows the distance from which sound arrives at sample i. The
      // cutoff is 6500 Hz at 300 m and about 2830 Hz at 600 m.
      if (i % 32 == 0) air.Tune(6500 * std::pow(300 / (first + kSpeed * i / kRate), 1.2), 0.6);
      ++i;
      return air.LowPass(std::tanh(x / full));
    };
  });
  boostHighs(buffer, 320, 1);
  return buffer;
}
