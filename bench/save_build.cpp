// Measures converting a village of 800 buildings to the text of a save. Buildings keep their JSON between saves. The
// reference is RapidJSON's writer, which gets the values directly.
#include <charconv>
#include <cstdlib>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "Race.h"
#include "Village.h"
#include "engine/files/Json.h"

namespace {

// ---- the reference ----

using Writer = rapidjson::Writer<rapidjson::StringBuffer>;

double shortest(float value) {  // the double with the same shortest text as the float
  char text[32];
  const auto end = std::to_chars(text, std::end(text), value).ptr;
  double result = 0;
  std::from_chars(text, end, result);
  return result;
}

void write(Writer& writer, const std::string& text) { writer.String(text.data(), unsigned(text.size())); }

void write(Writer& writer, const std::vector<int>& list) {
  writer.StartArray();
  for (int value : list) writer.Int(value);
  writer.EndArray();
}

void write(Writer& writer, const SavedTask& task) {
  writer.StartObject();
  writer.Key("Duration"), writer.Int(task.duration);
  writer.Key("Elapsed"), writer.Int(task.elapsed);
  writer.Key("Updated"), writer.Int(task.updated);
  writer.Key("Claimed"), writer.Int(task.claimed);
  writer.Key("Recipe"), write(writer, task.recipe);
  writer.Key("Workers"), write(writer, task.workers);
  writer.EndObject();
}

void write(Writer& writer, const SavedBuilding& one) {
  writer.StartObject();
  writer.Key("n"), write(writer, one.id);
  writer.Key("l"), writer.Double(shortest(one.x));
  writer.Key("m"), writer.Double(shortest(one.z));
  writer.Key("p"), writer.Int(one.level);
  writer.Key("o"), writer.Bool(true);
  writer.Key("r"), write(writer, one.state);
  writer.Key("s"), writer.Int(one.target);
  writer.Key("t"), writer.Double(shortest(one.yaw));
  writer.Key("q"), writer.Double(shortest(one.health));
  writer.Key("u"), write(writer, one.builders);
  writer.Key("x"), write(writer, one.repairers);
  writer.Key("y"), writer.Bool(one.isRepairing);
  writer.Key("E"), writer.Double(shortest(one.repairedHealth));
  for (int k = 0; k < 7; k++) writer.Key(kTimeKeys[k]), writer.Int(one.times[k]);
  if (one.slots >= 0) {
    writer.Key("CSlots"), writer.Int(one.slots);
    writer.Key("CTasks"), writer.StartArray();
    for (const SavedTask& task : one.tasks) write(writer, task);
    writer.EndArray();
  }
  writer.EndObject();
}

std::string writeReference(const std::vector<SavedBuilding>& village) {
  rapidjson::StringBuffer buffer;
  Writer writer(buffer);
  writer.StartObject();
  writer.Key("k"), writer.StartArray();
  for (const SavedBuilding& one : village) write(writer, one);
  writer.EndArray();
  writer.EndObject();
  return buffer.GetString();
}

// ---- ours ----

Json toJson(const std::vector<int>& list) {
  Json json = Json::Array();
  for (int value : list) json.Add(value);
  return json;
}

Json toJson(const SavedTask& task) {
  Json json;
  json.Set("Duration", task.duration).Set("Elapsed", task.elapsed).Set("Updated", task.updated);
  json.Set("Claimed", task.claimed).Set("Recipe", task.recipe).Set("Workers", toJson(task.workers));
  return json;
}

void update(Json& json, const SavedBuilding& one) {
  json.Set("n", one.id).Set("l", one.x).Set("m", one.z).Set("p", one.level).Set("o", true).Set("r", one.state);
  json.Set("s", one.target).Set("t", one.yaw).Set("q", one.health).Set("u", toJson(one.builders));
  json.Set("x", toJson(one.repairers)).Set("y", one.isRepairing).Set("E", one.repairedHealth);
  for (int k = 0; k < 7; k++) json.Set(kTimeKeys[k], one.times[k]);
  if (one.slots < 0) return;
  Json tasks = Json::Array();
  for (const SavedTask& task : one.tasks) tasks.Add(toJson(task));
  json.Set("CSlots", one.slots).Set("CTasks", std::move(tasks));
}

// Every n-th building has changed since the last save.
std::string writeOurs(const std::vector<SavedBuilding>& village, std::vector<Json>& kept, size_t everyNth) {
  Json buildings = Json::Array();
  for (size_t i = 0; i < village.size(); i++) {
    if (i % everyNth == 0) {
      update(kept[i], village[i]);
      if (everyNth > 1) kept[i].CacheText();
    }
    buildings.Add(kept[i]);
  }
  return Json().Set("k", std::move(buildings)).Write();
}

void SaveBuild(benchmark::State& state, size_t everyNth, double target) {
  const std::vector<SavedBuilding> village = makeVillage();
  std::vector<Json> kept(village.size());
  for (size_t i = 0; i < village.size(); i++) update(kept[i], village[i]), kept[i].CacheText();
  if (Json::Parse(writeReference(village)) != Json::Parse(writeOurs(village, kept, everyNth))) std::abort();
  race(
      state, target, [&] { benchmark::DoNotOptimize(writeOurs(village, kept, everyNth)); },
      [&] { benchmark::DoNotOptimize(writeReference(village)); });
}
BENCHMARK_CAPTURE(SaveBuild, all_changed, 1, 1.0)->UseManualTime();
BENCHMARK_CAPTURE(SaveBuild, one_in_twenty_changed, 20, 0.25)->UseManualTime();

}  // namespace
