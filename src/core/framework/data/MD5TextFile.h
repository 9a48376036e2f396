#pragma once
#include <string>
#include <string_view>

// A text together with its checksum, which reveals damaged and edited files. All save files and the built-in worlds
// have this format.
//
// The payload of a file with a wrong checksum is loaded too, since the checksums of the built-in worlds are not
// checked.
class MD5TextFile {
 public:
  // Reading. Nothing is loaded from a missing file, from text in another format, or if the payload is empty.
  void LoadData(const std::string& path);
  void LoadDataFromBuffer(std::string_view buffer);
  bool IsDataLoaded() const { return m_DataLoaded; }
  bool IsCheckSumValid() const { return m_DataLoaded && m_DataChecksumValid; }

  // Writing. After GenerateData the same data can be written to several files. Each file is replaced atomically; if
  // that fails, WriteData returns false and the old file stays.
  void GenerateData(std::string_view data);
  bool WriteData(const std::string& path) const;
  bool WriteData(std::string_view data, const std::string& path);

  // The payload after reading; the complete file content after GenerateData.
  const std::string& GetData() const { return m_Data; }
  const std::string& GetCheckSum() const { return m_CheckSum; }

  // 32 upper-case hexadecimal digits. Each UTF-16 unit beyond ASCII is hashed as "?".
  static std::string CalculateMD5Hash(std::string_view input);

 private:
  std::string m_Data, m_CheckSum;
  bool m_DataLoaded = false, m_DataChecksumValid = false;
};
