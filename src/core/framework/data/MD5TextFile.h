#pragma once
#include <string>
#include <string_view>

// A text in an envelope with its checksum: the form of every file that the game writes for the player, and of the
// worlds that are built into it. A damaged or edited file can so be told from a good one.
//
// "Loaded" and "valid" are two answers: the payload of a file with a wrong checksum can still be read, which the
// built-in worlds rely on.
class MD5TextFile {
 public:
  // Reading. A missing file, text that is no envelope and an empty payload leave this not loaded.
  void LoadData(const std::string& path);
  void LoadDataFromBuffer(std::string_view buffer);
  bool IsDataLoaded() const { return m_DataLoaded; }
  bool IsCheckSumValid() const { return m_DataLoaded && m_DataChecksumValid; }

  // Writing: put a payload into its envelope once, then write that to as many files as wanted. Each is replaced as a
  // whole; false, and the old file stays, when that fails.
  void GenerateData(std::string_view data);
  bool WriteData(const std::string& path) const;
  bool WriteData(std::string_view data, const std::string& path);

  // The payload after reading, the whole envelope after GenerateData.
  const std::string& GetData() const { return m_Data; }
  const std::string& GetCheckSum() const { return m_CheckSum; }

  // 32 upper-case hexadecimal digits. Everything beyond ASCII counts as "?", once for each 16-bit unit.
  static std::string CalculateMD5Hash(std::string_view input);

 private:
  std::string m_Data, m_CheckSum;
  bool m_DataLoaded = false, m_DataChecksumValid = false;
};
