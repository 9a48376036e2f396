#pragma once
#include <string>
#include <string_view>
#include <type_traits>

namespace Kiv {

// Diagnostics for developers. Players never see them: tests collect warnings and errors, and --verbose logs everything.
// Pass a message in pieces, so that no string is built while logging is off. Messages for players go to the engine's
// log instead.
//
//   Kiv::Debug::LogWarning("MenuRoot: no page called ", name);
class Debug {
 public:
  static constexpr bool c_ProfileProcessTraversal = false;
  static constexpr bool c_ProfileSVGInternals = false;

  enum Verbosity { eSilent, eProblems, eEverything };
  static inline Verbosity s_Verbosity = eSilent;
  static bool ReportsProblems() { return s_Verbosity >= eProblems; }

  template <class... Pieces>
  static void Log(const Pieces&... pieces) {
    if (s_Verbosity == eEverything) Write(false, Join(pieces...));
  }
  // For problems that a correct program can meet, such as a damaged file.
  template <class... Pieces>
  static void LogWarning(const Pieces&... pieces) {
    if (ReportsProblems()) Write(false, Join("Warning: ", pieces...));
  }
  // For mistakes in code or content. A play test fails on one that it did not expect.
  template <class... Pieces>
  static void LogError(const Pieces&... pieces) {
    if (ReportsProblems()) Write(true, Join(pieces...));
  }
  template <class Condition, class... Pieces>
  static void Assert(const Condition& condition, const Pieces&... pieces) {
    if (!condition) LogError(pieces...);
  }
  template <class Condition, class... Pieces>
  static void AssertWarning(const Condition& condition, const Pieces&... pieces) {
    if (!condition) LogWarning(pieces...);
  }
  template <class User, class Error>
  static void ReportError(const User& user, const Error& error) {
    LogError(user, ": ", error);
  }
  template <class Section>
  static void ProfilerBegin(const Section&) {}
  static void ProfilerEnd() {}

 private:
  static void Write(bool isError, std::string_view text);

  template <class... Pieces>
  [[gnu::cold]] static std::string Join(const Pieces&... pieces) {
    std::string text;
    (Append(text, pieces), ...);
    return text;
  }
  template <class Piece>
  static void Append(std::string& text, const Piece& piece) {
    if constexpr (std::is_arithmetic_v<Piece> || std::is_enum_v<Piece>)
      AppendNumber(text, double(piece));
    else
      text += piece;
  }
  static void AppendNumber(std::string& text, double number);
};

}  // namespace Kiv
