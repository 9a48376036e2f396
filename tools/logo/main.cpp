/*
 * Renders the first sequence of a screen with cairo, one image per frame. The screen is built
 * once. For each frame every track writes its interpolated pose into the same tree of entities,
 * which is then painted, parents first, onto a new surface. A pose overwrites the values of the
 * frame before, so nothing accumulates.
 */
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <iostream>

#include "Drawings.h"
#include "ScreenBuilder.h"

using namespace screens;

namespace {

const char* kUsage = R"(logoc FOLDER STYLE OUT

Plays the sequence of FOLDER/logo.screen and writes an image for each of its frames: OUT/TavrinLogo_01.pixels and on.
STYLE is the file with what all screens share. The game shows the logo before anything else is loaded, so it cannot play the
sequence itself.
)";

// The size at which the load screen shows the logo on a 1080p screen.
constexpr int kWidth = 704, kHeight = 270;

float between(float from, float to, float share) { return from + (to - from) * share; }

// Applies a track's pose at a frame, with linear interpolation between its keys.
void pose(std::vector<Entity>& entities, const Track& track, float frame) {
  for (auto& entity : entities) {
    // The search goes down only through entities with other names, not into the children of a
    // match. Matches in different branches all get the pose.
    if (entity.name != track.target) {
      pose(entity.children, track, frame);
      continue;
    }
    // With keys at 0, 10 and 20 and frame 15, next becomes 2 and the share is .5. Clamping holds
    // the first pose before the first key and the last pose after the last key. A track needs at
    // least one key; with a single one, a and b are the same.
    size_t next = 1;
    while (next + 1 < track.keys.size() && track.keys[next].time < frame) next++;
    const Key &a = track.keys[next - 1], &b = track.keys[std::min(next, track.keys.size() - 1)];
    const float share = b.time > a.time ? std::clamp((frame - a.time) / (b.time - a.time), 0.f, 1.f) : 0;
    entity.x = between(a.x, b.x, share), entity.y = between(a.y, b.y, share);
    entity.sx = between(a.sx, b.sx, share), entity.sy = between(a.sy, b.sy, share);
    entity.rotation = between(a.rotation, b.rotation, share);
    entity.tint.a = ColourBytes::ToByte(between(a.alpha, b.alpha, share));
  }
}

void paint(cairo_t* painter, const std::vector<Entity>& entities, const Drawings& drawings) {
  for (auto& entity : entities) {
    // This skips the children too. A scale of 0 would also give cairo a matrix that cannot be
    // inverted, which puts the painter into an error state.
    if (entity.tint.a == 0 || entity.sx == 0 || entity.sy == 0) continue;
    cairo_save(painter);
    cairo_translate(painter, entity.x, entity.y);
    cairo_rotate(painter, entity.rotation);
    cairo_scale(painter, entity.sx, entity.sy);
    // The group fades the entity and its children as one picture, so that overlapping parts do not
    // show through each other.
    if (entity.tint.a < 255) cairo_push_group(painter);
    if (entity.kind == Kind::Image) {
      const std::string name = std::filesystem::path(entity.image).stem();
      // The shift by half the size centres the image. It is undone before the children are
      // painted, because their positions count from the centre.
      cairo_save(painter);
      cairo_translate(painter, -entity.w / 2, -entity.h / 2);
      drawings.PaintOn(painter, name, entity.w, entity.h);
      cairo_restore(painter);
    }
    paint(painter, entity.children, drawings);
    if (entity.tint.a < 255) {
      cairo_pop_group_to_source(painter);
      cairo_paint_with_alpha(painter, entity.tint.a / 255.);
    }
    cairo_restore(painter);
  }
}

void compile(const std::string& folder, const std::string& style, const std::string& out) {
  ImageSizes imageSizes;
  imageSizes.AddFolder(folder);
  Drawings drawings;
  drawings.AddTree(folder);
  ScreenBuilder builder(imageSizes);
  builder.ReadShared(style);
  Screen logo = builder.Build(folder + "/logo.screen").at(0);
  const Sequence& sequence = logo.sequences.at(0);

  // Frames count from 1, so the pose at time 0 is not drawn, and a length of 30.5 gives 30 images.
  for (int frame = 1; frame <= int(sequence.length); frame++) {
    for (auto& track : sequence.tracks) pose(logo.entities, track, float(frame));
    const Surface surface = makeSurface(kWidth, kHeight);
    const Painter painter = paintOn(surface);
    cairo_translate(painter.get(), kWidth / 2., kHeight / 2.);
    // Both axes use the ratio of the heights, so the picture is not distorted.
    cairo_scale(painter.get(), double(kHeight) / kCanvasHeight, double(kHeight) / kCanvasHeight);
    paint(painter.get(), logo.entities, drawings);
    char name[32];
    std::snprintf(name, sizeof name, "/TavrinLogo_%02d.pixels", frame);
    writePixels(toPixels(surface), out + name);
  }
}

}  // namespace

int main(int count, char** words) {
  if (count != 4) {
    std::cerr << kUsage;
    return 2;
  }
  try {
    compile(words[1], words[2], words[3]);
    return 0;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
