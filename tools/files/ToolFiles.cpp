#include "ToolFiles.h"

#include <filesystem>
#include <pugixml.hpp>
#include <sstream>

#include "engine/base/SourceLines.h"
#include "engine/files/Files.h"

std::string readSource(const std::string& path) {
  auto text = files::read(path);
  if (!text) throw SourceError(path, 0, "cannot be opened");
  return std::move(*text);
}

Json readJsonObject(const std::string& path) {
  std::string error;
  Json object = Json::Parse(readSource(path), &error);
  if (!object.IsObject()) throw SourceError(path, 0, error.empty() ? "should be one object" : error);
  return object;
}

void writeCompiled(const std::string& path, std::string_view content) {
  files::makeFolder(std::filesystem::path(path).parent_path());
  if (!files::replace(path, content)) throw SourceError(path, 0, "cannot be written");
}

void writeCompiled(const std::string& path, const pugi::xml_document& document) {
  std::ostringstream text;
  document.save(text, "");
  writeCompiled(path, text.str());
}
