/*
 * Loads tables from text and checks which lines become rows, under which key each row is found and
 * how its cells convert to numbers and truth values. Loading calls ParseRow for the rows it keeps,
 * and the test table uses that to record their order. The JSON table at the end is held to one
 * more rule: a failed load leaves the earlier content in place.
 */
#include <climits>
#include <gtest/gtest.h>

#include "core/framework/data/CSVDatabase.h"
#include "core/framework/data/JsonDatabase.h"
#include "engine/files/Codecs.h"

namespace {

struct Table : CSVDatabase {
  std::string m_keys;  // of the rows in the order of ParseRow
  Row m_kept;
  void ParseRow(const CSVRow& row) override {
    m_keys += row.GetString("ID") + " ";
    // Shares ownership of the row, so after loading this is the last one and it survives the
    // unloading of the table.
    m_kept = m_CurrentRow;
  }
};

TEST(CSVDatabase, FindsRowsByTheirFirstColumn) {
  Table table;
  // Column names lose surrounding spaces and carriage returns. Comment lines, blank lines and
  // lines of bare commas give no row. Cells beyond the last column are dropped, and a row with an
  // empty key is kept.
  ASSERT_TRUE(
      table.LoadFromData("ID, Cost\r,Name\n"
                         "// a comment,1,2\n"
                         "\n"
                         ",,\r\n"
                         "W1, 5,Wood, and more\r\n"
                         ",1,nobody\n"
                         "W2\r\n",
                         true));
  EXPECT_EQ(table.m_keys, "W1  W2 ");
  const auto wood = table.GetRow("W1"), short_ = table.GetRow("W2");
  // The text keeps its leading space, which the conversion to a number ignores.
  EXPECT_EQ(wood->GetString("Cost"), " 5");
  EXPECT_EQ(wood->GetNumber("Cost"), 5);
  EXPECT_EQ(wood->GetInteger("index", -1), 0);
  EXPECT_EQ(wood->GetDebugString(), "[0]ID:W1  Cost: 5  Name:Wood  index:0  ");
  // The table adds this column itself and counts the rows it keeps: W1 is 0, the nameless row 1
  // and W2 is 2.
  EXPECT_EQ(short_->GetInteger("index"), 2);
  EXPECT_EQ(short_->GetNumber("Cost", 7), 7);
  EXPECT_EQ(short_->GetInteger("Missing", 3), 3);
  EXPECT_EQ(table.GetRow("")->GetString("Name"), "nobody");
  EXPECT_EQ(table.GetRow("w1"), nullptr);

  // A row can outlive its table.
  table.UnloadCSVData();
  EXPECT_EQ(table.GetFirst(), nullptr);
  EXPECT_EQ(table.m_kept->GetString("ID"), "W2");
  EXPECT_FALSE(table.LoadFromData("ID,Cost\nW1,5", true));  // a table ends with a line feed
}

TEST(CSVDatabase, KeepsOrDropsRowsWithDuplicateKeys) {
  for (const bool keep : {true, false}) {
    Table table;
    std::string text = "ID,N\na,1\na,2\na1,3\n";
    for (int i = 0; i < 500; ++i) text += "many,1\n";
    table.LoadFromData(text, keep);
    EXPECT_EQ(table.GetRow("a")->GetInteger("N"), 1);
    // When duplicates are kept, the second a is stored as a1, which pushes the real a1 on to a11.
    // When they are dropped, the name a1 stays free for the third row.
    EXPECT_EQ(table.GetRow("a1")->GetInteger("N"), keep ? 2 : 3);
    EXPECT_EQ(table.GetRowCount(), keep ? 503u : 3u);
    if (!keep) continue;
    EXPECT_EQ(table.GetRow("a11")->GetString("ID"), "a1");
    // Three rows come before the first "many" at index 3, so the one with suffix 499 has index
    // 502.
    EXPECT_EQ(table.GetRow("many499")->GetInteger("index"), 502);
  }
}

TEST(CSVDatabase, ParsesTheNumberFormatsOfSpreadsheets) {
  // A trailing minus or a pair of brackets makes a number negative. Commas are removed wherever
  // they stand, so "5,5" is 55. Text that overflows a float, such as 1e40, is not a number.
  const struct {
    const char* text;
    float number;  // -1 when the text is not a number
  } cases[] = {{"2.5", 2.5f},  {" +7 ", 7},  {"5-", -5}, {"(5)", -5}, {"2e3", 2000}, {".5", 0.5f},
               {"\u00a43", 3}, {"1e40", -1}, {"", -1},   {"5 m", -1}, {"0x10", -1},  {"nan", -1},
               {"inf", -1},    {"--5", -1},  {"(5", -1}, {"-", -1},   {"5,5", 55},   {"1,000.5", 1000.5f}};
  for (const auto& [text, number] : cases) {
    const CSVDatabase::CSVValue value(text);
    EXPECT_EQ(value.m_NumberValueValid, number != -1) << text;
    EXPECT_EQ(value.m_NumberValue, number == -1 ? 0 : number) << text;
  }

  CSVDatabase::CSVRow row;
  // Fractions are cut towards zero and large values stop at the limits of int. Values pass through
  // a float, which cannot hold 16777217 and gives 16777216.
  const std::pair<const char*, int> wholes[] = {
      {"-2.7", -2}, {"3000000000", INT_MAX}, {"-1e30", INT_MIN}, {"16777217", 16777216}};
  for (const auto& [text, whole] : wholes) {
    // Adding a value under a name already in use replaces the old one.
    row.AddValue("N", CSVDatabase::CSVValue(text));
    EXPECT_EQ(row.GetInteger("N"), whole) << text;
  }
  const std::pair<const char*, bool> truths[] = {{"True", true}, {"yes", true}, {"1", true},   {"t", true},
                                                 {"", false},    {"0", false},  {"no", false}, {" 1", false}};
  for (const auto& [text, truth] : truths) {
    row.AddValue("B", CSVDatabase::CSVValue(text));
    EXPECT_EQ(row.GetBool("B"), truth) << text;
  }
}

TEST(CSVDatabase, ReadsBase64Tables) {
  // Each cell is encoded by itself, so a comma inside a cell, as in "x, y", does not split it.
  auto line = [](std::string a, std::string b) { return toBase64(a) + "," + toBase64(b) + "\n"; };
  Table table;
  ASSERT_TRUE(table.LoadFromData(line("ID", "Name") + line("// no", "row") + line("a", "x, y"), false, true));
  EXPECT_EQ(table.GetRow("a")->GetString("Name"), "x, y");
  EXPECT_EQ(table.GetRowCount(), 1u);
  EXPECT_FALSE(table.LoadFromData(line("ID", "Name") + "plain text!,b\n", false, true));
}

TEST(JsonDatabase, KeepsItsContentWhenANewTextIsDamaged) {
  JsonDatabase table;
  EXPECT_TRUE(table.GetRoot().IsObject());
  ASSERT_TRUE(table.LoadFromData(R"({"Hut":{"SizeX":3}})"));
  // The last two texts are valid JSON but are refused because the root must be an object.
  for (const char* text : {"", "{\"Hut\":", "[1]", "7"}) EXPECT_FALSE(table.LoadFromData(text)) << text;
  EXPECT_EQ(table.GetRoot()["Hut"]["SizeX"].AsInt(), 3);
}

}  // namespace
