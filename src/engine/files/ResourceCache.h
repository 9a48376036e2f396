#pragma once
#include <functional>
#include <initializer_list>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

// A cache for resources of one kind, which also remembers missing ones. All caches are registered together, so that
// they can be cleared at once.
class ResourceCacheBase {
 public:
  explicit ResourceCacheBase(std::initializer_list<const char*> endings) : m_endings(endings) { All().push_back(this); }
  ResourceCacheBase(const ResourceCacheBase&) = delete;
  ResourceCacheBase& operator=(const ResourceCacheBase&) = delete;

  virtual void ReleaseUnused() = 0;
  virtual void ForgetMissing() = 0;
  virtual void ForEachMissing(const std::function<void(const std::string& path)>& visit) const = 0;
  static std::vector<ResourceCacheBase*>& All();

 protected:
  ~ResourceCacheBase() = default;
  // Finds the file for a path below the data folder, first without and then with each extension. Returns "" if there is
  // none.
  std::string FindFile(const std::string& path) const;

 private:
  std::vector<const char*> m_endings;
};

template <class T>
class ResourceCache final : public ResourceCacheBase {
 public:
  enum Lifetime { eUntilReleased, eWhileHeld };
  ResourceCache(std::initializer_list<const char*> endings, Lifetime lifetime)
      : ResourceCacheBase(endings), m_lifetime(lifetime) {}

  // Returns the cached resource for a path. `load` creates it from a file, or returns null for a damaged one.
  template <class Load>
  std::shared_ptr<T> Get(const std::string& path, const Load& load) {
    if (path.empty()) return nullptr;
    if (const auto known = m_entries.find(path); known != m_entries.end()) {
      if (known->second.isMissing) return nullptr;
      if (auto object = known->second.object.lock()) return object;
    }
    const std::string file = FindFile(path);
    std::shared_ptr<T> object = file.empty() ? nullptr : load(file);
    Entry& cached = m_entries[path];
    cached.isMissing = !object;
    if (!object) m_missed.insert(path);
    cached.object = object;
    if (m_lifetime == eUntilReleased) cached.strong = object;
    return object;
  }

  void ReleaseUnused() override {
    for (auto& [path, cached] : m_entries) cached.strong.reset();
    std::erase_if(m_entries, [](const auto& entry) { return entry.second.object.expired(); });
  }
  void ForgetMissing() override { m_missed.clear(); }
  void ForEachMissing(const std::function<void(const std::string& path)>& visit) const override {
    for (const std::string& path : m_missed) visit(path);
  }

 private:
  struct Entry {
    bool isMissing = false;
    std::weak_ptr<T> object;
    std::shared_ptr<T> strong;
  };
  std::unordered_map<std::string, Entry> m_entries;
  std::set<std::string> m_missed;  // all paths that were ever missing in this data folder
  Lifetime m_lifetime;
};
