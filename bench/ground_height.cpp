// Measures 4,096 height queries on a terrain of 20,000 triangles. The reference is Embree with vertical rays. It also
// counts queries on edges and vertices that find no ground, of which there should be none.
#include <cmath>
#include <cstdlib>
#include <cstring>

#include "Race.h"
#include "engine/base/Noise.h"
#include "engine/ground/Colliders.h"
#include "engine/objects/Scenes.h"

#if __has_include(<embree4/rtcore.h>)
#include <embree4/rtcore.h>
#else  // Debian 12
#include <embree3/rtcore.h>

static void rtcIntersect1(RTCScene scene, RTCRayHit* ray) {
  RTCIntersectContext context;
  rtcInitIntersectContext(&context);
  rtcIntersect1(scene, &context, ray);
}
#endif

namespace {

constexpr int kColumns = 100, kRows = 100;
constexpr float kWidth = 130, kDepth = 110, kAbove = 40;

struct Land {
  std::vector<Vector3> corners;
  std::vector<uint32_t> indices;
};

Land makeLand() {
  Land land;
  RandomSequence random(1);
  for (int row = 0; row <= kRows; row++)
    for (int column = 0; column <= kColumns; column++) {
      const bool isFixed = row % 5 == 0 || column % 5 == 0;
      const float x = kWidth * float(column) / kColumns + (isFixed ? 0 : random.SignedUnit() * .45f);
      const float z = kDepth * float(row) / kRows + (isFixed ? 0 : random.SignedUnit() * .4f);
      land.corners.emplace_back(x, 2 + 1.5f * std::sin(x * .1f) * std::cos(z * .13f), z);
    }
  for (uint32_t row = 0; row < kRows; row++)
    for (uint32_t column = 0; column < kColumns; column++) {
      const uint32_t a = row * (kColumns + 1) + column, b = a + 1, c = a + kColumns + 1, d = c + 1;
      land.indices.insert(land.indices.end(), {a, c, b, b, c, d});
    }
  return land;
}

class RayTracer {
 public:
  explicit RayTracer(const Land& land) : m_device(rtcNewDevice("threads=1")), m_scene(rtcNewScene(m_device)) {
    rtcSetSceneFlags(m_scene, RTC_SCENE_FLAG_ROBUST);
    const RTCGeometry mesh = rtcNewGeometry(m_device, RTC_GEOMETRY_TYPE_TRIANGLE);
    const auto copy = [&](RTCBufferType type, RTCFormat format, const auto& from, size_t stride) {
      const size_t bytes = from.size() * sizeof from[0];
      std::memcpy(rtcSetNewGeometryBuffer(mesh, type, 0, format, stride, bytes / stride), from.data(), bytes);
    };
    copy(RTC_BUFFER_TYPE_VERTEX, RTC_FORMAT_FLOAT3, land.corners, 12);
    copy(RTC_BUFFER_TYPE_INDEX, RTC_FORMAT_UINT3, land.indices, 12);
    rtcCommitGeometry(mesh);
    rtcAttachGeometry(m_scene, mesh);
    rtcReleaseGeometry(mesh);
    rtcCommitScene(m_scene);
  }
  ~RayTracer() {
    rtcReleaseScene(m_scene);
    rtcReleaseDevice(m_device);
  }
  float Height(Vector2 position) const {
    RTCRayHit ray{};
    ray.ray = {position.x, kAbove, position.y, 0, 0, -1, 0, 0, 1e9f, ~0u, 0, 0};
    ray.hit.geomID = RTC_INVALID_GEOMETRY_ID;
    rtcIntersect1(m_scene, &ray);
    return ray.hit.geomID == RTC_INVALID_GEOMETRY_ID ? -1 : kAbove - ray.ray.tfar;
  }

 private:
  RTCDevice m_device;
  RTCScene m_scene;
};

float heightOf(const Collider& collider, Vector2 position) {
  Collider::Hit hit;
  return collider.IntersectsBelow(position.x, kAbove, position.y, hit) ? hit.point.y : -1;
}

int countMisses(const Land& land, const Collider& collider) {
  int misses = 0;
  for (size_t i = 0; i < land.indices.size(); i++) {
    const Vector3 from = land.corners[land.indices[i]], to = land.corners[land.indices[i / 3 * 3 + (i + 1) % 3]];
    for (float share : {0.f, .25f, .5f, .77f}) {
      const Vector3 position = from + (to - from) * share;
      const bool isInside = position.x >= 0 && position.x <= kWidth && position.z >= 0 && position.z <= kDepth;
      misses += isInside && heightOf(collider, {position.x, position.z}) < 0;
    }
  }
  return misses;
}

void GroundHeight(benchmark::State& state) {
  const Land land = makeLand();
  const RayTracer tracer(land);
  auto& collider = Scenes::CreateObject("Land").AddComponent<MeshCollider>();
  collider.SetTriangles(land.corners, land.indices);
  std::vector<Vector2> positions(4096);
  RandomSequence random(2);
  for (Vector2& position : positions) position = {random.Between(0, kWidth), random.Between(0, kDepth)};
  for (const Vector2& position : positions)
    if (std::abs(heightOf(collider, position) - tracer.Height(position)) > .001f) std::abort();

  const auto sum = [&](const auto& height) {
    float all = 0;
    for (const Vector2& position : positions) all += height(position);
    benchmark::DoNotOptimize(all);
  };
  race(
      state, .6, [&] { sum([&](Vector2 position) { return heightOf(collider, position); }); },
      [&] { sum([&](Vector2 position) { return tracer.Height(position); }); });
  state.counters["misses"] = countMisses(land, collider);
  Scenes::Clear();
}
BENCHMARK(GroundHeight)->UseManualTime();

}  // namespace
