#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/framework/OrderedMap.h"

// A table of game rules in comma-separated text. Its first line names the columns, and its first column is the key of
// each row.
//
// Cells cannot be quoted, so they cannot contain commas. Lines that begin with "//" are comments. A table class
// overrides ParseRow, which is called for each row in file order after the whole text was read; most tables then
// release the rows with UnloadCSVData.
class CSVDatabase {
 public:
  // One cell. Its number is only valid if the whole text is a number.
  struct CSVValue {
    std::string m_StringValue;
    float m_NumberValue = 0;
    bool m_StringValueValid = false, m_NumberValueValid = false;

    CSVValue() = default;
    explicit CSVValue(std::string text);
    CSVValue(std::string text, float number);
  };

  // One row. Missing columns and non-numeric cells return the default, and a missing column is reported as an error.
  class CSVRow {
   public:
    void AddValue(std::string_view id, CSVValue value);
    const CSVValue* GetValue(std::string_view id) const;  // null when there is no such column, which is no error
    float GetNumber(std::string_view id, float defaultValue = 0) const;
    // Truncated towards zero and clamped to the range of int.
    int GetInteger(std::string_view id, int defaultValue = 0) const;
    const std::string& GetString(std::string_view id) const;
    bool GetBool(std::string_view id) const;  // texts that begin with t, y or 1
    std::string GetDebugString() const;

    // The column names in order. The last one, "index", holds the row's position among the stored rows.
    std::vector<std::string_view> GetColumns() const;

   private:
    friend class CSVDatabase;
    const CSVValue* FindExpected(std::string_view id) const;

    struct Header {
      std::string table;
      OrderedMap<size_t> columns;  // name -> index in m_cells
    };
    std::shared_ptr<const Header> m_header = std::make_shared<Header>();  // one for all rows of a table
    std::vector<CSVValue> m_cells;
  };
  // Rows are shared, so they can outlive their table.
  using Row = std::shared_ptr<const CSVRow>;

  explicit CSVDatabase(std::string name = "(unnamed)") : m_TableName(std::move(name)) {}  // the name is for errors
  virtual ~CSVDatabase() = default;
  CSVDatabase(const CSVDatabase&) = delete;
  CSVDatabase& operator=(const CSVDatabase&) = delete;

  // Replaces all rows. With `handleDuplicateKeys`, further rows with the same key are stored as key1, key2 ...; without
  // it they are dropped. Returns false and leaves the table empty when the text is not a table.
  bool LoadFromData(std::string_view data, bool handleDuplicateKeys, bool decodeBase64 = false);
  // The same for a built-in text. Returns false and changes nothing when it is missing.
  bool LoadFromPath(const std::string& path, bool handleDuplicateKeys, bool decodeBase64 = false);

  Row GetRow(std::string_view ObjectID) const;  // null when there is none
  size_t GetRowCount() const { return m_Rows.Size(); }
  // Iterates over the rows; null at the end. A table has only one cursor, so iterations cannot be nested.
  Row GetFirst() { return GetFirstRow(); }
  Row GetNext() { return GetNextRow(); }

  void Clear() { m_Rows.Clear(); }
  void UnloadCSVData();

 protected:
  virtual void InsertRow(std::shared_ptr<CSVRow>& newRow, const std::string& primaryKey, bool handleDuplicateKeys);
  virtual void InsertRow(std::shared_ptr<CSVRow>& newRow, const std::string& primaryKey, int postfix);
  // Reads what the table needs from a row. To keep the row itself, copy m_CurrentRow.
  virtual void ParseRow(const CSVRow& /*entry*/) {}

  void Parse();
  Row GetFirstRow();
  Row GetNextRow();

  Row m_CurrentRow;
  std::string m_TableName;

 private:
  void StoreRow(std::shared_ptr<CSVRow>& row, const std::string& key);

  OrderedMap<std::shared_ptr<CSVRow>> m_Rows;
  int m_parseIndex = 0;     // rows stored by this load
  size_t m_Enumerator = 0;  // the cursor's next row
};
