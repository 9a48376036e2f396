#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/OrderedMap.h"

// A table of game rules: comma-separated text, one row a line, found by its first column.
//
// The first line names the columns. Commas always separate and quotes mean nothing; lines that begin with "//" are
// comments. A table class overrides ParseRow, which sees every row in the order of the text once all of it is read;
// most then drop the rows with UnloadCSVData.
class CSVDatabase {
 public:
  // One cell. It has a number only if its whole text is one.
  struct CSVValue {
    std::string m_StringValue;
    float m_NumberValue = 0;
    bool m_StringValueValid = false, m_NumberValueValid = false;

    CSVValue() = default;
    explicit CSVValue(std::string text);
    CSVValue(std::string text, float number);
  };

  // One row. Missing columns and non-numeric cells silently return the default.
  class CSVRow {
   public:
    void AddValue(std::string_view id, CSVValue value);
    const CSVValue* GetValue(std::string_view id) const;  // null when there is no such column
    float GetNumber(std::string_view id, float defaultValue = 0) const;
    // Truncated towards zero and clamped to the range of int.
    int GetInteger(std::string_view id, int defaultValue = 0) const;
    const std::string& GetString(std::string_view id) const;
    bool GetBool(std::string_view id) const;  // texts that begin with t, y or 1
    std::string GetDebugString() const;

    // The column names in order, then "index": the row's index among the stored rows.
    std::vector<std::string_view> GetColumns() const;

   private:
    friend class CSVDatabase;
    using Columns = OrderedMap<size_t>;                                      // name -> index in m_cells
    std::shared_ptr<const Columns> m_Columns = std::make_shared<Columns>();  // one for all rows of a table
    std::vector<CSVValue> m_cells;
  };
  // Rows are shared, so they can outlive their table.
  using Row = std::shared_ptr<const CSVRow>;

  CSVDatabase() = default;
  virtual ~CSVDatabase() = default;
  CSVDatabase(const CSVDatabase&) = delete;
  CSVDatabase& operator=(const CSVDatabase&) = delete;

  // Replaces all rows. With `handleDuplicateKeys` further rows of a key are stored as key1, key2 ..., else the first
  // one wins. False, and the table is empty, when the text is no table.
  bool LoadFromData(std::string_view data, bool handleDuplicateKeys, bool decodeBase64 = false);
  // The same from a built-in text; false, and the table stays as it was, when there is none.
  bool LoadFromPath(const std::string& path, bool handleDuplicateKeys, bool decodeBase64 = false);

  Row GetRow(std::string_view ObjectID) const;  // null when there is none
  size_t GetRowCount() const { return m_Rows.Size(); }
  // A table has a single cursor, so only one iteration can run at a time. Returns null at the end.
  Row GetFirst() { return GetFirstRow(); }
  Row GetNext() { return GetNextRow(); }

  void Clear() { m_Rows.Clear(); }
  void UnloadCSVData();

 protected:
  virtual void InsertRow(std::shared_ptr<CSVRow>& newRow, const std::string& primaryKey, bool handleDuplicateKeys);
  virtual void InsertRow(std::shared_ptr<CSVRow>& newRow, const std::string& primaryKey, int postfix);
  // Takes what the table needs out of a row. To keep the row itself, copy m_CurrentRow.
  virtual void ParseRow(const CSVRow& /*entry*/) {}

  void Parse();
  Row GetFirstRow();
  Row GetNextRow();

  Row m_CurrentRow;

 private:
  void StoreRow(std::shared_ptr<CSVRow>& row, const std::string& key);

  OrderedMap<std::shared_ptr<CSVRow>> m_Rows;
  int m_parseIndex = 0;     // rows stored by this load
  size_t m_Enumerator = 0;  // the cursor's next row
};
