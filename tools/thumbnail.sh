#!/usr/bin/env bash
# Renders the menus' thumbnail of a building from its model. Needs Debian's package imagemagick.
#   tools/thumbnail.sh Kiln_L3   writes content/art/BuildingRenders/Kiln.png
set -euo pipefail
source "$(dirname "${BASH_SOURCE[0]}")/../cmake/prepare.sh"
model=${1:?Name a model, such as Kiln_L3}
command -v convert >/dev/null || { echo "Install Debian's package imagemagick first." >&2; exit 1; }
build play tavrin content >&2
scene=$root/build/play/data/Scenes/Thumbnail.objects
work=$(mktemp -d)
trap 'rm -rf "$work" "$scene"' EXIT

# The view holds the largest building, and --screenshot always writes opaque pixels. So the model is rendered before
# black and before white: what differs between the two is background.
for background in 0 1; do
  cat >"$scene" <<END
object Camera {
  place 0 22.3 -36.5 pitch=24
  Camera m_IsMain=1 m_Orthographic=1 m_OrthographicSize=7 m_Near=1 m_Far=100 m_Background=$background,$background,$background,1
}
object Sun {
  SunLight
}
use Prefabs/BuildingAssets/$model { place 0 0 0 yaw=212 }
END
  "$root/build/play/tavrin" --scene Thumbnail --headless --fixed-step --size 4096x4096 --frames 2 --saves "$work" \
    --screenshot "$work/$background.png"
done
convert "$work/0.png" \( "$work/0.png" "$work/1.png" -compose difference -composite -threshold 50% -negate \) \
  -alpha off -compose copy_opacity -composite "$work/view.png"
if [ "$(convert "$work/view.png" -format '%[fx:maxima.a]' info:)" = 0 ]; then
  echo "Nothing was rendered. Is there a model $model?" >&2
  exit 1
fi
convert "$work/view.png" -trim +repage -resize 480x480 -modulate 106,118 "$work/model.png"

# A soft shadow on the ground, made from the flattened silhouette.
convert "$work/model.png" -compose over -background none -gravity south -extent 640x490 -gravity north -extent 640x540 \
  \( +clone -fill black -colorize 100 -distort SRT '320,490 1,.3 0 336,490' -blur 0x12 -channel A -evaluate multiply .45 \) \
  +swap -composite -trim +repage -resize 250x246 -gravity center -extent 256x256 "$work/thumbnail.png"
mv "$work/thumbnail.png" "$root/content/art/BuildingRenders/${model%_L[0-9]*}.png"
