#pragma once
#include <pugixml.hpp>
#include <set>
#include <string>
#include <vector>

// The built data folder, as the tests that look for gaps in it read it.

std::string dataPath(const std::string& path);
bool isInData(const std::string& path);         // a PNG may be there in its packed form
std::string readData(const std::string& path);  // fails the test when the file is missing
pugi::xml_document readDataXml(const std::string& path);

// Names on a texture page, in small letters and without an ending, as the game looks for them.
std::set<std::string> namesOnPage(const std::string& page);
// "SVG/PNG/Card.png" becomes "card".
std::string pageKey(const std::string& picture);

// What stands in a column of a table; empty cells are left out.
std::vector<std::string> tableColumn(const std::string& table, const std::string& column);
