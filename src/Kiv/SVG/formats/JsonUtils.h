/*
 * Converts vectors and colours to JSON objects and back, with the same member names in both
 * directions, so that what one function writes its counterpart can read.
 */
#pragma once
#include <vector>

#include "engine/base/Maths.h"
#include "engine/files/Json.h"

// Vectors and colours in JSON.
struct JsonUtils {
  static Json VectorToJson(Vector2 v) { return Json::Object().Set("x", v.x).Set("y", v.y); }
  static Vector2 VectorFromJson(const Json& json) { return {json["x"].AsFloat(), json["y"].AsFloat()}; }
  static Json ColourToJson(const Colour& c) {
    return Json::Object().Set("r", c.r).Set("g", c.g).Set("b", c.b).Set("a", c.a);
  }
  static Colour ColourFromJson(const Json& json) {
    return {json["r"].AsFloat(), json["g"].AsFloat(), json["b"].AsFloat(), json["a"].AsFloat()};
  }
  static Json ColourListToJson(const std::vector<Colour>& colours) {
    Json list = Json::Array();
    for (const Colour& colour : colours) list.Add(ColourToJson(colour));
    return list;
  }
  static std::vector<Colour> ColourListFromJson(const Json& json) {
    std::vector<Colour> colours;
    // The order of Members() decides the order of the colours; the names that come with them are
    // ignored.
    for (const auto& [name, colour] : json.Members()) colours.push_back(ColourFromJson(colour));
    return colours;
  }
};
