#pragma once
#include <string>
#include <vector>

// Puts screenshots of one size side by side, scaled down, twelve to a sheet. `names` are PNG files in `folder`, without
// the extension. The sheets are written there as sheet-1.png, sheet-2.png and so on. False when a file fails.
bool writeContactSheets(const std::string& folder, const std::vector<std::string>& names);
