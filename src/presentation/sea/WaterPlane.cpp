/*
 * Builds a flat sea over several steps, then bakes wave frames one after another and plays them. A
 * step does one job: a running build comes first, then the frame being baked, then the change to
 * another frame when its time has come. Frames hold heights and normals in the triangle order of
 * the base mesh, and GetMesh writes them over a copy of that mesh.
 */
#include "presentation/sea/WaterPlane.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <utility>

#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/objects/ComponentTypes.h"
#include "world/WeatherManager.h"

constexpr int kCellsPerStep = 512;  // enough to finish before the load screen closes
constexpr size_t kTrianglesPerStep = 1000;
constexpr float kBorderWidth = 60;  // units; the outermost cells are as long as this, to reach beyond every view

static Ref<WaterPlane> s_WaterPlane;

WaterPlane* WaterPlane::GetInstance() { return s_WaterPlane.Get(); }

void WaterPlane::Describe(ComponentFields<WaterPlane>& fields) {
  fields.Add("m_DesiredQuadSize", &WaterPlane::m_DesiredQuadSize)
      .Add("maxSeaHeight", &WaterPlane::maxSeaHeight)
      .Add("m_TL", &WaterPlane::m_TL)
      .Add("m_BR", &WaterPlane::m_BR)
      .Add("_FPS", &WaterPlane::_FPS)
      .Add("m_MaxFrames", &WaterPlane::m_MaxFrames);
}

void WaterPlane::OnStart() {
  s_WaterPlane = this;
  WeatherManager::Instance().SetSeaLow();
}

void WaterPlane::OnStep() {
  if (!GameWorld::GetInstance()) return;
  // A size that changes during a build is picked up when that build has ended.
  if (m_DesiredQuadSize != m_QuadSize && !m_Coroutine.IsRunning()) m_Coroutine = Init();
  if (m_Coroutine.IsRunning()) return m_Coroutine.Step();
  if (m_Meshes.empty()) return;

  // The timer also runs during baking, so that time counts towards the period. At 10 frames per
  // second, a bake of .04 s leaves the new frame .06 s on screen.
  m_Timer += Clock::GetDelta();
  if (m_Baking) {
    if (!ProcessWaves()) return;
    m_Meshes.push_back(*std::exchange(m_Baking, {}));
    m_CurrentMesh = m_Meshes.size() - 1;
  } else if (m_MovementEnabled && m_Timer >= 1 / _FPS) {
    m_Timer = 0;
    if (int(m_Meshes.size()) < m_MaxFrames)
      StartBaking();
    else
      PlayNextFrame();
  }
}

// ---- the sea at rest ----

// Builds a grid of quads, two triangles each, with randomly displaced vertices.
StepTask WaterPlane::Init() {
  m_QuadSize = m_DesiredQuadSize;
  m_BaseMesh.reset();
  m_Shown.clear();
  m_Meshes.clear();
  m_Baking.reset();
  m_CurrentMesh = 0;
  // m_Meshes stays empty here, so OnStep has nothing to animate until the size changes.
  if (m_QuadSize <= 0) co_return;

  struct Point {
    Vector3 position;
    bool isSea;
  };
  std::vector<Point> points;
  // Rounded up to cover the whole area: 230 units at a size of 3.8 are 60.5 quads, so 61 columns.
  const auto count = [&](float length) { return size_t(std::max(std::ceil(length / m_QuadSize), 0.f)); };
  const size_t columns = count(m_BR.x - m_TL.x), rows = count(m_BR.z - m_TL.z);
  const auto outwards = [](size_t index, size_t last) {
    if (index == 0) return -kBorderWidth;
    return index == last ? kBorderWidth : 0;
  };
  for (size_t column = 0; column <= columns; column++)
    for (size_t row = 0; row <= rows; row++) {
      // Displaced once and stored, because the cells around a point must agree on its position or
      // gaps would open.
      const Vector3 position = GetOffsetPos(column, row) + Vector3(outwards(column, columns), 0, outwards(row, rows));
      points.push_back({position, GameWorld::GetInstance()->GetTerrainHeight(position.x, position.z) < maxSeaHeight});
    }

  auto mesh = std::make_shared<SeaMesh>();
  int cells = 0;
  for (size_t column = 0; column < columns; column++)
    for (size_t row = 0; row < rows; row++) {
      // Points are stored column by column. With 53 rows a column has 54 points, so the eastern
      // neighbour of point 113 is 167.
      const Point *west = &points[column * (rows + 1) + row], *east = west + rows + 1;
      // One low corner is enough, so the sea runs on under the rising shore.
      if (west[0].isSea || west[1].isSea || east[0].isSea || east[1].isSea)
        for (const auto& triangle : {std::array{west[1], east[1], west[0]}, std::array{east[1], east[0], west[0]}}) {
          const auto chance = int8_t(Random::Range(-128, 128));
          for (const Point& vertex : triangle) mesh->push_back({vertex.position, {0, 127, 0}, chance});
        }
      if (++cells % kCellsPerStep == 0) co_await NextFrame();
    }
  m_Shown = *mesh;
  m_BaseMesh = std::move(mesh);
  // Frame 0 has no data, so GetMesh changes nothing and returns m_Shown, which is still at rest.
  m_Meshes.emplace_back();
}

Vector3 WaterPlane::GetOffsetPos(size_t column, size_t row) const {
  // At most a quarter of a cell either way, so neighbouring points cannot swap places.
  const float x = Random::Range(-.25f, .25f), z = Random::Range(-.25f, .25f);
  return Vector3(m_TL.x, 0, m_TL.z) + Vector3(float(column) + x, 0, float(row) + z) * m_QuadSize;
}

// ---- its waves ----

void WaterPlane::StartBaking() {
  m_Baking.emplace().reserve(m_BaseMesh->size() / 3);
  // The phase follows from the frame's number, not from the time passed. At 10 frames per second
  // the first baked frame has .2, the next .3.
  m_Wave = _FPS * float(m_Meshes.size() + 1) * .01f;
  m_Wave2 = std::cos(m_Wave);
}

bool WaterPlane::ProcessWaves() {
  const float uprights[] = {m_DesiredNormalBiasB, m_DesiredNormalBiasC, m_DesiredNormalBiasD, 1};
  const size_t triangles = m_BaseMesh->size() / 3;
  // The size of m_Baking is the progress, kept between steps. i starts again at 0, but 1000 is a
  // multiple of four, so a triangle has the same bias in every frame.
  for (size_t i = 0; i < kTrianglesPerStep && m_Baking->size() < triangles; i++) {
    const Vertex* rest = &(*m_BaseMesh)[m_Baking->size() * 3];
    Vector3 a = rest[0].position, b = rest[1].position, c = rest[2].position;
    for (Vector3* position : {&a, &b, &c}) ProcessVertex(*position);
    // Points up because of the corner order chosen in Init; another order would turn the normals
    // over.
    Vector3 normal = glm::cross(a - b, a - c);
    normal.y *= uprights[i % 4];
    normal = normalised(normal) * 127.f;
    m_Baking->push_back({{a.y, b.y, c.y}, {int8_t(normal.x), int8_t(normal.y), int8_t(normal.z)}});
  }
  return m_Baking->size() == triangles;
}

void WaterPlane::ProcessVertex(Vector3& vert) const {
  const float along = std::sin(m_Wave * m_DesiredWaveSpeedX + vert.x * m_DesiredWaveFreq);
  const float across = std::sin(m_Wave * (m_DesiredWaveSpeedZ * m_Wave2) + vert.z * m_DesiredWaveFreq2);
  vert.y = (along + across) * m_DesiredWaveHeight;
}

// Plays the frames ping-pong, skipping the flat frame 0.
void WaterPlane::PlayNextFrame() {
  const int last = int(m_Meshes.size()) - 1;
  int next = int(m_CurrentMesh) + m_AnimDir;
  if (next <= 1 && m_AnimDir < 0) {
    next = 1;
    m_AnimDir = 1;
  }
  // Comes second so that an index beyond the last frame is never kept, even when there is only the
  // flat one. The last frame is shown for two periods, since 50 becomes 49 again.
  if (next > last) {
    next = last;
    m_AnimDir = -1;
  }
  m_CurrentMesh = size_t(next);
}

const WaterPlane::SeaMesh& WaterPlane::GetMesh() {
  if (m_Meshes.empty()) return m_Shown;
  Vertex* vertex = m_Shown.data();
  for (const TriangleWaves& facet : m_Meshes[m_CurrentMesh])
    for (const float height : facet.heights) {
      // Only the height and normal are replaced; x, z and chance remain those of the base mesh.
      vertex->position.y = height;
      std::memcpy(vertex++->normal, facet.normal, sizeof facet.normal);
    }
  return m_Shown;
}
