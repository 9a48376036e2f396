#pragma once

namespace Kiv {

// What every system has to say about itself while it is being developed. Silent: arguments are taken in pieces, so that
// a call costs nothing. What a player or server operator must be able to read goes to the engine's log instead.
//
//   Kiv::Debug::LogWarning("MenuRoot: no page called ", name);
class Debug {
 public:
  static constexpr bool c_ProfileProcessTraversal = false;
  static constexpr bool c_ProfileSVGInternals = false;

  template <class... Pieces>
  static void Log(const Pieces&...) {}
  template <class... Pieces>
  static void LogWarning(const Pieces&...) {}
  template <class... Pieces>
  static void LogError(const Pieces&...) {}
  template <class Condition, class... Pieces>
  static void Assert(const Condition&, const Pieces&...) {}
  template <class Condition, class... Pieces>
  static void AssertWarning(const Condition&, const Pieces&...) {}
  template <class Section>
  static void ProfilerBegin(const Section&) {}
  static void ProfilerEnd() {}
  template <class User, class Error>
  static void ReportError(const User&, const Error&) {}
};

}  // namespace Kiv
