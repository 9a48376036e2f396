#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Access to files outside the content folder, such as saves and screenshots. No function throws.
namespace files {

bool exists(const std::string& path);
std::optional<uint64_t> size(const std::string& path);     // in bytes; nothing if it is not a regular file
std::optional<std::string> read(const std::string& path);  // nothing for a missing or unreadable file

// Replaces a file atomically: writes a temporary file beside it, flushes it to the disk and renames it. A crash leaves
// either the old file or the new one, and perhaps the temporary one, which the next call removes. Returns false and
// keeps the old file if any step fails.
constexpr std::string_view kUnfinished = ".part";  // the suffix of the temporary file
bool replace(const std::string& path, std::string_view content);

bool remove(const std::string& path);  // false if nothing was removed
bool makeFolder(const std::string& path);

// Whether anything has this path, even a folder, a broken link or an unreadable file.
bool isTaken(const std::string& path);
// These protect a file from being overwritten. The first renames it to "PATH.LABEL", the second copies it there. If
// that exists, they use "PATH.LABEL-2" and so on. They return the new path, or nothing on failure.
std::optional<std::string> setAside(const std::string& path, std::string_view label);
std::optional<std::string> copyAside(const std::string& path, std::string_view label);

// Holds an exclusive lock on a folder until this object is destroyed or the process ends.
class FolderLock {
 public:
  explicit FolderLock(const std::string& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

  // Also false if the folder is missing or its file system does not support locks.
  bool IsHeldByAnother() const { return m_isHeldByAnother; }
  // False once the locked folder was deleted or moved, even if there is a new one with the same path.
  bool IsStillAt(const std::string& folder) const;

 private:
  int m_handle;
  bool m_isHeldByAnother;
};

struct Entry {
  std::string name;     // without its folder
  double modified = 0;  // last write, seconds since 1970 UTC
  uint64_t size = 0;
};
std::vector<Entry> list(const std::string& folder);  // regular files, unsorted

// Joins a folder and an untrusted relative path. Returns nothing if the path is empty or could leave the folder, which
// includes absolute paths and any with ".." or a backslash.
std::optional<std::string> below(const std::string& folder, std::string_view name);

}  // namespace files
