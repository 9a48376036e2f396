/*
 * Feeds lists of words to ProgramOptions::Read() as a command line, then checks the parsed fields
 * or the error. A refused value must give false and a message that names the option.
 */
#include <gtest/gtest.h>

#include "engine/app/ProgramOptions.h"
#include "engine/base/Clock.h"

namespace {

bool read(ProgramOptions& options, std::vector<std::string> words, std::string& error) {
  // The first argument is the place of the program name. It is null here, so Read() has to skip
  // it.
  std::vector<char*> arguments{nullptr};
  for (std::string& word : words) arguments.push_back(word.data());
  return options.Read(int(arguments.size()), arguments.data(), error);
}

TEST(ProgramOptions, ParsesTheCommandLine) {
  ProgramOptions options;
  std::string error;
  ASSERT_TRUE(read(options,
                   {"--headless", "--size", "640x360", "--frames", "90", "--seed", "7", "--date", "2024-06-01T12:00:00",
                    "--screenshot", "a@b.png@30", "--screenshot", "last@home.png"},
                   error))
      << error;
  EXPECT_TRUE(options.headless && !options.fixedStep && !options.developer);
  // Checks both sides in one number: 640 * 1000 + 360.
  EXPECT_EQ(options.width * 1000 + options.height, 640360);
  EXPECT_EQ(options.frames, 90);
  EXPECT_EQ(options.seed, 7);
  EXPECT_EQ(options.date, fromCalendar({2024, 6, 1, 12}));
  ASSERT_EQ(options.screenshots.size(), 2u);
  EXPECT_EQ(options.screenshots[0].file, "a@b.png");
  EXPECT_EQ(options.screenshots[0].frame, 30);
  EXPECT_EQ(options.screenshots[1].file, "last@home.png");
  EXPECT_EQ(options.screenshots[1].frame, -1);
}

TEST(ProgramOptions, RejectsInvalidValues) {
  // Among them are a day that February lacks even in a leap year, a date without a time, and a
  // screenshot with a frame but no file name.
  const std::vector<std::string> cases[] = {
      {"--fullscreen"},         {"--frames"},        {"--frames", "0"},       {"--frames", "ten"},
      {"--size", "640"},        {"--size", "0x360"}, {"--size", "640x360x3"}, {"--date", "2024-02-30T00:00:00"},
      {"--date", "2024-06-01"}, {"--seed", "-1"},    {"--saves", ""},         {"--screenshot", "@3"}};
  for (const auto& words : cases) {
    ProgramOptions options;
    std::string error;
    EXPECT_FALSE(read(options, words, error)) << words[0] << (words.size() > 1 ? " " + words[1] : "");
    EXPECT_NE(error.find(words[0]), std::string::npos) << error;
  }
}

}  // namespace
