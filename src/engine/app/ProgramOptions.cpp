#include "engine/app/ProgramOptions.h"

#include <algorithm>
#include <cstdio>

#include "engine/base/Clock.h"
#include "engine/base/Numbers.h"

namespace {

template <class Number>
bool readWithin(std::string_view text, Number lowest, Number highest, Number& number) {
  return readNumber(text, number) && number >= lowest && number <= highest;
}

bool readSize(ProgramOptions& options, const std::string& text) {
  const size_t cross = text.find('x');
  return cross != std::string::npos && readWithin(std::string_view(text).substr(0, cross), 16, 8192, options.width) &&
         readWithin(std::string_view(text).substr(cross + 1), 16, 8192, options.height);
}

bool readDate(ProgramOptions& options, const std::string& text) {
  CalendarDate date;
  int length = 0;
  const int read = std::sscanf(text.c_str(), "%4d-%2d-%2dT%2d:%2d:%2d%n", &date.year, &date.month, &date.day,
                               &date.hour, &date.minute, &date.second, &length);
  if (read != 6 || size_t(length) != text.size()) return false;
  options.date = fromCalendar(date);
  const CalendarDate back = toCalendar(*options.date);  // differs for days and hours that do not exist
  return back.month == date.month && back.day == date.day && back.hour == date.hour && back.minute == date.minute;
}

bool readScreenshot(ProgramOptions& options, const std::string& text) {
  ProgramOptions::Screenshot wanted{text, -1};
  const size_t at = text.rfind('@');
  if (at != std::string::npos && readWithin<int64_t>(std::string_view(text).substr(at + 1), 1, INT64_MAX, wanted.frame))
    wanted.file.resize(at);
  if (wanted.file.empty()) return false;
  options.screenshots.push_back(wanted);
  return true;
}

bool readText(std::string& field, const std::string& text) {
  field = text;
  return !text.empty();
}

struct Option {
  const char *name, *value, *help;  // a switch has a null value
  bool (*read)(ProgramOptions&, const std::string&);
};

constexpr Option kOptions[] = {
    {"--headless", nullptr, "render off-screen, without a window or sound output",
     [](ProgramOptions& o, const std::string&) { return o.headless = true; }},
    {"--size", "WxH", "window size in pixels (default: fits the display; headless: 1280x720)", readSize},
    {"--frames", "N", "save and exit after N frames; there are 40 per second",
     [](ProgramOptions& o, const std::string& s) { return readWithin<int64_t>(s, 1, INT64_MAX, o.frames); }},
    {"--fixed-step", nullptr, "run as fast as possible; each frame advances all clocks by 1/40 s",
     [](ProgramOptions& o, const std::string&) { return o.fixedStep = true; }},
    {"--saves", "DIR", "folder for saves",
     [](ProgramOptions& o, const std::string& s) { return readText(o.saves, s); }},
    {"--data", "DIR", "folder with the compiled content",
     [](ProgramOptions& o, const std::string& s) { return readText(o.data, s); }},
    {"--scene", "NAME", "show this scene instead of the game",
     [](ProgramOptions& o, const std::string& s) { return readText(o.scene, s); }},
    {"--seed", "N", "random seed, for reproducible runs",
     [](ProgramOptions& o, const std::string& s) { return readWithin<int64_t>(s, 0, INT64_MAX, o.seed.emplace()); }},
    {"--date", "2024-06-01T12:00:00", "date at the start, in UTC", readDate},
    {"--input", "FILE",
     "replay input from a file with one event per line:\n"
     "FRAME touch FINGER began|moved|ended X Y\nFRAME wheel NOTCHES X Y\n"
     "FRAME key NAME\nFRAME text STRING\nFRAME clock +SECONDS",
     [](ProgramOptions& o, const std::string& s) { return readText(o.input, s); }},
    {"--screenshot", "FILE[@FRAME]", "save a frame, or the last one, as PNG; may be repeated", readScreenshot},
    {"--stats", "FILE", "write frame times, draw calls, triangles, sprites and memory as JSON",
     [](ProgramOptions& o, const std::string& s) { return readText(o.stats, s); }},
    {"--verbose", nullptr, "log diagnostics for developers, such as misspelt names",
     [](ProgramOptions& o, const std::string&) { return o.verbose = true; }},
    {"--gpu-path", nullptr, "render as on a GPU, also with a software rasteriser (slow)",
     [](ProgramOptions& o, const std::string&) { return o.gpuPath = true; }},
    {"--developer", nullptr, "F1 opens the developer menu, whose commands can cheat and replace the village",
     [](ProgramOptions& o, const std::string&) { return o.developer = true; }},
    {"--help", nullptr, "show this help", [](ProgramOptions& o, const std::string&) { return o.help = true; }},
};

}  // namespace

bool ProgramOptions::Read(int count, char** arguments, std::string& error) {
  for (int i = 1; i < count; i++) {
    const std::string name = arguments[i];
    const Option* option = nullptr;
    for (const Option& known : kOptions)
      if (name == known.name) option = &known;
    if (!option) {
      error = "unknown option " + name + "; --help lists them";
      return false;
    }
    if (option->value && i + 1 == count) {
      error = name + " needs " + option->value;
      return false;
    }
    const std::string value = option->value ? arguments[++i] : "";
    if (!option->read(*this, value)) {
      error = name + " needs " + option->value + ", not \"" + value + "\"";
      return false;
    }
  }
  return true;
}

const std::string& ProgramOptions::GetHelp() {
  static const std::string help = [] {
    constexpr size_t kColumn = 32;
    std::string text = "tavrin [options]\n\n";
    for (const Option& option : kOptions) {
      std::string line = std::string("  ") + option.name + (option.value ? std::string(" ") + option.value : "");
      line.resize(std::max(kColumn, line.size() + 2), ' ');
      for (const char* c = option.help; *c; c++)
        line += *c == '\n' ? "\n" + std::string(kColumn + 2, ' ') : std::string(1, *c);
      text += line + "\n";
    }
    return text;
  }();
  return help;
}
