#include "presentation/land/BakedGround.h"

#include <algorithm>
#include <cmath>

#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/drawing/materials/Shaders.h"

namespace {

constexpr int kSide = 2048;  // texels
constexpr float kTexelsPerUnit = kSide / LandFile::kSide;
constexpr float kPatchSide = 16;  // largest patch baked at once, units
constexpr int kPatchTexels = int(kPatchSide * kTexelsPerUnit);
constexpr int kSunTexelsPerUnit = 64;  // baked shadows are sharper than the shadow map's
constexpr int kSunSide = int(kPatchSide) * kSunTexelsPerUnit;
constexpr float kShadowEdge = .062f;    // softness, units
constexpr float kHighest = 6;           // tallest building, which bounds shadow length, units
constexpr float kPaving = .1f;          // units; lower models count as paving
constexpr size_t kMaxPartialBakes = 6;  // changes per frame; more trigger a full bake
constexpr GroundArea kLand{LandFile::kCorner, LandFile::kCorner + LandFile::kSide};

// ---- occlusion and wear around models ----

void markPlant(GroundMap& map, const ModelMesh& model, Vector2 middle, float scale) {
  const float wide = std::min(distance(model.low, model.high) * .5f * .42f, 1.2f) * scale;
  map.Shade(middle, Vector2(wide * .5f), .42f, wide * .9f);
}

void markHouse(GroundMap& map, const ModelMesh& model, Vector2 middle, bool isTurned, bool isWorn) {
  Vector2 half(model.footprintX * .5f, model.footprintZ * .5f);
  if (isTurned) std::swap(half.x, half.y);
  const float soft = std::min(half.x, half.y) > .75f ? 1 : .4f;
  if (model.high.y < kPaving) return map.PaintBareEarth(middle, half - .2f, .44f);  // adjacent paving merges
  if (isWorn) map.PaintBareEarth(middle, half - .45f * soft, .5f * soft);
  map.Shade(middle, half - .25f, .45f, .7f * soft);
}

void mark(GroundMap& map, const ModelRenderer& renderer) {
  const ModelMesh& model = *renderer.GetModel();
  if (renderer.m_GroundMark == ModelRenderer::eNoMark || model.grounded) return;
  const Matrix4& transform = renderer.GetObject().GetLocalToWorld();
  const Vector2 middle(transform[3].x, transform[3].z);
  const bool isWorn = renderer.m_GroundMark == ModelRenderer::eWorn,
             isTurned = std::abs(transform[0].z) > std::abs(transform[0].x);
  if (isWorn || model.footprintX > 1 || model.footprintZ > 1)
    markHouse(map, model, middle, isTurned, isWorn);
  else
    markPlant(map, model, middle, glm::length(Vector3(transform[0])));
}

// Frustum test for a ground area over the terrain's whole height range.
bool sees(const Frustum& view, const GroundArea& area) {
  const Vector2 middle = (area.low + area.high) * .5f;
  return view.Sees({middle.x, kHighest / 2, middle.y}, distance(middle, area.high) + kHighest / 2);
}

}  // namespace

BakedGround::BakedGround(std::shared_ptr<const LandFile> land, Graphics::Id vertexArray)
    : m_land(std::move(land)), m_vertexArray(vertexArray), m_sun(kSunSide) {
  Graphics& graphics = Graphics::Get();
  const auto texture = [&](int side) {
    return GpuResource(Graphics::eTexture, graphics.MakeTexture({.width = side, .height = side}));
  };
  m_map = texture(GroundMap::kTexels);
  // Uploads the whole map now, because the sea samples it beyond the baked area. Models are added later.
  graphics.FillTexture(m_map.Get(), 0, {0, 0, GroundMap::kTexels, GroundMap::kTexels}, m_land->map.m_texels.data());
  m_patch = texture(kPatchTexels);
  m_toPatch = {Graphics::eTarget,
               graphics.MakeTarget({.width = kPatchTexels, .height = kPatchTexels, .colour = m_patch.Get()})};
  m_texture = texture(kSide);
}

// ---- invalidation ----

void BakedGround::Update(Graphics& graphics) {
  // Buildings appear one by one behind the load screen, so baking waits and runs once at the end.
  const MenuLayerLoadScreen* cover = MenuLayerLoadScreen::GetInstance();
  if (cover && cover->IsFullyVisible()) {
    m_season = -1;
    return;
  }
  const Atmosphere& mood = WorldLight::GetAtmosphere();
  const Vector3 towardsSun = mood.GetSunDirection();
  const bool isFirst = m_season < 0, isOther = mood.season != m_season || towardsSun != m_towardsSun;
  m_season = mood.season;
  m_towardsSun = towardsSun;
  if (isFirst) {
    m_stale.reset();
    WorldLight::SetGroundTextures(m_map.Get(), m_texture.Get());
    return Bake(graphics, kLand);
  }

  const auto& changes = WorldLight::GetModels().GetChanges();
  if (isOther || changes.size() > kMaxPartialBakes) m_stale.set();
  for (const GroundArea& change : changes)
    if (m_stale.none())
      Bake(graphics, change);
    else
      MarkTiles(WithShadows(change));
  if (m_stale.any()) BakeNextTiles(graphics);
}

GroundArea BakedGround::AreaOf(size_t tile) {
  constexpr float kTile = LandFile::kSide / kTilesAcross;
  const Vector2 low = kLand.low + Vector2(tile % kTilesAcross, tile / kTilesAcross) * kTile;
  return {low, low + kTile};
}

void BakedGround::MarkTiles(const GroundArea& area) {
  for (size_t tile = 0; tile < m_stale.size(); tile++)
    if (area.Overlaps(AreaOf(tile))) m_stale.set(tile);
}

// Bakes one tile, or all of them for a screenshot. Tiles are taken round-robin, because they can be invalidated again
// every frame while the village changes.
void BakedGround::BakeNextTiles(Graphics& graphics) {
  const Frustum view = WorldLight::GetLastView();
  for (const bool isInSight : {true, false})
    for (size_t looked = 0; looked < m_stale.size(); looked++) {
      const size_t tile = m_turn++ % m_stale.size();
      const GroundArea area = AreaOf(tile);
      if (!m_stale[tile] || (isInSight && !sees(view, area))) continue;
      UpdateMap(graphics, area);
      BakePatch(graphics, area);
      m_stale.reset(tile);
      if (isInSight) WorldLight::InvalidateStatic();
      if (!Drawing::IsTakingScreenshot()) return;
    }
}

// Extends an area by the reach of the shadows cast from it.
GroundArea BakedGround::WithShadows(const GroundArea& area) const {
  const Vector2 shadow = Vector2(m_towardsSun.x, m_towardsSun.z) / m_towardsSun.y * -kHighest;
  return {glm::max(glm::floor(area.low + glm::min(shadow, Vector2(0)) - 1.f), kLand.low),
          glm::min(glm::ceil(area.high + glm::max(shadow, Vector2(0)) + 1.f), kLand.high)};
}

// ---- baking ----

void BakedGround::Bake(Graphics& graphics, const GroundArea& change) {
  const GroundArea area = WithShadows(change);
  UpdateMap(graphics, change);
  for (float z = area.low.y; z < area.high.y; z += kPatchSide)
    for (float x = area.low.x; x < area.high.x; x += kPatchSide)
      BakePatch(graphics, {{x, z}, glm::min(Vector2(x, z) + kPatchSide, area.high)});
  WorldLight::InvalidateStatic();
}

// Restores the original ground map in an area, then applies the occlusion and wear of the models on it.
void BakedGround::UpdateMap(Graphics& graphics, const GroundArea& area) {
  constexpr float kReach = 3;  // how far occlusion and wear extend beyond a model, units
  const auto texel = [](float coordinate) {
    return std::clamp(int((coordinate - GroundMap::kOrigin) / GroundMap::kUnit), 0, GroundMap::kTexels);
  };
  const int left = texel(area.low.x - kReach), right = texel(area.high.x + kReach);
  const int low = texel(area.low.y - kReach), high = texel(area.high.y + kReach);
  if (left >= right || low >= high) return;

  GroundMap fresh = m_land->map;
  const GroundArea wide{area.low - 2 * kReach, area.high + 2 * kReach};
  WorldLight::GetModels().ForEachStatic(wide, [&](const ModelRenderer& renderer) { mark(fresh, renderer); });

  constexpr size_t kBytes = GroundMap::eChannels;
  std::vector<uint8_t> texels;
  for (int row = low; row < high; row++) {
    const auto begin = fresh.m_texels.begin() + std::ptrdiff_t(size_t(row * GroundMap::kTexels + left) * kBytes);
    texels.insert(texels.end(), begin, begin + std::ptrdiff_t(size_t(right - left) * kBytes));
  }
  graphics.FillTexture(m_map.Get(), 0, {left, low, right - left, high - low}, texels.data());
}

void BakedGround::BakePatch(Graphics& graphics, const GroundArea& patch) {
  const Vector2 size = patch.high - patch.low;
  m_sun.Aim(m_towardsSun, patch, int(std::max(size.x, size.y)) * kSunTexelsPerUnit);
  m_sun.Draw(WorldLight::GetModels(), patch);

  const Vector2 corner = (patch.low - kLand.low) * kTexelsPerUnit, texels = size * kTexelsPerUnit;
  const Graphics::Area area{0, 0, int(texels.x), int(texels.y)};
  graphics.SetTarget(m_toPatch.Get(), area);
  graphics.Clear(Graphics::eColourBuffer | Graphics::eDepthBuffer, {0, 0, 0, .75f * (m_towardsSun.y + .12f) / 1.12f});

  const Shader& shader = Shaders::Find("World/BakeGround");
  const Vector4 where(patch.low, size);
  const Vector2 soft(kShadowEdge / m_sun.GetWidth() * m_sun.GetUsedFraction(), m_sun.GetUsedFraction());
  const Graphics::NamedTexture textures[] = {{"_PatchSun", m_sun.GetTexture()}, {"_GroundMap", m_map.Get()}};
  // Draws the ground, then the rock beneath it, then offset copies at greater depth that dilate the bake around cliffs.
  constexpr float kRim = 1.5f / kTexelsPerUnit;
  const Vector3 shifts[] = {{0, 0, 0}, {0, 0, .2f}, {kRim, 0, .5f}, {-kRim, 0, .5f}, {0, kRim, .5f}, {0, -kRim, .5f}};
  for (size_t coat = 0; coat < std::size(shifts); coat++) {
    const Graphics::Uniform values[] = {
        {"_Patch", where}, {"_SunView", m_sun.GetView()}, {"_Soft", soft}, {"_Shift", shifts[coat]}};
    for (const LandFile::Patch& piece : m_land->landPatches) {
      const Vector2 reach(piece.half.x + kRim, piece.half.z + kRim), middle(piece.middle.x, piece.middle.z);
      if (!patch.Overlaps({middle - reach, middle + reach})) continue;
      for (int part = 0; part < LandFile::eLandParts; part++) {
        if (coat < 2 && (part == LandFile::eCliff) != (coat == 1)) continue;
        countedDraw({.program = shader.GetProgram(),
                     .vertexArray = m_vertexArray,
                     .first = piece.parts[part].first,
                     .count = piece.parts[part].count,
                     .state = shader.GetState(),
                     .values = values,
                     .textures = textures});
      }
    }
  }
  graphics.CopyToTexture(m_toPatch.Get(), area, m_texture.Get(), int(corner.x), int(corner.y));
}
