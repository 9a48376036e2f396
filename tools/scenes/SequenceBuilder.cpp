/*
 * Turns "sequence" lines into tracks in two steps. Add resolves keys, copies and numbers at once,
 * because the pending list does not keep the scope. Build runs when the entities are known,
 * gathers the tweens of each target and bakes them into one track. It then empties the list, so
 * that one builder can serve screen after screen.
 */
#include "SequenceBuilder.h"

#include <algorithm>
#include <map>

namespace screens {
namespace {

const std::map<std::string, Ease> kEases{
    {"out", Ease::Out}, {"in", Ease::In}, {"both", Ease::InOut}, {"line", Ease::Linear}};

// Returns the entity that a tween animates.
const Entity& findTarget(const std::vector<Entity>& entities, const std::string& target, const SourceLine& line) {
  auto rest = findEntity(entities, target);
  if (!rest) throw SourceError(line, "nothing is called \"" + target + "\"");
  if (rest->kind != Kind::Group && rest->kind != Kind::Image)
    throw SourceError(line, "only groups and images can move; put \"" + target + "\" into a group");
  if (target == "Root") throw SourceError(line, "the game fades Root itself; move a group below it");
  return *rest;
}

}  // namespace

void SequenceBuilder::Add(const SourceLine& line, const VariableScope& scope) {
  if (line.arguments.empty()) throw SourceError(line, "a sequence needs a name and a length in frames");
  // Inside a widget the sequence takes the line of the call, so errors in the finished sequence
  // point to the screen that uses the widget.
  PendingSequence pending{
      scope.Substitute(line, line.arguments[0]), 0, {}, scope.callLine ? scope.callLine : line.number};
  if (line.arguments.size() > 1) pending.length = scope.Number(line, line.arguments[1]);
  for (auto& tween : line.body) AddTween(tween, scope, pending);
  m_sequences.push_back(std::move(pending));
}

void SequenceBuilder::AddTween(const SourceLine& line, const VariableScope& scope, PendingSequence& pending) {
  allowOnly(line, {"ease", "rep", "from"});
  if (line.arguments.size() < 2 || !isChannel(line.arguments[0]))
    throw SourceError(line, "a tween is: what, one of x y scale sx sy turn alpha, then frame and value pairs");
  auto ease = kEases.find(line.Get("ease", "out"));
  if (ease == kEases.end()) throw SourceError(line, "ease is out, in, both or line");
  const Words copies = split(line.Get("rep", "1,0"), ',');
  if (copies.size() != 2) throw SourceError(line, "rep needs the number of copies and the frames between them");

  // With "rep" as 3,4 the copies start 0, 4 and 8 frames late. A count below 1 adds no tween.
  for (int i = 0; i < int(scope.Number(line, copies[0])); i++) {
    VariableScope copy = scope;
    copy.copyIndex = i;
    // Without "rep" the number of an outer copy stays in force, so "#" still works here. "from"
    // shifts only this number, while the index i starts at 0.
    if (line.Find("rep")) copy.copyNumber = std::to_string(int(scope.Number(line, "from", 0)) + i);
    std::vector<float> values;
    for (size_t a = 1; a < line.arguments.size(); a++) values.push_back(copy.Number(line, line.arguments[a]));
    if (values.size() == 1) values.insert(values.begin(), 0);  // a single value holds throughout
    if (values.size() % 2) throw SourceError(line, "frames and values must come in pairs");

    Tween tween{copy.Substitute(line, line.word), line.arguments[0], {}, ease->second};
    const float delay = scope.Number(line, copies[1]) * float(i);
    for (size_t v = 0; v < values.size(); v += 2) {
      // Equal frames are refused too, since valueAt divides by the distance between neighbouring
      // points.
      if (v && values[v] + delay <= tween.points.back().first)
        throw SourceError(line, "the frames must be in ascending order");
      tween.points.push_back({values[v] + delay, values[v + 1]});
    }
    // A stated length is only a minimum: 6 becomes 9 when a tween ends at frame 9.
    pending.length = std::max(pending.length, tween.points.back().first);
    pending.tweens.push_back({std::move(tween), line});
  }
}

std::vector<Sequence> SequenceBuilder::Build(const std::vector<Entity>& entities) {
  std::vector<Sequence> sequences;
  for (auto& pending : m_sequences) {
    Sequence sequence{pending.name, pending.length, {}, pending.line};
    Words done;
    for (auto& [tween, line] : pending.tweens) {
      const std::string& target = tween.target;
      // A key holds a full pose, so the tweens of one target must share a track: x and alpha of
      // "Box" plus turn of "Lid" give two tracks, not three.
      if (has(done, target)) continue;
      done.push_back(target);
      Entity anything;
      anything.name = target;
      std::vector<Tween> all;
      for (auto& [other, where] : pending.tweens)
        if (other.target == target) all.push_back(other);
      const Entity& rest = entities.empty() ? anything : findTarget(entities, target, line);
      sequence.tracks.push_back(bakeTrack(rest, all, pending.length));
    }
    sequences.push_back(std::move(sequence));
  }
  // Reached only when no target was refused; after a SourceError the pending sequences are still
  // there.
  m_sequences.clear();
  return sequences;
}

}  // namespace screens
