#pragma once
#include <string>
#include <utility>
#include <vector>

#include "Screen.h"
#include "Tween.h"
#include "VariableScope.h"

namespace screens {

// Collects the sequences of a screen while the screen is built, and resolves the animated entities at the end, when all
// of them exist.
class SequenceBuilder {
 public:
  // Adds a `sequence` line with its tweens.
  void Add(const SourceLine& line, const VariableScope& scope);

  // Bakes the sequences for these entities. Without entities the sequences are meant for other screens, such as those
  // of all buttons, and start from a default pose.
  std::vector<Sequence> Build(const std::vector<Entity>& entities);

 private:
  struct PendingSequence {
    std::string name;
    float length;
    std::vector<std::pair<Tween, SourceLine>> tweens;
    int line;
  };
  void AddTween(const SourceLine& line, const VariableScope& scope, PendingSequence& pending);

  std::vector<PendingSequence> m_sequences;
};

}  // namespace screens
