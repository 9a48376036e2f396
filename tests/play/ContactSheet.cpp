#include "play/ContactSheet.h"

#include <algorithm>
#include <span>

#include "engine/drawing/textures/Png.h"
#include "engine/files/Files.h"

namespace {

constexpr int kColumns = 3, kRows = 4, kGap = 6, kCellWidth = 640;  // a cell is about this wide
constexpr uint32_t kOpaqueBlack = 0xFF000000;

// The average colour of the `size` by `size` pixels whose lower left corner is at x, y.
uint32_t average(const PngImage& image, int x, int y, int size) {
  uint32_t colour = kOpaqueBlack;
  for (const int shift : {0, 8, 16}) {
    uint32_t sum = 0;
    for (int i = 0; i < size * size; i++)
      sum += image.pixels[size_t((y + i / size) * image.width + x + i % size)] >> shift & 0xFF;
    colour |= sum / uint32_t(size * size) << shift;
  }
  return colour;
}

bool writeSheet(const std::string& folder, std::span<const std::string> names, int number) {
  const int rows = (int(names.size()) + kColumns - 1) / kColumns;
  PngImage sheet, shot;
  for (int cell = 0; const std::string& name : names) {
    if (!shot.Read(files::read(folder + "/" + name + ".png").value_or(""))) return false;
    const int divisor = std::max(1, (shot.width + kCellWidth / 2) / kCellWidth);
    const int width = shot.width / divisor, height = shot.height / divisor;
    sheet.width = kColumns * (width + kGap);
    sheet.height = rows * (height + kGap);
    sheet.pixels.resize(size_t(sheet.width * sheet.height), kOpaqueBlack);

    const int left = cell % kColumns * (width + kGap), bottom = (rows - 1 - cell / kColumns) * (height + kGap);
    for (int y = 0; y < height; y++)
      for (int x = 0; x < width; x++)
        sheet.pixels[size_t((bottom + y) * sheet.width + left + x)] = average(shot, x * divisor, y * divisor, divisor);
    cell++;
  }
  return files::replace(folder + "/sheet-" + std::to_string(number) + ".png", sheet.Write());
}

}  // namespace

bool writeContactSheets(const std::string& folder, const std::vector<std::string>& names) {
  std::span<const std::string> rest = names;
  for (int number = 1; !rest.empty(); number++) {
    const size_t count = std::min<size_t>(rest.size(), kColumns * kRows);
    if (!writeSheet(folder, rest.first(count), number)) return false;
    rest = rest.subspan(count);
  }
  return true;
}
