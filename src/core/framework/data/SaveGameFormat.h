#pragma once
#include <string_view>

class Json;

// Short names for the members of a save, so that files stay small while the code keeps names that can be read. Writers
// ask for the short name; readers find a member under either.
class SaveGameFormat {
 public:
  // The short name of a member, or the name itself when it has none.
  static std::string_view GetOptimisedID(std::string_view id);
  // The member under its short name, else under its long one; missing when there is neither.
  static const Json& GetProperty(const Json& source, std::string_view fullID);

  // Adding an existing pair keeps the old one and logs a message.
  static void AddID(std::string_view fullID, std::string_view shortID);
  static void InitCheck();

 private:
  static bool m_Init;
};
