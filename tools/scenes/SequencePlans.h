#pragma once
#include <string>
#include <utility>
#include <vector>

#include "Motion.h"
#include "Scope.h"
#include "Screen.h"

namespace screens {

// Collects the sequences of a screen while it is built. What they move is looked up at the end, when everything is
// there.
class SequencePlans {
 public:
  // A `sequence` line with its movements.
  void Add(const SourceLine& line, const Scope& scope);

  // The sequences as tracks over the rest poses of these entities. A screen without entities holds sequences for
  // others, such as those of all buttons: they move whatever they are played on.
  std::vector<Sequence> Finish(const std::vector<Entity>& entities);

 private:
  struct Plan {
    std::string name;
    float length;
    std::vector<std::pair<Movement, SourceLine>> movements;
    int line;
  };
  void AddMovement(const SourceLine& line, const Scope& scope, Plan& plan);

  std::vector<Plan> m_plans;
};

}  // namespace screens
