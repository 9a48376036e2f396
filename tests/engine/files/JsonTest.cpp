/*
 * Parses and writes JSON and compares the result with exact text, since the order of members and
 * the form of numbers are part of what is promised. Wrong types and missing members are read as
 * the caller's default instead of failing, so lookups can be chained. Invalid text gives a missing
 * value and an error that names the line. Several tests move the same content through different
 * offsets, because the writer works with buffers and blocks whose borders matter.
 */
#include <cmath>
#include <gtest/gtest.h>
#include <limits>
#include <thread>

#include "engine/files/Json.h"

namespace {

TEST(Json, KeepsOrderAndWritesCompactly) {
  const std::string text = R"({"zebra":1,"ant":[true,null,"a\"b\\\n\u0001"],"b":{"deep":-2.5},"e":{},"f":[]})";
  Json json = Json::Parse(text);
  EXPECT_EQ(json.Write(), text);
  // An existing member keeps its place when its value changes, and a new one goes to the end.
  json.Set("ant", "gone").Set("new", 3);
  json.Remove("b");
  EXPECT_EQ(json.Write(), R"({"zebra":1,"ant":"gone","e":{},"f":[],"new":3})");
  EXPECT_EQ(Json::Parse(json.WriteIndented()), json);
}

TEST(Json, DeepIndentedTextNeverOutgrowsItsBuffer) {
  Json deep = Json::Array();
  for (int i = 0; i < 400; i++) deep.Add(Json().Set("x", true).Set("y", true));
  for (int depth = 0; depth < 12; depth++) deep = Json().Set("in", deep);
  for (size_t length = 0; length < 80; length++) {  // shifts the point at which the buffer is full
    const Json json = Json::Array().Add(std::string(length, '-')).Add(deep);
    std::string text;
    std::thread([&] { text = json.WriteIndented(); }).join();  // each thread begins with a small buffer
    EXPECT_EQ(Json::Parse(text), json) << length;
  }
}

TEST(Json, NumbersSurviveWritingAndReading) {
  // A float is written with the digits it needs as a float: 88.9f gives 88.9, not the longer
  // digits of its value as a double. NaN and infinity do not exist in JSON and become 0.
  const struct {
    Json value;
    const char* text;
  } cases[] = {
      {88.9f, "88.9"},   {100000.f, "100000"}, {0.1, "0.1"},
      {1e300, "1e+300"}, {-0.5f, "-0.5"},      {int64_t(1) << 53, "9007199254740992"},
      {NAN, "0"},        {-INFINITY, "0"},     {INT64_MIN, "-9223372036854775808"},
  };
  for (const auto& [value, text] : cases) EXPECT_EQ(value.Write(), text);
  // Includes the largest and the smallest positive float, and a number that a float cannot hold
  // and rounds to 16777216.
  for (float number : {1 / 3.f, 3.4028235e38f, 1.4e-45f, 16777217.f})
    EXPECT_EQ(Json::Parse(Json(number).Write()).AsFloat(), number);
  for (double number : {1 / 3.0, 5e-324, 1700000000.123456})
    EXPECT_EQ(Json::Parse(Json(number).Write()).AsDouble(), number);
  // Numbers beyond the range of the requested type are clamped to its limit.
  EXPECT_EQ(Json::Parse("18446744073709551615").AsInt(), INT32_MAX);
  EXPECT_EQ(Json::Parse("-1e300").AsFloat(), std::numeric_limits<float>::lowest());
  EXPECT_EQ(Json::Parse("[0e-400,1e-400,-0]").Write(), "[0,0,0]");
}

TEST(Json, ValuesOfAnotherTypeAreConvertedOrReadAsMissing) {
  const Json json = Json::Parse(R"({"text":"12.7","word":"hat","yes":true,"half":2.9,"list":[5],"none":null})");
  EXPECT_EQ(json["text"].AsInt(), 12);
  EXPECT_EQ(json["half"].AsInt(), 2);
  EXPECT_EQ(json["yes"].AsInt(), 1);
  EXPECT_EQ(json["half"].AsText(), "2.9");
  EXPECT_EQ(json["word"].AsInt(-1), -1);
  EXPECT_EQ(json["list"].AsInt(-1), -1);
  EXPECT_EQ(json["list"][0].AsInt(), 5);
  // Neither the index 7 nor the member below it exists, and the default still arrives.
  EXPECT_EQ(json["list"][7]["nowhere"].AsText("none"), "none");
  // A null member is present, unlike one that was never set.
  EXPECT_TRUE(json.Has("none") && !json.Has("some"));
}

TEST(Json, InvalidTextIsRejectedWithItsLine) {
  std::string deep;
  // So many open brackets would exhaust the stack of a parser that recurses without a limit.
  for (int i = 0; i < 1000000; i++) deep += "[";
  for (const std::string& text : {std::string(), std::string("{\"a\":1"), std::string("{\"a\":\n1,}"),
                                  std::string("[1] 2"), std::string("{\"a\0\":", 6), std::string("nul"), deep}) {
    std::string error;
    EXPECT_TRUE(Json::Parse(text, &error).IsMissing()) << text.substr(0, 20);
    EXPECT_EQ(error.rfind("line ", 0), 0u) << error;
  }
}

TEST(Json, TheLastOfDuplicateMembersCounts) {
  // The last value wins but stays in the place of the first.
  EXPECT_EQ(Json::Parse(R"({"a":1,"b":2,"a":3})").Write(), R"({"a":3,"b":2})");
  std::string many = "{";
  // Each of the 100 keys occurs three times, so k7 is set to 7, 107 and finally 207.
  for (int i = 0; i < 300; i++) many += "\"k" + std::to_string(i % 100) + "\":" + std::to_string(i) + ",";
  // Turns the last comma into the closing brace.
  many.back() = '}';
  const Json json = Json::Parse(many);
  EXPECT_EQ(json.Size(), 100u);
  EXPECT_EQ(json["k7"].AsInt(), 207);
}

// Strings are escaped in blocks of several characters, so the position in a block matters.
TEST(Json, SpecialCharactersAreEscapedAtEachPosition) {
  const std::pair<std::string, std::string> cases[] = {{"\"", "\\\""},      {"\\", "\\\\"},       {"\n", "\\n"},
                                                       {"\x1F", "\\u001f"}, {"\x7F ~", "\x7F ~"}, {"é", "é"}};
  for (const auto& [special, escaped] : cases) {
    for (size_t position = 0; position < 20; position++) {
      const std::string before(position, 'a');
      // The quote right after the special character checks that escaping resumes correctly within
      // the same block.
      EXPECT_EQ(Json(before + special + "\"bcdefgh").Write(), "\"" + before + escaped + "\\\"bcdefgh\"");
    }
  }
}

TEST(Json, InvalidUtf8IsReplaced) {
  // The literal is split because b would otherwise count as a further hex digit of the escape.
  EXPECT_EQ(Json("a\xFF"
                 "b\xC3")
                .Write(),
            "\"a\uFFFDb\uFFFD\"");
  EXPECT_EQ(Json("Grün 🏝").Write(), "\"Grün 🏝\"");
}

TEST(Json, ACopyIsIndependent) {
  Json building = Json::Object().Set("level", 1).Set("tasks", Json::Array().Add(1));
  building.CacheText();
  Json save = Json::Object().Set("k", Json::Array().Add(building));
  // The text cached above must not be written after this change, and the copy inside the save must
  // keep level 1.
  building.Set("level", 2);
  EXPECT_EQ(save.Write(), R"({"k":[{"level":1,"tasks":[1]}]})");
  EXPECT_EQ(building.Write(), R"({"level":2,"tasks":[1]})");
}

}  // namespace
