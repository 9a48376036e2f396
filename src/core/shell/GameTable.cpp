#include "core/shell/GameTable.h"

#include "core/shell/CloudDatabaseManager.h"

bool readNewest(CSVDatabase& table, const char* name) {
  table.LoadFromData(CloudDatabaseManager::Instance().GetDatabase(name), true);
  const bool hasRows = table.GetRowCount() > 0;
  table.UnloadCSVData();
  return hasRows;
}
