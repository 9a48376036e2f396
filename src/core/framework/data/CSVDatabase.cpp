/*
 * Turns comma-separated text into rows that can be looked up by key or walked in order.
 * LoadFromData builds one header for all rows and passes each row that has content to InsertRow,
 * which settles duplicate keys and leaves numbering and storing to StoreRow. Once the whole text
 * is read, Parse walks the stored rows and calls ParseRow for each. It uses the same cursor as
 * GetFirstRow and GetNextRow, so a ParseRow that moves the cursor changes which rows follow.
 */
#include "core/framework/data/CSVDatabase.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "core/framework/debug/Debug.h"
#include "engine/base/Maths.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"
#include "engine/files/Codecs.h"
#include "engine/files/Resources.h"

static constexpr std::string_view kCurrency = "\u00a4";

static bool takeFront(std::string_view& text, std::string_view part) {
  if (!text.starts_with(part)) return false;
  text.remove_prefix(part.size());
  return true;
}

static bool takeBack(std::string_view& text, std::string_view part) {
  if (!text.ends_with(part)) return false;
  text.remove_suffix(part.size());
  return true;
}

// Accepts the notations of spreadsheets: " 5", "5-", "(5)", "1,000.5", "2e3". Nothing else may follow the number.
static std::optional<float> readCellNumber(std::string_view text) {
  text = trim(text);
  // The brackets stand for a minus and count as the sign, so "(5)" is -5, while "(5" and "(-5)"
  // are no numbers.
  bool negative = takeFront(text, "(");
  if (negative && !takeBack(text, ")")) return {};

  bool hasSign = negative, hasCurrency = false;
  auto takeSignOrCurrency = [&](auto take) {
    text = trim(text);
    if (!hasSign) {
      negative = take(text, "-");
      hasSign = negative || take(text, "+");
      if (hasSign) return true;
    }
    if (hasCurrency) return false;
    hasCurrency = take(text, kCurrency);
    return hasCurrency;
  };
  while (takeSignOrCurrency(takeFront) || takeSignOrCurrency(takeBack)) continue;
  // Words such as "nan" must not reach readNumber, which might accept them.
  if (text.empty() || std::string_view("0123456789.").find(text[0]) == text.npos) return {};

  std::string digits(text);
  // Commas are dropped only before the first point or exponent, so "1,000.5" becomes "1000.5".
  // Their spacing is not checked: "1,0" reads as 10. If there is neither, min turns npos into the
  // end of the text.
  const auto wholePart = digits.begin() + ptrdiff_t(std::min(digits.find_first_of(".eE"), digits.size()));
  digits.erase(std::remove(digits.begin(), wholePart, ','), wholePart);
  double number = 0;
  // The sign is already gone, so one comparison covers both ends of the float range. A cell like
  // "1e39" stays a mere text.
  if (!readNumber(digits, number) || number > std::numeric_limits<float>::max()) return {};
  return float(negative ? -number : number);
}

// ---- cells and rows ----

CSVDatabase::CSVValue::CSVValue(std::string text) : m_StringValue(std::move(text)), m_StringValueValid(true) {
  // Reads the member, because the parameter has been moved from.
  if (const auto number = readCellNumber(m_StringValue)) {
    m_NumberValue = *number;
    m_NumberValueValid = true;
  }
}

CSVDatabase::CSVValue::CSVValue(std::string text, float number)
    : m_StringValue(std::move(text)), m_NumberValue(number), m_StringValueValid(true), m_NumberValueValid(true) {}

void CSVDatabase::CSVRow::AddValue(std::string_view id, CSVValue value) {
  if (const size_t* column = m_header->columns.Find(id)) {
    m_cells[*column] = std::move(value);
    return;
  }
  // Other rows may share the header, so this row gets its own extended copy. The new column's
  // index is the current number of cells, which is why the cell is appended last.
  auto header = std::make_shared<Header>(*m_header);
  header->columns.Add(id, m_cells.size());
  m_header = std::move(header);
  m_cells.push_back(std::move(value));
}

const CSVDatabase::CSVValue* CSVDatabase::CSVRow::GetValue(std::string_view id) const {
  const size_t* column = m_header->columns.Find(id);
  return column ? &m_cells[*column] : nullptr;
}

const CSVDatabase::CSVValue* CSVDatabase::CSVRow::FindExpected(std::string_view id) const {
  const CSVValue* value = GetValue(id);
  if (!value) Kiv::Debug::LogError("The table ", m_header->table, " has no column ", id);
  return value;
}

float CSVDatabase::CSVRow::GetNumber(std::string_view id, float defaultValue) const {
  const CSVValue* value = FindExpected(id);
  // An empty cell has no valid number, so it gives the default and not 0.
  return value && value->m_NumberValueValid ? value->m_NumberValue : defaultValue;
}

int CSVDatabase::CSVRow::GetInteger(std::string_view id, int defaultValue) const {
  // The detour through float rounds integers beyond 2^24: "16777217" comes back as 16777216.
  return toInt(GetNumber(id, float(defaultValue)));
}

const std::string& CSVDatabase::CSVRow::GetString(std::string_view id) const {
  static const std::string s_empty;
  const CSVValue* value = FindExpected(id);
  return value && value->m_StringValueValid ? value->m_StringValue : s_empty;
}

bool CSVDatabase::CSVRow::GetBool(std::string_view id) const {
  const std::string& text = GetString(id);
  // Only the first character counts, so "10" is true, but " yes" is false because of its space.
  return !text.empty() && std::string_view("tTyY1").find(text[0]) != std::string_view::npos;
}

std::string CSVDatabase::CSVRow::GetDebugString() const {
  std::string text = "[" + std::to_string(GetInteger("index")) + "]";
  for (const auto& [name, column] : m_header->columns) text += name + ":" + m_cells[column].m_StringValue + "  ";
  return text;
}

std::vector<std::string_view> CSVDatabase::CSVRow::GetColumns() const {
  std::vector<std::string_view> names;
  for (const auto& [name, column] : m_header->columns) names.push_back(name);
  return names;
}

// ---- reading ----

static std::string withoutReturns(std::string_view cell) {
  // Lines are split at '\n', so text with Windows line ends leaves a '\r' in the last cell of each
  // line.
  std::string text(cell);
  std::erase(text, '\r');
  return text;
}

static std::optional<std::string> decodeCell(std::string_view cell, bool isBase64) {
  return isBase64 ? fromBase64(cell) : std::string(cell);
}

// Returns nothing if a cell is not valid Base64.
static std::optional<std::vector<std::string>> readColumnNames(std::string_view line, bool isBase64) {
  std::vector<std::string> names;
  for (std::string_view cell : split(line, ',')) {
    // The cleaned text is a temporary that lives until the end of this statement, so a view of it
    // must not be kept any longer.
    auto name = decodeCell(trim(withoutReturns(cell)), isBase64);
    if (!name) return {};
    names.push_back(std::move(*name));
  }
  return names;
}

// Returns no cells for a comment, and nothing if a cell is not valid Base64.
static std::optional<std::vector<std::string>> readRowCells(std::string_view line, bool isBase64) {
  std::vector<std::string> cells;
  if (line.starts_with("//")) return cells;
  // Splitting comes before decoding, so a Base64 cell may contain commas and line breaks.
  for (std::string_view cell : split(line, ',')) {
    const auto text = decodeCell(cell, isBase64);
    if (!text) return {};
    // In a Base64 table the comment mark may be encoded too, and then shows only now.
    if (cells.empty() && text->starts_with("//")) return cells;
    cells.push_back(withoutReturns(*text));
  }
  return cells;
}

bool CSVDatabase::LoadFromData(std::string_view data, bool handleDuplicateKeys, bool decodeBase64) {
  Clear();
  m_parseIndex = 0;
  const auto lines = split(data, '\n');
  if (lines.size() < 3) {
    Kiv::Debug::LogError("Invalid CSV data");
    Parse();
    return false;
  }
  const auto names = readColumnNames(lines[0], decodeBase64);
  if (!names) return false;

  // All rows share one header. A repeated name refers to its last column.
  auto header = std::make_shared<CSVRow::Header>();
  header->table = m_TableName;
  const size_t width = names->size();
  for (size_t i = 0; i < width; ++i) header->columns[(*names)[i]] = i;
  // A table may bring its own "index" column. It keeps its place, but StoreRow overwrites its
  // cells. Otherwise the column is added behind those of the text.
  const bool hasIndex = header->columns.Has("index");
  if (!hasIndex) header->columns.Add("index", width);

  for (size_t line = 1; line < lines.size(); ++line) {
    auto cells = readRowCells(lines[line], decodeBase64);
    if (!cells) {
      Clear();
      return false;
    }
    // This also holds for an empty list, so comments are skipped along with blank lines and lines
    // of nothing but commas.
    if (std::all_of(cells->begin(), cells->end(), [](const std::string& cell) { return cell.empty(); })) continue;

    auto row = std::make_shared<CSVRow>();
    row->m_header = header;
    // Keeps the cells in step with the header: with three columns, a row of two cells gets an
    // empty third, and a fourth cell is dropped.
    cells->resize(width);
    row->m_cells.reserve(width + !hasIndex);
    for (std::string& cell : *cells) row->m_cells.emplace_back(std::move(cell));
    // AddValue finds "index" in the header and writes to its cell without appending one, so the
    // cell must exist before StoreRow runs.
    if (!hasIndex) row->m_cells.emplace_back();
    InsertRow(row, names->front(), handleDuplicateKeys);
  }
  Parse();
  return true;
}

bool CSVDatabase::LoadFromPath(const std::string& path, bool handleDuplicateKeys, bool decodeBase64) {
  const auto text = Resources::LoadText(path);
  if (!text) {
    Kiv::Debug::LogError("Could not load data: ", path);
    return false;
  }
  return LoadFromData(*text, handleDuplicateKeys, decodeBase64);
}

void CSVDatabase::InsertRow(std::shared_ptr<CSVRow>& newRow, const std::string& primaryKey, bool handleDuplicateKeys) {
  const std::string key = newRow->GetString(primaryKey);
  if (!m_Rows.Has(key))
    StoreRow(newRow, key);
  else if (handleDuplicateKeys)
    InsertRow(newRow, primaryKey, 1);
}

void CSVDatabase::InsertRow(std::shared_ptr<CSVRow>& newRow, const std::string& primaryKey, int postfix) {
  // The suffixed key may belong to a row of its own: after "x" and "x1", another "x" is stored as
  // "x2". The cell itself keeps the plain key.
  const std::string key = newRow->GetString(primaryKey);
  while (m_Rows.Has(key + std::to_string(postfix))) ++postfix;
  StoreRow(newRow, key + std::to_string(postfix));
}

// Callers make sure that the key is free. Dropped rows never get here, so they leave no gaps in
// the index.
void CSVDatabase::StoreRow(std::shared_ptr<CSVRow>& row, const std::string& key) {
  row->AddValue("index", CSVValue(std::to_string(m_parseIndex), float(m_parseIndex)));
  ++m_parseIndex;
  m_Rows.Add(key, row);
}

void CSVDatabase::Parse() {
  for (m_CurrentRow = GetFirstRow(); m_CurrentRow; m_CurrentRow = GetNextRow()) ParseRow(*m_CurrentRow);
}

// ---- looking up ----

CSVDatabase::Row CSVDatabase::GetRow(std::string_view ObjectID) const {
  const auto* row = m_Rows.Find(ObjectID);
  return row ? *row : nullptr;
}

CSVDatabase::Row CSVDatabase::GetFirstRow() {
  m_Enumerator = 0;
  return GetNextRow();
}

CSVDatabase::Row CSVDatabase::GetNextRow() {
  return m_Enumerator < m_Rows.Size() ? m_Rows.At(m_Enumerator++).second : nullptr;
}

// Unlike Clear, this also lets go of the current row and resets the cursor.
void CSVDatabase::UnloadCSVData() {
  m_CurrentRow.reset();
  m_Enumerator = 0;
  m_Rows.Clear();
}
