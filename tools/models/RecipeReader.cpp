/*
 * Interprets the lines of a model's recipe and drives the ModelBuilder with them. The constructor
 * sets the names and seeds, then Run hands lines whose guards hold by way of RunLine and Call to
 * CallOnce, which runs nested lines or a definition, or makes a shape. Variables are kept as text
 * and evaluated where they are used. What a line changes in transform, style and scope is put back
 * after it, while names from set last until their block ends.
 */
#include "RecipeReader.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include "Shapes.h"
#include "engine/base/Expression.h"

namespace {

constexpr int kMaxLookUps = 50;
constexpr uint32_t kMaxCallDepth = 50;
constexpr int kMaxCopies = 500;

bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool isDigit(char c) { return c >= '0' && c <= '9'; }

// Splits at a separator that is not inside brackets.
std::vector<std::string_view> split(std::string_view list, char separator) {
  std::vector<std::string_view> parts;
  size_t first = 0;
  // The index also takes the value of the size, so that the last part is added. "2,rnd(1,3)"
  // splits into "2" and "rnd(1,3)", and an empty list gives one empty part.
  for (size_t i = 0, depth = 0; i <= list.size(); i++) {
    if (i == list.size() || (list[i] == separator && !depth)) {
      parts.push_back(list.substr(first, i - first));
      first = i + 1;
    } else if (list[i] == '(') {
      depth++;
    } else if (list[i] == ')' && depth) {
      depth--;
    }
  }
  return parts;
}

std::string toText(float number) {
  std::array<char, 64> text;
  const auto [end, error] = std::to_chars(text.data(), text.data() + text.size(), number, std::chars_format::fixed);
  return std::string(text.data(), end);
}

// Whether a key repeats or transforms the shape. Definitions do not receive these keys as variables.
bool isTransformKey(std::string_view key) {
  for (std::string_view word : {"rep", "row", "ring", "mir", "yaw", "pitch", "roll", "scale"})
    if (key == word) return true;
  return false;
}

Matrix4 translation(Vector3 by) { return placement(by, identityRotation()); }

// The scales of a shape and of its images in mirrors across these axes: "x", "z" or "xz".
std::vector<Vector3> mirrorScales(const std::string& axes) {
  std::vector<Vector3> scales{Vector3(1)};
  if (axes.find('x') != axes.npos) scales.push_back({-1, 1, 1});
  // The second mirror is applied to all scales so far, so "xz" gives four. Their number is taken
  // beforehand, because the list grows in the loop.
  if (axes.find('z') != axes.npos)
    for (size_t i = 0, count = scales.size(); i < count; i++) scales.push_back({scales[i].x, 1, -1});
  return scales;
}

}  // namespace

RecipeReader::RecipeReader(const Recipes& recipes, const SourceLine& model, const VariantOptions& options)
    : m_recipes(recipes), m_model(model), m_options(options), m_builder(options), m_line(&model) {
  SetName("level", std::to_string(options.level));
  SetName("look", std::to_string(options.seed));
  // The values go in as text, so a model's keys may refer to each other, and rnd in them is drawn
  // anew at each use.
  for (auto& [key, value] : model.keys)
    if (key != "seed" && key != "size") SetName(key, value);

  const Vector2 size{Number(model, "size", 1, 0), Number(model, "size", 1, 1)};
  const float height = ModelNumber("h", 2.5f);
  m_mesh.footprintX = size.x, m_mesh.footprintZ = size.y;
  SetName("sx", toText(size.x));
  SetName("sz", toText(size.y));
  SetName("ht", toText(height));
  m_smallest = ModelNumber("drop", .16f);
  m_seed = hashBits(uint32_t(ModelNumber("seed", 1)) + options.seed * 977u);
  m_builder.Begin(m_seed, height, size);
  // Bone 0, which the builder's style starts with, has to exist before the first bone line, which
  // then becomes bone 1.
  m_mesh.bones.push_back({"root"});

  Run(model.body);
  if (Has("plain") || options.state == VariantOptions::eWhole) return;
  const bool isSite = options.state == VariantOptions::eSite;
  const auto lines =
      readSourceText(isSite ? "scaffold newwood 0 0 0 sx ht sz" : "rubble char 0 0 0 sx 1 sz", model.file);
  Run(lines);
}

// ---- lines ----

void RecipeReader::Run(const std::vector<SourceLine>& block) {
  // Names from set lines are known to the following lines of the block and to what those run,
  // until the scope closes.
  const size_t scope = OpenScope();
  for (auto& line : block) RunLine(line);
  CloseScope(scope);
}

void RecipeReader::RunLine(const SourceLine& line) {
  const SourceLine* outer = std::exchange(m_line, &line);
  if (std::all_of(line.guards.begin(), line.guards.end(), [&](auto& guard) { return Matches(guard); })) {
    // The value is worked out at once, unlike a model's keys, so rnd is drawn once and the
    // expression may use the name's previous value.
    if (line.word == "set")
      SetName(line.Argument(0, "a name"), Result(line.Argument(1, "a value")));
    else
      Call(line);
  }
  m_line = outer;
}

// Builds a line's shape once for each of its repetitions and mirror images. Each copy has its own random numbers.
void RecipeReader::Call(const SourceLine& line) {
  if (m_depth > kMaxCallDepth) throw SourceError(line, line.word + " is used within itself");
  const bool isDefinition = m_recipes.FindDefinition(line.word);
  const std::vector<Vector3> mirrors = mirrorScales(line.Get("mir"));
  std::string_view pattern;
  for (std::string_view key : {"ring", "row", "rep"})
    if (pattern.empty() && line.Find(key)) pattern = key;
  const auto part = [&](size_t i) { return Number(line, pattern, 0, i); };
  const int count = pattern.empty() ? 1 : toInt(part(0));
  if (count > kMaxCopies) throw SourceError(line, "too many copies");

  const RandomSequence random = m_builder.m_random;
  const uint32_t seed = m_seed, key = hashOf(line);
  for (int k = 0; k < count; k++)
    for (int m = 0; m < int(mirrors.size()); m++) {
      // k * 131 + m * 977 does not repeat among the copies of a line, as 977 is prime and k stays
      // below kMaxCopies, so each copy gets its own seed.
      const uint32_t copyKey = uint32_t(k * 131 + m * 977 + 1) * 2654435761u;
      m_builder.m_random = RandomSequence(key ^ seed * 7919u ^ copyKey ^ hashBits(m_depth * 77));
      // The lines of a definition mix m_seed into their own sequences, so it has to change with
      // the copy for them to differ.
      if (isDefinition) m_seed = hashBits(seed ^ key ^ uint32_t(k * 31 + m * 17));
      const size_t scope = OpenScope();
      SetName("i", std::to_string(k));
      Matrix4 copy = placement(Vector3(0), identityRotation(), mirrors[size_t(m)]);
      if (pattern == "rep") {
        // The parts are read from last to first, and anew for each copy. If they contain rnd,
        // another order would give them other numbers. With 2 for dx, the copies are at 0, 2, 4
        // and so on.
        const float dz = part(3), dy = part(2), dx = part(1);
        copy = copy * translation(Vector3(dx, dy, dz) * float(k));
      } else if (pattern == "row") {
        const float dz = part(2), dx = part(1);
        // A row is centred: 4 copies with dx 1 are at -1.5, -.5, .5 and 1.5.
        copy = copy * translation(Vector3(dx, 0, dz) * (float(k) - float(count - 1) * .5f));
      } else if (pattern == "ring") {
        const float radius = part(1), start = part(2);
        // The offset is applied before the turn, so each copy faces away from the middle: 4 copies
        // are turned by 0, 90, 180 and 270 degrees from the start angle.
        copy = copy * placement(Vector3(0), fromEuler(0, 360 * float(k) / float(count) + start, 0)) *
               translation({0, 0, radius});
      }
      CallOnce(line, copy);
      CloseScope(scope);
    }
  m_builder.m_random = random;
  m_seed = seed;
}

void RecipeReader::CallOnce(const SourceLine& line, const Matrix4& copy) {
  ShapeArguments a(*this, line);
  size_t next = 0;
  // A group has no name, so its first argument is already the x position. Numbers that are left
  // out keep their defaults: 0 for the position and 1 for the size.
  if (line.word != "group" && !line.arguments.empty()) a.m_Name = line.arguments[next++];
  float values[6] = {0, 0, 0, 1, 1, 1};
  for (float& value : values)
    if (next < line.arguments.size()) value = Number(line.arguments[next++]);
  a.m_At = {values[0], values[1], values[2]};
  a.m_Size = {values[3], values[4], values[5]};

  const Matrix4 outer = m_builder.GetLineTransform();
  m_depth++;
  // For these shapes the six numbers are two points, so they stay in the space around the line.
  // Otherwise the position becomes part of the transform and is then reset, or it would be added
  // twice.
  if (runsBetweenPoints(line.word)) {
    m_builder.SetLineTransform(outer * copy);
  } else {
    const float roll = a.Number("roll", 0), pitch = a.Number("pitch", 0), yaw = a.Number("yaw", 0);
    const Matrix4 own = placement(a.m_At, fromEuler(pitch, yaw, roll), Vector3(a.Number("scale", 1)));
    m_builder.SetLineTransform(outer * copy * own);
    a.m_At = Vector3(0);
  }

  const Vector3 position = transformPoint(m_builder.GetLineTransform(), Vector3(0));
  if (line.word == "mark") {
    // Marks of the same name form a list in the order of building; findObstacleBoxes takes those
    // named "solid" in pairs.
    m_mesh.anchors[a.m_Name].push_back(position);
  } else if (line.word == "bone") {
    int& bone = m_builder.m_Style.bone;
    // The new bone's number is the size of the list before it is added, so a parent comes before
    // its children.
    const int parent = std::exchange(bone, int(m_mesh.bones.size()));
    m_mesh.bones.push_back({a.m_Name, parent, position});
    Run(line.body);
    bone = parent;
  } else if (line.word == "group") {
    Run(line.body);
  } else if (const SourceLine* definition = m_recipes.FindDefinition(line.word)) {
    const float tone = m_builder.m_Style.tone;
    m_builder.m_Style.tone += a.Number("tone", 0);
    CallDefinition(line, *definition, a.m_Name, a.m_Size);
    m_builder.m_Style.tone = tone;
  } else {
    CallShape(line, a);
  }
  m_depth--;
  m_builder.SetLineTransform(outer);
}

void RecipeReader::CallDefinition(const SourceLine& line, const SourceLine& definition, const std::string& colour,
                                  Vector3 size) {
  // The values are worked out in the caller's scope, before the definition's own is opened. If the
  // caller's w is 4, a key with "w*.5" becomes 2, whatever w the definition gets.
  std::vector<std::pair<std::string, std::string>> own;
  for (auto& [key, value] : line.keys)
    if (!isTransformKey(key)) own.emplace_back(key, Result(value));
  own.emplace_back("col", Word(colour));
  own.emplace_back("w", toText(size.x));
  own.emplace_back("h", toText(size.y));
  own.emplace_back("d", toText(size.z));

  const size_t scope = OpenScope();
  for (auto& [key, value] : definition.keys) SetName(key, value);  // defaults, which the line's own keys replace
  for (auto& [key, value] : own) SetName(key, std::move(value));
  Run(definition.body);
  CloseScope(scope);
}

void RecipeReader::CallShape(const SourceLine& line, const ShapeArguments& a) {
  const Shape* shape = findShape(line.word);
  if (!shape) throw SourceError(line, "there is no shape \"" + line.word + "\"");
  if (m_options.far) {  // small shapes are omitted
    const Vector3 size = a.m_Size;
    const float largest =
        runsBetweenPoints(line.word) ? distance(size, a.m_At) * .8f : std::max({size.x, size.y, size.z});
    // One axis is enough, as a line's scale is the same on all axes and mirrors do not change
    // lengths. With the default limit of .16, a cube of .1 is left out unless a surrounding scale,
    // such as 2, makes it large enough.
    const float scale = length(transformDirection(m_builder.GetLineTransform(), kRight));
    if (largest * scale < m_smallest || (line.word == "rope" && a.Number("r", .018f) < .016f)) return;
  }
  ModelBuilder::Style& brush = m_builder.m_Style;
  const ModelBuilder::Style before = brush;
  brush.colour = Colour(a.m_Name);
  brush.tone += a.Number("tone", 0);
  brush.sway += a.Number("sway", 0);
  shape->make(m_builder, a);
  brush = before;
}

// ---- names, numbers, guards ----

const std::string* RecipeReader::FindName(std::string_view name) const {
  for (auto known = m_names.rbegin(); known != m_names.rend(); ++known)
    if (known->first == name) return &known->second;
  return nullptr;
}

float RecipeReader::Number(std::string_view text) {
  const auto name = [this](std::string_view word) -> std::optional<double> {
    const std::string* value = FindName(word);
    if (!value) return std::nullopt;
    // This counts look-ups within look-ups, not their total, so two keys that are defined by each
    // other end here after 50.
    if (++m_lookUps > kMaxLookUps) throw SourceError(*m_line, std::string(word) + " is defined by itself");
    const float number = Number(*value);
    m_lookUps--;
    return number;
  };
  const auto function = [this](std::string_view word, const std::vector<double>& values) -> std::optional<double> {
    if (word != "rnd" || values.size() != 2) return std::nullopt;
    return m_builder.m_random.Between(float(values[0]), float(values[1]));
  };
  const std::optional<double> value = evaluateExpression(text, name, function);
  if (!value) throw SourceError(*m_line, "\"" + std::string(text) + "\" is not a number");
  return float(*value);
}

float RecipeReader::Number(const SourceLine& line, std::string_view key, float fallback, size_t part) {
  const std::string* text = line.Find(key);
  if (!text) return fallback;
  const auto parts = split(*text, ',');
  return part < parts.size() && !parts[part].empty() ? Number(parts[part]) : fallback;
}

std::string RecipeReader::Word(const std::string& text) const {
  const std::string* value = FindName(text);
  if (!value || value->empty()) return text;
  if (m_recipes.GetPalette().Find(*value) >= 0) return *value;
  // A value that does not start with a letter, such as a number, is not followed; the caller gets
  // the name back and can evaluate it.
  if (!isLetter((*value)[0]) || *value == text) return text;
  if (++m_lookUps > kMaxLookUps) throw SourceError(*m_line, text + " is defined by itself");
  const std::string word = Word(*value);
  m_lookUps--;
  return word;
}

std::string RecipeReader::Result(const std::string& text) {
  std::string word = Word(text);
  if (m_recipes.GetPalette().Find(word) >= 0) return word;
  // A word that is neither a colour nor a known name stays text. The rest becomes a number: with w
  // at 4, "w*.5" gives "2".
  const bool isWord = isLetter(text[0]) && !FindName(text) && text.find_first_of("(+-*/") == std::string::npos;
  return isWord ? text : toText(Number(text));
}

int RecipeReader::Colour(const std::string& text) const {
  const int colour = m_recipes.GetPalette().Find(Word(text));
  if (colour < 0) throw SourceError(*m_line, "there is no colour \"" + text + "\"");
  return colour;
}

// Evaluates a guard such as "!3+|winter|door:red". Its terms are levels, seasons, states, variables that are set, and
// variables with a certain value.
bool RecipeReader::Matches(std::string_view guard) const {
  const bool isNegated = guard.starts_with('!');
  const auto terms = split(guard.substr(isNegated), '|');
  // The exclamation mark negates the whole list: "!3+|winter" holds only below level 3 and outside
  // winter.
  return std::any_of(terms.begin(), terms.end(), [&](auto term) { return MatchesTerm(term); }) != isNegated;
}

bool RecipeReader::MatchesTerm(std::string_view term) const {
  // Both lists have to keep the order of the enumerators that index them below.
  static constexpr std::string_view seasons[] = {"spring", "summer", "autumn", "winter"};
  static constexpr std::string_view states[] = {"whole", "damaged", "site"};
  if (term.empty()) throw SourceError(*m_line, "a guard is empty");
  if (isDigit(term[0])) {  // 3, 3+ or 2-4
    int low = 0, high = 0;
    const char* end = term.data() + term.size();
    const char* rest = std::from_chars(term.data(), end, low).ptr;
    high = low;
    if (rest != end && *rest == '+') high = m_options.level;
    if (rest != end && *rest == '-') std::from_chars(rest + 1, end, high);
    return low <= m_options.level && m_options.level <= high;
  }
  if (const size_t mark = term.find(':'); mark != std::string_view::npos) {
    const std::string* value = FindName(term.substr(0, mark));
    return value && Word(*value) == term.substr(mark + 1);
  }
  if (term == seasons[m_options.season] || term == states[m_options.state] || (term == "far" && m_options.far))
    return true;
  const std::string* value = FindName(term);
  // The text is not evaluated: "", "0" and "0.0" count as unset, ".5" or a word as set.
  return value && !value->empty() && value->find_first_not_of("0.") != std::string::npos;
}

// ---- queries from shapes ----

std::string ShapeArguments::Text(std::string_view key, const std::string& fallback) const {
  return m_line.Get(key, fallback);
}
int ShapeArguments::ColourNamed(const std::string& name) const { return m_reader.Colour(name); }

float ShapeArguments::Number(std::string_view key, float fallback, size_t part) const {
  return m_reader.Number(m_line, key, fallback, part);
}

int ShapeArguments::Integer(std::string_view key, float fallback, int minimum) const {
  const float number = Number(key, fallback);
  // Written as a negation so that NaN fails too. The fraction is cut off afterwards: 2.7 gives 2.
  if (!(number >= float(minimum) && number <= kMaxCopies))
    Fail(std::string(key) + " should be from " + std::to_string(minimum) + " to " + std::to_string(kMaxCopies));
  return int(number);
}

std::vector<float> ShapeArguments::List(std::string_view key) const {
  std::vector<float> numbers;
  if (const std::string* text = m_line.Find(key))
    for (std::string_view part : split(*text, ',')) numbers.push_back(m_reader.Number(part));
  return numbers;
}

void ShapeArguments::Fail(const std::string& why) const { throw SourceError(m_line, why); }
