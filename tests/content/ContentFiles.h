#pragma once
#include <pugixml.hpp>
#include <set>
#include <string>
#include <vector>

// Helpers for tests that check the built data folder for missing files.

std::string dataPath(const std::string& path);
bool isInData(const std::string& path);         // also finds a PNG in its compiled form
std::string readData(const std::string& path);  // fails the test when the file is missing
pugi::xml_document readDataXml(const std::string& path);

// The names of the images on a texture page, in lower case and without extension, which is how the game looks them up.
std::set<std::string> namesOnPage(const std::string& page);
// "SVG/PNG/Card.png" becomes "card".
std::string pageKey(const std::string& image);

// The non-empty cells in a column of a table.
std::vector<std::string> tableColumn(const std::string& table, const std::string& column);
