#include "engine/files/Files.h"

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/base/Text.h"

namespace files {

namespace {

class OpenFile {
 public:
  OpenFile(const std::string& path, int flags) : m_handle(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
  ~OpenFile() { Close(); }
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;

  explicit operator bool() const { return m_handle >= 0; }
  int Handle() const { return m_handle; }
  // Returns false if the system reports a write error only now.
  bool Close() {
    const int handle = m_handle;
    m_handle = -1;
    return handle < 0 || close(handle) == 0;
  }

 private:
  int m_handle;
};

bool writeAll(int handle, std::string_view content) {
  while (!content.empty()) {
    const ssize_t count = write(handle, content.data(), content.size());
    if (count < 0 && errno == EINTR) continue;
    if (count <= 0) return false;
    content.remove_prefix(size_t(count));
  }
  return true;
}

}  // namespace

bool exists(const std::string& path) { return size(path).has_value(); }

std::optional<uint64_t> size(const std::string& path) {
  struct stat status;
  if (stat(path.c_str(), &status) != 0 || !S_ISREG(status.st_mode)) return {};
  return uint64_t(status.st_size);
}

std::optional<std::string> read(const std::string& path) {
  OpenFile file(path, O_RDONLY);
  struct stat status;
  if (!file || fstat(file.Handle(), &status) != 0 || !S_ISREG(status.st_mode)) return {};
  std::string content(size_t(status.st_size), '\0');
  for (size_t at = 0; at < content.size();) {
    const ssize_t count = ::read(file.Handle(), content.data() + at, content.size() - at);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) return {};
    if (count == 0) content.resize(at);  // the file was truncated while it was read
    at += size_t(count);
  }
  return content;
}

bool replace(const std::string& path, std::string_view content) {
  const std::string unfinished = path + std::string(kUnfinished);
  // A file that another user left here cannot be overwritten, only removed.
  std::remove(unfinished.c_str());
  {
    OpenFile file(unfinished, O_WRONLY | O_CREAT | O_EXCL);
    if (!file) return false;
    const bool written = writeAll(file.Handle(), content) && fsync(file.Handle()) == 0;
    if (!file.Close() || !written || rename(unfinished.c_str(), path.c_str()) != 0) {
      unlink(unfinished.c_str());
      return false;
    }
  }
  // Syncing the folder makes the rename durable. If that fails, the old file is still intact.
  const size_t slash = path.rfind('/');
  OpenFile folder(slash == std::string::npos ? "." : path.substr(0, slash + 1), O_RDONLY | O_DIRECTORY);
  if (folder) fsync(folder.Handle());
  return true;
}

bool remove(const std::string& path) { return unlink(path.c_str()) == 0; }

bool makeFolder(const std::string& path) {
  std::error_code error;
  std::filesystem::create_directories(path, error);
  return std::filesystem::is_directory(path, error);
}

bool isTaken(const std::string& path) {
  struct stat status;
  return lstat(path.c_str(), &status) == 0 || (errno != ENOENT && errno != ENOTDIR);
}

static std::optional<std::string> findFreeName(const std::string& path, std::string_view label) {
  constexpr int kMaxAttempts = 1000;
  for (int number = 1; number <= kMaxAttempts; number++) {
    std::string aside = path + "." + std::string(label) + (number > 1 ? "-" + std::to_string(number) : "");
    if (!isTaken(aside)) return aside;
  }
  return {};
}

std::optional<std::string> setAside(const std::string& path, std::string_view label) {
  auto aside = findFreeName(path, label);
  if (aside && rename(path.c_str(), aside->c_str()) != 0) aside.reset();
  return aside;
}

std::optional<std::string> copyAside(const std::string& path, std::string_view label) {
  auto aside = findFreeName(path, label);
  const auto content = read(path);
  if (aside && (!content || !replace(*aside, *content))) aside.reset();
  return aside;
}

FolderLock::FolderLock(const std::string& folder)
    : m_handle(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)),
      m_isHeldByAnother(m_handle >= 0 && flock(m_handle, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {}

FolderLock::~FolderLock() {
  if (m_handle >= 0) close(m_handle);
}

bool FolderLock::IsStillAt(const std::string& folder) const {
  struct stat locked, current;
  return fstat(m_handle, &locked) == 0 && stat(folder.c_str(), &current) == 0 && locked.st_dev == current.st_dev &&
         locked.st_ino == current.st_ino;
}

std::vector<Entry> list(const std::string& folder) {
  std::vector<Entry> entries;
  std::error_code error;
  for (std::filesystem::directory_iterator it(folder, error), end; !error && it != end; it.increment(error)) {
    Entry entry{it->path().filename().string()};
    struct stat status;
    if (stat(it->path().c_str(), &status) != 0 || !S_ISREG(status.st_mode)) continue;
    entry.modified = double(status.st_mtim.tv_sec) + double(status.st_mtim.tv_nsec) / 1e9;
    entry.size = uint64_t(status.st_size);
    entries.push_back(std::move(entry));
  }
  return entries;
}

std::optional<std::string> below(const std::string& folder, std::string_view name) {
  if (name.empty() || name[0] == '/' || name.find('\\') != name.npos || name.find('\0') != name.npos) return {};
  for (std::string_view part : split(name, '/'))
    if (part == "..") return {};
  return folder + "/" + std::string(name);
}

}  // namespace files
