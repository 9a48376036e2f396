/*
 * Reads files from the built data folder and turns them into text, XML, sets of page names or
 * table columns for the content tests. The XML and table helpers get their text from readData,
 * which reports a missing file and goes on with empty text. Since the checks are EXPECT, a helper
 * still returns a value after a failure and the calling test continues.
 */
#include "content/ContentFiles.h"

#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>
#include <sstream>

#include "BuildPaths.h"
#include "engine/files/Files.h"
#include "engine/files/Xml.h"

std::string dataPath(const std::string& path) { return dataFolder() + "/" + path; }

bool isInData(const std::string& path) {
  // "Card.png" is also looked for as "Card.pixels"; for other paths both lookups use the same
  // name.
  const std::string packed = path.ends_with(".png") ? path.substr(0, path.size() - 4) + ".pixels" : path;
  return std::filesystem::exists(dataPath(path)) || std::filesystem::exists(dataPath(packed));
}

std::string readData(const std::string& path) {
  const auto text = files::read(dataPath(path));
  EXPECT_TRUE(text) << path << " is missing";
  return text.value_or("");
}

pugi::xml_document readDataXml(const std::string& path) {
  pugi::xml_document document;
  EXPECT_TRUE(readXml(readData(path), document)) << path;
  return document;
}

std::string pageKey(const std::string& image) {
  std::string key = std::filesystem::path(image).stem();
  std::transform(key.begin(), key.end(), key.begin(), [](unsigned char c) { return std::tolower(c); });
  return key;
}

std::set<std::string> namesOnPage(const std::string& page) {
  std::set<std::string> names;
  const auto document = readDataXml("AssetManager/Pages/" + page + ".xml");
  for (auto texture : document.document_element().children("texturepage"))
    for (auto image : texture.children()) names.insert(pageKey(image.attribute("name").value()));
  return names;
}

std::vector<std::string> tableColumn(const std::string& table, const std::string& column) {
  // Splits at each comma, so a quoted cell that contains a comma is not supported.
  auto cells = [](const std::string& line) {
    std::vector<std::string> all;
    std::stringstream in(line);
    for (std::string cell; std::getline(in, cell, ',');) all.push_back(cell);
    return all;
  };
  std::stringstream in(readData("Database/" + table));
  std::string line;
  std::getline(in, line);
  const auto header = cells(line);
  const auto at = size_t(std::find(header.begin(), header.end(), column) - header.begin());
  EXPECT_LT(at, header.size()) << table << " has no column " << column;
  std::vector<std::string> found;
  while (std::getline(in, line)) {
    const auto row = cells(line);
    // Short rows and empty cells are dropped, so a position in the result is not a row number.
    if (at < row.size() && !row[at].empty()) found.push_back(row[at]);
  }
  return found;
}
