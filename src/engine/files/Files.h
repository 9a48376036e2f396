#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Files outside the content folder: saves, caches, images. Nothing here throws.
namespace files {

bool exists(const std::string& path);
std::optional<uint64_t> size(const std::string& path);     // in bytes; nothing for what is no file
std::optional<std::string> read(const std::string& path);  // nothing for a missing or unreadable file

// Replaces the whole file at once: a temporary file beside it, flushed to the disk, then renamed. Whatever happens, the
// old file or the new one is there, never half of one. False, and the old file stays, when any step fails.
bool replace(const std::string& path, std::string_view content);

bool remove(const std::string& path);  // false when there was nothing to remove
bool makeFolder(const std::string& path);

// Whether the name is in use at all, also by something that cannot be read.
bool isTaken(const std::string& path);
// Renames a file to "PATH.LABEL", or "PATH.LABEL-2" and so on, so that nothing will overwrite it. Returns the new path.
std::optional<std::string> setAside(const std::string& path, std::string_view label);
// Removes the half-written saves that a killed program left in a folder and below it.
void removeUnfinished(const std::string& folder);

// An exclusive lock on a folder, which ends with this object or with the process.
class FolderLock {
 public:
  explicit FolderLock(const std::string& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

  // False also where the folder is missing or its file system has no locks.
  bool IsHeldByAnother() const { return m_isHeldByAnother; }

 private:
  int m_handle;
  bool m_isHeldByAnother;
};

struct Entry {
  std::string name;     // without its folder
  double modified = 0;  // last write, seconds since 1970 UTC
  uint64_t size = 0;
};
std::vector<Entry> list(const std::string& folder);  // files only, in no certain order

// Puts a name from outside below a folder; nothing when it is empty or would climb out ("..", "/", "\\").
std::optional<std::string> below(const std::string& folder, std::string_view name);

}  // namespace files
