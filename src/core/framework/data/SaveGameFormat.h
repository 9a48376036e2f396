#pragma once
#include <string_view>

class Json;

// Maps the names of save file members to short ones, which keeps the files small and the code readable. Writers use the
// short name; readers accept both.
class SaveGameFormat {
 public:
  // The short name of a member, or the name itself when it has none.
  static std::string_view GetOptimisedID(std::string_view id);
  // The member with the short name or, if there is none, with the long one. May be missing.
  static const Json& GetProperty(const Json& source, std::string_view fullID);

  // An id that is already known keeps its short name, and an error is logged.
  static void AddID(std::string_view fullID, std::string_view shortID);
  static void InitCheck();

 private:
  static bool m_Init;
};
