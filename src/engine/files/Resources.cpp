#include "engine/files/Resources.h"

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Shelf.h"
#include "engine/objects/ObjectTemplate.h"

static std::string s_folder = "data";
static uint64_t s_bytesRead = 0;

void Resources::SetFolder(const std::string& folder) {
  s_folder = folder;
  ReleaseUnused();
  for (AnyShelf* shelf : AnyShelf::All()) shelf->ForgetMissing();
}
const std::string& Resources::GetFolder() { return s_folder; }

// ---- caches ----

std::vector<AnyShelf*>& AnyShelf::All() {
  static std::vector<AnyShelf*> all;
  return all;
}

std::string AnyShelf::FindFile(const std::string& path) const {
  const auto file = files::below(s_folder, path);
  if (!file) return {};
  const auto isThere = [](const std::string& candidate) {
    const auto size = files::size(candidate);
    s_bytesRead += size.value_or(0);
    return size.has_value();
  };
  if (isThere(*file)) return *file;
  for (const char* ending : m_endings)
    if (isThere(*file + ending)) return *file + ending;
  return {};
}

uint64_t Resources::GetBytesRead() { return s_bytesRead; }

void Resources::ReleaseUnused() {
  for (AnyShelf* shelf : AnyShelf::All()) shelf->ReleaseUnused();
}

void Resources::ForEachMissing(void (*visit)(const std::string& path, void* user), void* user) {
  for (const AnyShelf* shelf : AnyShelf::All())
    shelf->ForEachMissing([&](const std::string& path) { visit(path, user); });
}

// ---- text and templates ----

// Text and bytes are not cached but read each time; the caches only remember missing files.
static std::optional<std::string> loadContent(Shelf<std::string>& shelf, const std::string& path) {
  const auto content = shelf.Get(path, [](const std::string& file) -> std::shared_ptr<std::string> {
    auto bytes = files::read(file);
    return bytes ? std::make_shared<std::string>(std::move(*bytes)) : nullptr;
  });
  if (!content) return {};
  return std::move(*content);
}

std::optional<std::string> Resources::LoadText(const std::string& path) {
  static Shelf<std::string> shelf({".xml", ".txt", ".json", ".csv"}, shelf.eWhileHeld);
  auto text = loadContent(shelf, path);
  if (text && text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
  return text;
}

std::optional<std::string> Resources::LoadBytes(const std::string& path) {
  static Shelf<std::string> shelf({".bytes"}, shelf.eWhileHeld);
  return loadContent(shelf, path);
}

std::shared_ptr<const ObjectTemplate> Resources::LoadTemplate(const std::string& path) {
  static Shelf<const ObjectTemplate> shelf({".objects"}, shelf.eUntilReleased);
  return shelf.Get(path, [&](const std::string& file) -> std::shared_ptr<const ObjectTemplate> {
    try {
      return std::make_shared<ObjectTemplate>(ObjectTemplate::Read(files::read(file).value_or(""), path));
    } catch (const Mistake& mistake) {
      logError(mistake.what());
      return nullptr;
    }
  });
}
