/*
 * Reads "sequence" lines into plans and later makes tracks of them. Add fills in the variables of
 * the scope and works out every frame, so a plan needs no scope afterwards. Finish must wait until
 * the entities exist, because each track starts from the rest pose of its target. The plans live
 * in one list that Finish clears at its end.
 */
#include "SequencePlans.h"

#include <algorithm>
#include <map>

namespace screens {
namespace {

// These words also stand in the error message of AddMovement, so a new one has to be added in both
// places.
const std::map<std::string, Ease> kEases{
    {"out", Ease::Out}, {"in", Ease::In}, {"both", Ease::Both}, {"line", Ease::Line}};

// What a movement starts from.
const Entity& restPose(const std::vector<Entity>& entities, const std::string& target, const SourceLine& line) {
  auto rest = findEntity(entities, target);
  if (!rest) throw SourceError(line, "nothing is called \"" + target + "\"");
  if (rest->kind != Kind::Group && rest->kind != Kind::Image)
    throw SourceError(line, "only groups and images can move; put \"" + target + "\" into a group");
  if (target == "Root") throw SourceError(line, "the game fades Root itself; move a group below it");
  return *rest;
}

}  // namespace

void SequencePlans::Add(const SourceLine& line, const Scope& scope) {
  if (line.arguments.empty()) throw SourceError(line, "a sequence wants a name and a length in frames");
  Plan plan{scope.Fill(line, line.arguments[0]), 0, {}, scope.usedAt ? scope.usedAt : line.number};
  if (line.arguments.size() > 1) plan.length = scope.Number(line, line.arguments[1]);
  // AddMovement may lengthen the plan, so its length is final only after this loop.
  for (auto& movement : line.body) AddMovement(movement, scope, plan);
  m_plans.push_back(std::move(plan));
}

void SequencePlans::AddMovement(const SourceLine& line, const Scope& scope, Plan& plan) {
  allowOnly(line, {"ease", "rep", "from"});
  if (line.arguments.size() < 2 || !isChannel(line.arguments[0]))
    throw SourceError(line, "a movement is: what, one of x y scale sx sy turn alpha, then frame and value pairs");
  auto ease = kEases.find(line.Get("ease", "out"));
  if (ease == kEases.end()) throw SourceError(line, "ease is out, in, both or line");
  const Words copies = split(line.Get("rep", "1,0"), ',');
  if (copies.size() != 2) throw SourceError(line, "rep wants count,frames between");

  for (int i = 0; i < int(scope.Number(line, copies[0])); i++) {
    // A fresh scope for each copy keeps its index and number away from the caller's scope, which
    // is also used for the count and the delay.
    Scope copy = scope;
    copy.copy = i;
    if (line.Find("rep")) copy.count = std::to_string(int(scope.Number(line, "from", 0)) + i);
    std::vector<float> values;
    // The numbers are read in the copy's scope, so an expression with the copy's index can give
    // each copy other frames and values.
    for (size_t a = 1; a < line.arguments.size(); a++) values.push_back(copy.Number(line, line.arguments[a]));
    if (values.size() == 1) values.insert(values.begin(), 0);  // a single value holds throughout
    if (values.size() % 2) throw SourceError(line, "frames and values must come in pairs");

    Movement movement{copy.Fill(line, line.word), line.arguments[0], {}, ease->second};
    const float later = scope.Number(line, copies[1]) * float(i);
    // The delay moves frames, not values: the pairs 0 .8 and 6 1 with a delay of 4 become 4 .8 and
    // 10 1.
    for (size_t v = 0; v < values.size(); v += 2) {
      if (v && values[v] + later <= movement.points.back().first) throw SourceError(line, "the frames must grow");
      movement.points.push_back({values[v] + later, values[v + 1]});
    }
    plan.length = std::max(plan.length, movement.points.back().first);
    // The source line stays with the movement because a wrong target is noticed only in Finish.
    plan.movements.push_back({std::move(movement), line});
  }
}

std::vector<Sequence> SequencePlans::Finish(const std::vector<Entity>& entities) {
  std::vector<Sequence> sequences;
  for (auto& plan : m_plans) {
    Sequence sequence{plan.name, plan.length, {}, plan.line};
    Words done;
    for (auto& [movement, line] : plan.movements) {
      const std::string& target = movement.target;
      if (has(done, target)) continue;
      done.push_back(target);
      Entity anything;
      anything.name = target;
      // Keeps the order of the source among the movements of one target.
      std::vector<Movement> all;
      for (auto& [other, where] : plan.movements)
        if (other.target == target) all.push_back(other);
      const Entity& rest = entities.empty() ? anything : restPose(entities, target, line);
      sequence.tracks.push_back(makeTrack(rest, all, plan.length));
    }
    sequences.push_back(std::move(sequence));
  }
  m_plans.clear();
  return sequences;
}

}  // namespace screens
