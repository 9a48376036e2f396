/*
 * Builds the text of a template from the outside in. The outer object gets the collider, obstacles
 * and animation; the renderer, bones and marks follow, inside a turned child object unless the
 * model is straight. The output is one growing string whose nesting depth is kept by paired Open
 * and Close calls, so the place of a line in the sequence decides which object it belongs to.
 */
#include "TemplateWriter.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <string_view>
#include <utility>

#include "ObstacleBox.h"

namespace {

std::string numbers(Vector3 v, const char* between) {
  std::ostringstream text;
  // Adding zero turns a negative zero into a plain one: -.0004 rounds to -0 and would otherwise be
  // written as \"-0\".
  const auto round = [](float x) { return std::round(x * 1000) / 1000 + 0.f; };
  text << round(v.x) << between << round(v.y) << between << round(v.z);
  return text.str();
}

class Text {
 public:
  // The line is added before the depth grows, and Close lowers the depth before it adds the brace,
  // so both stand at the indentation of the parent.
  void Open(const std::string& line) { Add(line + " {"), m_depth++; }
  void Close() { m_depth--, Add("}"); }
  void Add(const std::string& line) { m_text += std::string(size_t(m_depth) * 2, ' ') + line + "\n"; }
  std::string Take() { return std::move(m_text); }

 private:
  std::string m_text;
  int m_depth = 0;
};

// The fields of a collider or navigation obstacle. A turned model swaps front and back.
std::string boxFields(const ObstacleBox& box, bool isTurned) {
  Vector3 middle = (box.low + box.high) * .5f;
  // These components sit on the outer object, which is not turned, so the half turn is applied to
  // the numbers: a middle of (1, .5, -2) becomes (-1, .5, 2). The size stays the same under a half
  // turn.
  if (isTurned) middle *= Vector3(-1, 1, -1);
  return " m_Centre=" + numbers(middle, ",") + " m_Size=" + numbers(box.high - box.low, ",");
}

// Writes the children of one bone and calls itself for theirs, so the objects nest like the
// skeleton. Bone 0 is the root and gets no object of its own. Positions in the mesh are relative
// to the model and become relative to the parent: a bone at height 1.5 under one at 1 is placed at
// .5.
void addBones(Text& text, const ModelMesh& mesh, int parent) {
  for (size_t i = 1; i < mesh.bones.size(); i++) {
    const ModelBone& bone = mesh.bones[i];
    if (bone.parent != parent) continue;
    text.Open("object " + bone.name);
    const std::string place = numbers(bone.position - mesh.bones[size_t(parent)].position, " ");
    text.Add("place " + place + (isPropBone(bone.name) ? " scale=0" : ""));
    addBones(text, mesh, int(i));
    text.Close();
  }
}

bool hasBone(const ModelMesh& mesh, const std::string& name) {
  return std::any_of(mesh.bones.begin(), mesh.bones.end(), [&](const ModelBone& bone) { return bone.name == name; });
}

// The components of a mark's object, by the mark's name. Other marks are empty objects that the game looks up.
struct MarkerComponent {
  std::string_view mark;
  const char* component;
  // Starts with a space, because it is appended directly to the numbers of the place line.
  const char* rotation = "";
};
constexpr MarkerComponent kMarkerComponents[] = {
    {"visit", "AIVisitMarker"},
    {"stand", "AIVisitMarker"},
    {"light", "PointLight m_Radius=3.6 m_Light=1.5,.8,.3"},
    {"torch", "PointLight m_Radius=4.6 m_Light=2.8,1.3,.25"},
    {"fire", "PointLight m_Radius=10.5 m_Light=3.6,1.75,.3"},
    {"smoke", "ParticleSystem effect=Smoke"},
    {"WakeParticlesOut", "ParticleSystem effect=Wake"},
    {"WakeParticlesHome", "ParticleSystem effect=Wake"},
    {"sign", "MeshRenderer material=Materials/CampSign quad=1.36,.46", " pitch=-76"},
    {"sign", "TavrinSign m_Colour=.3,.2,.15"}};

void addMark(Text& text, const std::string& name, Vector3 place) {
  text.Open("object " + name);
  std::string rotation;
  // Goes through the table twice, since the rotation belongs on the place line, ahead of the
  // components. A mark may have several rows, and one object then gets them all, as \"sign\" does.
  for (auto& thing : kMarkerComponents)
    if (thing.mark == name) rotation += thing.rotation;
  text.Add("place " + numbers(place, " ") + rotation);
  for (auto& thing : kMarkerComponents)
    if (thing.mark == name) text.Add(thing.component);
  text.Close();
}

void addMarks(Text& text, const ModelMesh& mesh) {
  for (auto& [name, places] : mesh.anchors) {
    if (name == "solid") continue;                // these became navigation obstacles
    // A visit mark at x = 3 becomes objects of the same name at 1.8, 2.4, 3, 3.6 and 4.2; with 0
    // the loop below runs once, at the mark itself.
    const int perSide = name == "visit" ? 2 : 0;  // five positions in a row, one for each of a crew
    for (Vector3 place : places)
      for (int i = -perSide; i <= perSide; i++) addMark(text, name, place + Vector3(float(i) * .6f, 0, 0));
  }
}

}  // namespace

std::string writeTemplate(const ModelVariant& variant, const ModelMesh& mesh) {
  // Only the presence of a key counts here, not its value.
  const auto has = [&](const char* key) { return variant.model->Find(key) != nullptr; };
  const bool isTurned = !has("straight"),
             isCharacter = !variant.templates.empty() && variant.templates[0].find("Character") != std::string::npos;
  Text text;
  text.Open("object " + variant.name);
  if (!isCharacter && !has("untouched")) {
    if (const ObstacleBox touched = findTapBounds(mesh); !touched.IsEmpty())
      text.Add("ModelCollider" + boxFields(touched, isTurned));
    if (!has("passable"))
      for (auto& box : findObstacleBoxes(mesh)) text.Add("NavObstacle" + boxFields(box, isTurned));
  }
  // A machine needs the key, a bone besides the root and the whole state; a character is animated
  // regardless.
  const bool isAnimated =
      isCharacter || (has("turns") && mesh.bones.size() > 1 && variant.options.state == VariantOptions::eWhole);
  // The name of the model, not of the variant, so that its variants share their clips.
  const std::string& name = variant.model->arguments[0];
  if (isAnimated)
    text.Add("AnimationClips clips=Clips/" + (isCharacter ? name + " play=idle" : "Machines play=" + name));
  if (isCharacter) text.Add("SkinnedCharacterAnimation clips=Clips/" + name);
  // From here on, lines land in the turned child, so whatever must stay unturned has to be added
  // before.
  if (isTurned) {
    text.Open("object Body");
    text.Add("place 0 0 0 yaw=180");
  }
  std::string renderer = "ModelRenderer model=Models/" + variant.name + " material=BuildingMaterials/Mat_BuildSummer";
  // Machines with moving parts are still static, because they do not leave their position.
  if (isCharacter || has("sails"))
    renderer += " m_IsStatic=0";
  else if (!has("wild") && !has("untouched"))
    renderer += " m_GroundMark=2";  // the ground around it is worn to earth
  text.Add(renderer);
  if (mesh.bones.size() > 1) text.Add("BonePose");
  if (hasBone(mesh, "HourHand")) text.Add("ClockHands m_HourHand=HourHand m_MinuteHand=MinuteHand");
  if (mesh.anchors.contains("smoke")) text.Add("ParticleSystemOffScreenOpt");
  addBones(text, mesh, 0);
  addMarks(text, mesh);
  if (isTurned) text.Close();
  text.Close();
  return text.Take();
}
