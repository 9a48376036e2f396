/*
 * Draws the land in three passes, for cliffs, meadows and streams, and keeps the painted sheet up
 * to date. The cliff pass does the work for all of them: its prepare step makes the graphics
 * objects on first use, compares season, sun and changed models with the last painting and
 * repaints what differs. A repaint first renews the ground map in MarkMap, then PaintPatch draws
 * shadows and land into a small target and copies it to its place on the sheet.
 */
#include "presentation/GroundPass.h"

#include <algorithm>
#include <cstddef>

#include "engine/drawing/Camera.h"
#include "engine/drawing/DrawCount.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Shaders.h"
#include "engine/drawing/WorldLight.h"

namespace {

constexpr int kSheetSide = 2048;  // texels
constexpr float kTexelsPerUnit = kSheetSide / LandFile::kSide;
// The small target has just this size, so Repaint has to cut larger areas into pieces before
// PaintPatch sees them.
constexpr float kPatchSide = 32;  // largest piece painted at once, units
constexpr int kPatchTexels = int(kPatchSide * kTexelsPerUnit);
constexpr int kSunTexelsPerUnit = 64, kSunSide = 2048;  // shadows on the sheet are finer than those on walls
constexpr float kShadowEdge = .062f;                    // softness, units
// Repaint widens an area by the shadow of a thing this high. Anything higher could leave an old
// shadow standing outside the repainted piece.
constexpr float kHighest = 6;                           // of what is built: so far reach its shadows, units
constexpr size_t kMostChanges = 24;                     // more of them, and all is painted anew
constexpr GroundArea kLand{LandFile::kCorner, LandFile::kCorner + LandFile::kSide};

GroundArea join(const GroundArea& a, const GroundArea& b) { return {glm::min(a.low, b.low), glm::max(a.high, b.high)}; }

// ---- marks on the ground ----

void markTree(GroundMap& map, const ModelRenderer& renderer, Vector2 middle, float scale) {
  const ModelMesh& model = *renderer.GetModel();
  // Half the model's diagonal times .42, but at most 1.2 before scaling: a diagonal of 4 units
  // gives 4 * .5 * .42 = .84.
  const float wide = std::min(distance(model.low, model.high) * .5f * .42f, 1.2f) * scale;
  map.Shade(middle, Vector2(wide * .5f), .42f, wide * .9f);
}

void markHouse(GroundMap& map, const ModelRenderer& renderer, Vector2 middle, const Matrix4& place) {
  const ModelMesh& model = *renderer.GetModel();
  Vector2 half(model.footprintX * .5f, model.footprintZ * .5f);
  // place[0] is the model's x axis in the world. When it runs mostly along z, width and depth
  // change places. The marks stay in line with the axes, so a house at another angle gets the
  // nearer of the two.
  if (std::abs(place[0].z) > std::abs(place[0].x)) std::swap(half.x, half.y);  // turned by a quarter
  // A house whose shorter side is at most 1.5 units gets a narrower border, or the border would
  // eat up the mark: of a half side of .5, taking off .45 leaves .05, while .45 * .4 leaves .32.
  const float soft = std::min(half.x, half.y) > .75f ? 1 : .4f;
  if (renderer.m_GroundMark == ModelRenderer::eWorn) map.Wear(middle, half - .45f * soft, .5f * soft);
  map.Shade(middle, half - .25f, .45f, .7f * soft);
}

void mark(GroundMap& map, const ModelRenderer& renderer) {
  if (renderer.m_GroundMark == ModelRenderer::eNoMark || renderer.GetModel()->grounded) return;
  const Matrix4& place = renderer.GetObject().GetLocalToWorld();
  const Vector2 middle(place[3].x, place[3].z);
  const ModelMesh& model = *renderer.GetModel();
  // A side of more than 1 unit makes a mark in the shape of a house. Worn ground gets that shape
  // at any size, since markTree wears nothing.
  const bool hasFootprint =
      model.footprintX > 1 || model.footprintZ > 1 || renderer.m_GroundMark == ModelRenderer::eWorn;
  if (hasFootprint)
    markHouse(map, renderer, middle, place);
  else
    markTree(map, renderer, middle, glm::length(Vector3(place[0])));
}

}  // namespace

GroundPass::GroundPass(std::shared_ptr<const LandFile> land) : m_land(std::move(land)) {
  const auto add = [&](const char* name, LandFile::LandPart part, bool isStill) {
    const Shader& shader = Shaders::Find(name);
    Drawing::Pass pass{name, shader.GetQueue(), 0, [this, part, &shader](Graphics&, const Camera& camera) {
                         DrawPart(part, shader, Frustum(camera.GetViewProjection()));
                       }};
    pass.isStill = isStill;
    return pass;
  };
  Drawing::Pass cliff = add("World/Cliff", LandFile::eCliff, true);
  cliff.prepare = [this](Graphics& graphics) { Prepare(graphics); };
  cliff.drawForSun = [this](Graphics& graphics, const SunView& sun) {
    // This can run before the first Prepare. Whichever comes first makes the shape, and the check
    // keeps the other from making it again.
    if (!m_shape) MakeCardThings(graphics);
    DrawForSun(sun);
  };
  m_passes.push_back(Drawing::AddPass(cliff));
  m_passes.push_back(Drawing::AddPass(add("World/Ground", LandFile::eMeadow, true)));
  m_passes.push_back(Drawing::AddPass(add("World/Stream", LandFile::eStream, false)));
}

GroundPass::~GroundPass() {
  // The passes call back into this object, so they have to go before its members do.
  for (const int pass : m_passes) Drawing::RemovePass(pass);
}

void GroundPass::MakeCardThings(Graphics& graphics) {
  using Vertex = LandFile::Vertex;
  // The vertices go to the card as raw bytes, so these entries must match the types and places of
  // the fields in LandFile::Vertex.
  static constexpr Graphics::Attribute kCorner[] = {{0, 3, Graphics::eFloat, offsetof(Vertex, position)},
                                                    {1, 3, Graphics::eSignedShare, offsetof(Vertex, normal)},
                                                    {3, 4, Graphics::eShare, offsetof(Vertex, cover)}};
  m_vertices = {Graphics::eBuffer, graphics.MakeBuffer()};
  m_indices = {Graphics::eBuffer, graphics.MakeBuffer()};
  graphics.FillBuffer(m_vertices.Get(), std::span(m_land->vertices));
  graphics.FillBuffer(m_indices.Get(), std::span(m_land->indices));
  // The shape refers to both buffers by ID, so they are made before it and kept as members beside
  // it.
  m_shape = {Graphics::eShape, graphics.MakeShape({m_vertices.Get(), sizeof(Vertex), kCorner}, m_indices.Get(), {})};

  const auto texture = [&](int side) {
    return GraphicsThing(Graphics::eTexture, graphics.MakeTexture({.width = side, .height = side}));
  };
  m_mapTexture = texture(GroundMap::kTexels);
  m_sheet = texture(kSheetSide);
  m_patch = texture(kPatchTexels);
  m_toPatch = {Graphics::eTarget,
               graphics.MakeTarget({.width = kPatchTexels, .height = kPatchTexels, .colour = m_patch.Get()})};
  m_patchSun = std::make_unique<SunMap>(kSunSide);
  WorldLight::ShareGround(m_mapTexture.Get(), m_sheet.Get());
  // Marks the new sheet as unpainted, so that the next Prepare paints the whole land.
  m_season = -1;
}

// ---- painting ----

void GroundPass::Prepare(Graphics& graphics) {
  if (!m_shape) MakeCardThings(graphics);
  const Atmosphere& mood = WorldLight::GetAtmosphere();
  const auto& changes = WorldLight::GetModels().GetChanges();
  // Painting everything reads the models as they stand now, so the single changes need no further
  // look and the method can return.
  if (mood.season != m_season || mood.GetSunDirection() != m_towardsSun || changes.size() > kMostChanges) {
    m_season = mood.season;
    m_towardsSun = mood.GetSunDirection();
    Repaint(graphics, kLand);
    return;
  }
  std::vector<GroundArea> areas;
  for (const GroundArea& change : changes) {
    // Changes that meet are joined into one box, so their common ground is painted once: 0 to 4
    // and 3 to 6 become 0 to 6. A change joins only the first box it meets, so two boxes that have
    // grown can still overlap, and that part is painted twice.
    const auto near = std::find_if(areas.begin(), areas.end(), [&](auto& area) { return area.Meets(change); });
    if (near == areas.end())
      areas.push_back(change);
    else
      *near = join(*near, change);
  }
  for (const GroundArea& area : areas) Repaint(graphics, area);
}

void GroundPass::Repaint(Graphics& graphics, GroundArea area) {
  // MarkMap adds a margin of its own, so it gets the area before the shadows widen it.
  MarkMap(graphics, area);
  // Shadows reach beyond what throws them.
  const Vector2 shadow = Vector2(m_towardsSun.x, m_towardsSun.z) / m_towardsSun.y * -kHighest;
  // Shadows fall away from the sun. With a sun direction of (.6, .8, 0) the reach on x is -.6 / .8
  // * 6 = -4.5, so an area from 10 to 12 grows to 4 and 13 after the margin of 1 and the rounding.
  // The sun's y is a divisor here and must not be 0.
  area.low = glm::max(glm::floor(area.low + glm::min(shadow, Vector2(0)) - 1.f), kLand.low);
  area.high = glm::min(glm::ceil(area.high + glm::max(shadow, Vector2(0)) + 1.f), kLand.high);
  // The last piece in each direction is cut to what remains: 40 units give one piece of 32 and one
  // of 8.
  for (float z = area.low.y; z < area.high.y; z += kPatchSide)
    for (float x = area.low.x; x < area.high.x; x += kPatchSide)
      PaintPatch(graphics, {{x, z}, glm::min(Vector2(x, z) + kPatchSide, area.high)});
  WorldLight::TouchStill();
}

// Begins with the land as it was made and puts the marks of all that stands there now on top.
void GroundPass::MarkMap(Graphics& graphics, const GroundArea& area) {
  constexpr float kReach = 3;  // of a mark beyond what leaves it, units
  const auto texel = [](float place) {
    return std::clamp(int((place - GroundMap::kOrigin) / GroundMap::kUnit), 0, GroundMap::kTexels);
  };
  const int left = texel(area.low.x - kReach), right = texel(area.high.x + kReach);
  const int low = texel(area.low.y - kReach), high = texel(area.high.y + kReach);
  // An area wholly off the map is clamped to an empty range, and there is nothing to send.
  if (left >= right || low >= high) return;

  // A copy, because the marks are written into the texels and the land's own map has to stay
  // unmarked for the next time.
  GroundMap fresh = m_land->map;
  // Things outside the texels that are sent can still reach into them, so models are sought twice
  // as far out: for an area from 10 to 14, texels from 7 to 17 are sent and models from 4 to 20
  // are marked.
  const GroundArea wide{area.low - 2 * kReach, area.high + 2 * kReach};
  WorldLight::GetModels().ForEachStill(wide, [&](const ModelRenderer& renderer) { mark(fresh, renderer); });

  constexpr size_t kBytes = GroundMap::eChannels;
  std::vector<uint8_t> texels;
  for (int row = low; row < high; row++) {
    // Cuts the wanted columns out of each row and packs them without gaps, as a block of exactly
    // the size given to FillTexture.
    const size_t from = size_t(row * GroundMap::kTexels + left) * kBytes, size = size_t(right - left) * kBytes;
    const auto begin = fresh.m_texels.begin() + std::ptrdiff_t(from);
    texels.insert(texels.end(), begin, begin + std::ptrdiff_t(size));
  }
  graphics.FillTexture(m_mapTexture.Get(), 0, {left, low, right - left, high - low}, texels.data());
}

void GroundPass::PaintPatch(Graphics& graphics, const GroundArea& patch) {
  const Vector2 size = patch.high - patch.low;
  // The longer side sets the size of the shadow map: a full piece needs 32 * 64 = 2048 texels,
  // which is just kSunSide. A larger piece would not fit.
  m_patchSun->Aim(m_towardsSun, patch, int(std::max(size.x, size.y)) * kSunTexelsPerUnit);
  m_patchSun->Draw(WorldLight::GetModels(), patch);

  const Vector2 corner = (patch.low - kLand.low) * kTexelsPerUnit, texels = size * kTexelsPerUnit;
  // Each piece is painted at the corner 0, 0 of the small target and gets its place on the sheet
  // only by the copy at the end.
  const Graphics::Area area{0, 0, int(texels.x), int(texels.y)};
  graphics.SetTarget(m_toPatch.Get(), area);
  // The target still holds the piece before this one, so colour and depth are wiped first.
  graphics.Clear(Graphics::eWipeColour | Graphics::eWipeDepth, {0, 0, 0, .75f * (m_towardsSun.y + .12f) / 1.12f});

  const Shader& shader = Shaders::Find("World/Sheet");
  const Vector4 where(patch.low, size);
  const Matrix4& sunView = m_patchSun->GetView();
  const Vector2 soft(kShadowEdge / m_patchSun->GetWidth() * m_patchSun->GetShare(), m_patchSun->GetShare());
  const Graphics::NamedTexture sun{"_PatchSun", m_patchSun->GetTexture()};
  // Meadows first; rock below them; then all once more on each side, deeper still, for the rim round rock faces.
  constexpr float kRim = 1.5f / kTexelsPerUnit;
  const Vector3 shifts[] = {{0, 0, 0}, {0, 0, .2f}, {kRim, 0, .5f}, {-kRim, 0, .5f}, {0, kRim, .5f}, {0, -kRim, .5f}};
  for (size_t coat = 0; coat < std::size(shifts); coat++) {
    const Graphics::Value values[] = {
        {"_Patch", where}, {"_SunView", sunView}, {"_Soft", soft}, {"_Shift", shifts[coat]}};
    for (const LandFile::Patch& piece : m_land->landPatches) {
      const Vector2 reach(piece.radius), middle(piece.middle.x, piece.middle.z);
      // Tests the square round the land patch's circle. That may let in a patch that just misses
      // the piece, but leaves out none that touches it.
      if (!patch.Meets({middle - reach, middle + reach})) continue;
      for (int part = 0; part < LandFile::eLandParts; part++) {
        // Coat 0 takes every part except cliffs, coat 1 takes only cliffs, and the four shifted
        // coats take all parts.
        if (coat < 2 && (part == LandFile::eCliff) != (coat == 1)) continue;
        const LandFile::Range range = piece.parts[part];
        countedDraw({.program = shader.GetProgram(),
                     .shape = m_shape.Get(),
                     .first = range.first,
                     .count = range.count,
                     .state = shader.GetState(),
                     .values = values,
                     .textures = {&sun, 1}});
      }
    }
  }
  graphics.CopyToTexture(m_toPatch.Get(), area, m_sheet.Get(), int(corner.x), int(corner.y));
}

// ---- drawing ----

void GroundPass::DrawPart(LandFile::LandPart part, const Shader& shader, const Frustum& frustum) const {
  for (const LandFile::Patch& patch : m_land->landPatches) {
    const LandFile::Range range = patch.parts[part];
    // A part that this patch lacks has a count of 0 and costs no draw call.
    if (range.count && frustum.Sees(patch.middle, patch.radius))
      countedDraw({.program = shader.GetProgram(),
                   .shape = m_shape.Get(),
                   .first = range.first,
                   .count = range.count,
                   .state = shader.GetState()});
  }
}

void GroundPass::DrawForSun(const SunView& sun) const {
  const Shader& shader = Shaders::Find("World/CliffSunMap");
  const Graphics::Value view("_SunView", sun.view);
  for (const LandFile::Patch& patch : m_land->landPatches) {
    if (!sun.frustum.Sees(patch.middle, patch.radius)) continue;
    // All parts of a patch go into the sun's map with the same shader, so one visibility test
    // serves for the whole patch.
    for (const LandFile::Range range : patch.parts)
      countedDraw({.program = shader.GetProgram(),
                   .shape = m_shape.Get(),
                   .first = range.first,
                   .count = range.count,
                   .window = sun.window,
                   .state = shader.GetState(),
                   .values = {&view, 1}});
  }
}
