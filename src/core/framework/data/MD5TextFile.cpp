#include "core/framework/data/MD5TextFile.h"

#include <chrono>
#include <optional>
#include <thread>

#include "engine/files/Codecs.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"

// Part of every checksum. If it changed, all existing saves would count as damaged.
constexpr std::string_view kCheckSalt = "marigold-on-a-reef";
static_assert(kCheckSalt.size() == 18);

// A read error may pass, for example that of a network drive, and must not make a good save count as damaged. A file
// that has the same wrong content twice is damaged.
void MD5TextFile::LoadData(const std::string& path) {
  constexpr int kAttempts = 5;
  constexpr std::chrono::milliseconds kPause(50);
  m_Data.clear();
  m_DataLoaded = m_DataChecksumValid = false;
  std::optional<std::string> before;
  for (int attempt = 1; attempt <= kAttempts && files::isTaken(path); attempt++) {
    if (attempt > 1) std::this_thread::sleep_for(kPause);
    std::optional<std::string> text = files::read(path);
    if (text && text == before) return;
    if (text) LoadDataFromBuffer(*text);
    if (IsCheckSumValid()) return;
    before = std::move(text);
  }
}

void MD5TextFile::LoadDataFromBuffer(std::string_view buffer) {
  if (buffer.starts_with("\xEF\xBB\xBF")) buffer.remove_prefix(3);
  const Json envelope = Json::Parse(buffer);
  std::string payload = envelope["payload"].IsText() ? envelope["payload"].AsText() : "";
  if (payload.empty()) return;
  m_Data = std::move(payload);
  m_DataLoaded = true;
  m_DataChecksumValid = envelope["checksum"].IsText() && envelope["checksum"].AsText() == CalculateMD5Hash(m_Data);
}

void MD5TextFile::GenerateData(std::string_view data) {
  m_CheckSum = CalculateMD5Hash(data);
  std::string sealed = R"({"checksum":")" + m_CheckSum + R"(","payload":)";
  Json::AppendQuoted(sealed, data);  // a document would copy the text, which is large
  sealed += '}';
  m_Data = std::move(sealed);
}

bool MD5TextFile::WriteData(const std::string& path) const { return files::replace(path, m_Data); }

bool MD5TextFile::WriteData(std::string_view data, const std::string& path) {
  GenerateData(data);
  return WriteData(path);
}

std::string MD5TextFile::CalculateMD5Hash(std::string_view input) {
  std::string ascii;
  if (!isAscii(input)) {
    for (const char16_t c : toUtf16(input)) ascii += c < 128 ? char(c) : '?';
    input = ascii;
  }
  std::string digest = md5Hex(input, kCheckSalt);
  for (char& c : digest)
    if (c >= 'a') c = char(c - 'a' + 'A');
  return digest;
}
