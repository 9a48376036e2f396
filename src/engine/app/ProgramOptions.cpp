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
  const CalendarDate back = toCalendar(*options.date);  // finds days and hours that do not exist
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
  const char *name, *value, *help;  // no value: a switch
  bool (*read)(ProgramOptions&, const std::string&);
};

constexpr Option kOptions[] = {
    {"--headless", nullptr, "draw off-screen, without a window and a sound card",
     [](ProgramOptions& o, const std::string&) { return o.headless = true; }},
    {"--size", "WxH", "size of the window in pixels (as suits the display; headless 1280x720)", readSize},
    {"--frames", "N", "end in an orderly way after N frames, 40 a second",
     [](ProgramOptions& o, const std::string& s) { return readWithin<int64_t>(s, 1, INT64_MAX, o.frames); }},
    {"--fixed-step", nullptr, "as fast as it can: every frame is 1/40 s of the game and of its clocks",
     [](ProgramOptions& o, const std::string&) { return o.fixedStep = true; }},
    {"--saves", "DIR", "where the game is saved",
     [](ProgramOptions& o, const std::string& s) { return readText(o.saves, s); }},
    {"--data", "DIR", "where the game's content lies",
     [](ProgramOptions& o, const std::string& s) { return readText(o.data, s); }},
    {"--scene", "NAME", "show this scene in place of the game",
     [](ProgramOptions& o, const std::string& s) { return readText(o.scene, s); }},
    {"--seed", "N", "the same chance in every run",
     [](ProgramOptions& o, const std::string& s) { return readWithin<int64_t>(s, 0, INT64_MAX, o.seed.emplace()); }},
    {"--date", "2024-06-01T12:00:00", "the device's date at the start, UTC", readDate},
    {"--input", "FILE",
     "touches and keys, a line each:\n"
     "FRAME touch FINGER began|moved|ended X Y\nFRAME wheel NOTCHES X Y\n"
     "FRAME key NAME\nFRAME text STRING\nFRAME clock +SECONDS",
     [](ProgramOptions& o, const std::string& s) { return readText(o.input, s); }},
    {"--screenshot", "FILE[@FRAME]", "save the picture of a frame, or the last one, as PNG; may be repeated",
     readScreenshot},
    {"--stats", "FILE", "save times, draw calls, triangles, sprites and memory as JSON",
     [](ProgramOptions& o, const std::string& s) { return readText(o.stats, s); }},
    {"--verbose", nullptr, "log the diagnostics for developers, such as misspelt names",
     [](ProgramOptions& o, const std::string&) { return o.verbose = true; }},
    {"--help", nullptr, "this list", [](ProgramOptions& o, const std::string&) { return o.help = true; }},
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
