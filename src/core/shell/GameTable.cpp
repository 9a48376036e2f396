/*
 * Forwards table reads to CloudDatabaseManager, so the template's header need not include it.
 */
#include "core/shell/GameTable.h"

#include "core/shell/CloudDatabaseManager.h"

std::string readTable(const char* name) { return CloudDatabaseManager::Instance().GetDatabase(name); }
