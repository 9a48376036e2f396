/*
 * Resolves resource paths to files below one data folder and loads text, bytes and object
 * templates through caches. A loader's cache is a local static that joins the list in All() when
 * the loader first runs. A request goes from Get to FindFile and then to the loader's callback,
 * while SetFolder and ReleaseUnused reach the registered caches through the list.
 */
#include "engine/files/Resources.h"

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/files/ResourceCache.h"
#include "engine/objects/ObjectTemplate.h"

static std::string s_folder = "data";
static uint64_t s_bytesRead = 0;

void Resources::SetFolder(const std::string& folder) {
  s_folder = folder;
  ReleaseUnused();
  // The set of missed paths is kept apart from the entries and survives ReleaseUnused, so it has
  // to be cleared separately when the folder changes.
  for (ResourceCacheBase* cache : ResourceCacheBase::All()) cache->ForgetMissing();
}
const std::string& Resources::GetFolder() { return s_folder; }

// ---- caches ----

std::vector<ResourceCacheBase*>& ResourceCacheBase::All() {
  // A local static exists before the first cache registers, whatever order static objects are
  // constructed in.
  static std::vector<ResourceCacheBase*> all;
  return all;
}

std::string ResourceCacheBase::FindFile(const std::string& path) const {
  const auto file = files::below(s_folder, path);
  if (!file) return {};
  // Sizes are counted when a file is found, before it is read. A request answered from the cache
  // adds nothing.
  const auto exists = [](const std::string& candidate) {
    const auto size = files::size(candidate);
    s_bytesRead += size.value_or(0);
    return size.has_value();
  };
  if (exists(*file)) return *file;
  // The order of the endings is their priority: the first file that exists wins.
  for (const char* ending : m_endings)
    if (exists(*file + ending)) return *file + ending;
  return {};
}

uint64_t Resources::GetBytesRead() { return s_bytesRead; }

void Resources::ReleaseUnused() {
  // An entry for a missing file holds an empty weak pointer, which counts as expired, so this
  // drops it too.
  for (ResourceCacheBase* cache : ResourceCacheBase::All()) cache->ReleaseUnused();
}

void Resources::ForEachMissing(void (*visit)(const std::string& path, void* user), void* user) {
  for (const ResourceCacheBase* cache : ResourceCacheBase::All())
    cache->ForEachMissing([&](const std::string& path) { visit(path, user); });
}

// ---- text and templates ----

// Text and bytes are not cached but read each time; the caches only remember missing files.
static std::optional<std::string> loadContent(ResourceCache<std::string>& cache, const std::string& path) {
  const auto content = cache.Get(path, [](const std::string& file) -> std::shared_ptr<std::string> {
    auto bytes = files::read(file);
    return bytes ? std::make_shared<std::string>(std::move(*bytes)) : nullptr;
  });
  if (!content) return {};
  // The cache holds only a weak pointer here, so the string can be moved out, and the entry
  // expires on return.
  return std::move(*content);
}

std::optional<std::string> Resources::LoadText(const std::string& path) {
  static ResourceCache<std::string> cache({".xml", ".txt", ".json", ".csv"}, cache.eWhileHeld);
  auto text = loadContent(cache, path);
  if (text && text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
  return text;
}

std::optional<std::string> Resources::LoadBytes(const std::string& path) {
  static ResourceCache<std::string> cache({".bytes"}, cache.eWhileHeld);
  return loadContent(cache, path);
}

std::shared_ptr<const ObjectTemplate> Resources::LoadTemplate(const std::string& path) {
  static ResourceCache<const ObjectTemplate> cache({".objects"}, cache.eUntilReleased);
  return cache.Get(path, [&](const std::string& file) -> std::shared_ptr<const ObjectTemplate> {
    try {
      return std::make_shared<ObjectTemplate>(ObjectTemplate::Read(files::read(file).value_or(""), path));
    } catch (const SourceError& error) {
      logError(error.what());
      // Null marks the path as missing, so a damaged template is logged once and not parsed again
      // until ReleaseUnused.
      return nullptr;
    }
  });
}
