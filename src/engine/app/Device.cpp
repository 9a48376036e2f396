/*
 * Answers questions about the machine from system files, environment variables and system calls,
 * and holds program-wide state that the game loop polls. Quitting, failures and immediate steps
 * are only noted in variables, and take effect when the loop next reads them. The save folder gets
 * a default on first use unless SetSaveFolder came before, and ClaimSaveFolder ties the lock to
 * the folder of the moment.
 */
#include "engine/app/Device.h"

#include <SDL.h>
#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <filesystem>
#include <ifaddrs.h>
#include <net/if.h>
#include <optional>
#include <string_view>
#include <sys/utsname.h>
#include <unistd.h>
#include <utility>

#include "engine/files/Files.h"
#include "engine/files/Resources.h"

static std::string s_saveFolder, s_openedAddress, s_failure;
static std::optional<files::FolderLock> s_saveLock;
static bool s_isQuitting = false, s_isImmediateStepRequested = false;
static float s_narrowestAspect = 4.f / 3;

std::string Device::GetModel() {
  // The file ends with a line break, so a single character means that there is no name.
  if (auto name = files::read("/sys/devices/virtual/dmi/id/product_name"); name && name->size() > 1) {
    name->erase(name->find_last_not_of(" \n") + 1);
    return *name;
  }
  utsname system{};
  uname(&system);
  return std::string(system.sysname) + " " + system.machine;
}

std::string Device::GetLanguage() {
  // The order is the standard precedence of these variables. The first that is not empty decides,
  // even if it holds no language code.
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    if (!value || !*value) continue;
    const std::string_view language(value);
    const auto isLetter = [](char c) { return std::islower(uint8_t(c)) != 0; };
    // A third letter or digit rules out a two-letter code: "de_AT.UTF-8" gives "de", but "deu"
    // gives "en".
    const bool isCode = language.size() >= 2 && isLetter(language[0]) && isLetter(language[1]) &&
                        (language.size() == 2 || !std::isalnum(uint8_t(language[2])));
    return isCode ? std::string(language.substr(0, 2)) : "en";  // "C" and "POSIX" are no languages
  }
  return "en";
}

int Device::GetMemoryMegabytes() {
  // For example, 2,097,152 pages of 4,096 bytes make 8,192.
  return int(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / (1024 * 1024));
}

bool Device::HasNetwork() {
  ifaddrs* interfaces = nullptr;
  if (getifaddrs(&interfaces) != 0) return false;
  bool found = false;
  for (const ifaddrs* one = interfaces; one && !found; one = one->ifa_next) {
    // An interface may have no address; family 0 then matches neither kind below.
    const int family = one->ifa_addr ? one->ifa_addr->sa_family : 0;
    const bool isUp = (one->ifa_flags & IFF_UP) && (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
    found = isUp && (family == AF_INET || family == AF_INET6);
  }
  freeifaddrs(interfaces);
  return found;
}

void Device::AllowOrientations(const std::string& names) { SDL_SetHint(SDL_HINT_ORIENTATIONS, names.c_str()); }

void Device::SetNarrowestAspect(float aspect) { s_narrowestAspect = aspect; }
float Device::GetNarrowestAspect() { return s_narrowestAspect; }

void Device::RequestImmediateStep() { s_isImmediateStepRequested = true; }
// Reading clears the request, so loading code must ask again in each step that should be followed
// at once.
bool Device::TakeImmediateStepRequest() { return std::exchange(s_isImmediateStepRequested, false); }

std::string Device::GetProgramFolder() {
  std::error_code error;
  const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", error);
  return error ? "." : program.parent_path().string();
}

// ---- saves ----

const std::string& Device::GetSaveFolder() {
  if (s_saveFolder.empty()) {
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    // A relative XDG_DATA_HOME is ignored, as its standard demands.
    SetSaveFolder((data && *data == '/' ? data : std::string(home ? home : ".") + "/.local/share") + "/tavrin");
  }
  return s_saveFolder;
}

void Device::SetSaveFolder(std::string folder) {
  while (folder.size() > 1 && folder.ends_with('/')) folder.pop_back();
  files::makeFolder(folder);
  s_saveFolder = std::move(folder);
}

bool Device::ClaimSaveFolder() {
  const std::string& folder = GetSaveFolder();
  // A lock that another game held is tried again, since that game may have ended. A lock of our
  // own is renewed only if the folder has changed or disappeared.
  if (!s_saveLock || s_saveLock->IsHeldByAnother() || !s_saveLock->IsStillAt(folder)) {
    files::makeFolder(folder);
    s_saveLock.emplace(folder);
  }
  return !s_saveLock->IsHeldByAnother();
}

void Device::ReleaseSaveFolder() { s_saveLock.reset(); }

// ---- the browser ----

bool Device::OpenAddress(const std::string& address) {
  const bool isWeb = address.starts_with("http://") || address.starts_with("https://");
  // The cast keeps bytes above 127 from counting as negative and thus as control characters.
  if (!isWeb || std::any_of(address.begin(), address.end(), [](char c) { return uint8_t(c) <= 32; })) return false;
  s_openedAddress = address;
  const char* screen = SDL_GetCurrentVideoDriver();
  const bool hasScreen = screen && std::string_view(screen) != "offscreen" && std::string_view(screen) != "dummy";
  return !hasScreen || SDL_OpenURL(address.c_str()) == 0;
}

const std::string& Device::GetLastOpenedAddress() { return s_openedAddress; }

// ---- quitting ----

void Device::Quit() { s_isQuitting = true; }
bool Device::IsQuitting() { return s_isQuitting; }
void Device::SetFailure(std::string reason) { s_failure = std::move(reason); }
const std::string& Device::GetFailure() { return s_failure; }

// Returns to its caller, which must still be able to finish the frame.
void Device::Abort(std::string reason) {
  if (s_failure.empty()) SetFailure(std::move(reason));
  Quit();
}

void Device::AbortWithoutData(const std::string& file) {
  Abort("The game's data is incomplete: " + Resources::GetFolder() + "/" + file + " is missing or damaged.");
}
