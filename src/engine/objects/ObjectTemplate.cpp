/*
 * Turns parsed ".objects" lines into a tree of templates, and makes scene objects from that tree.
 * Reading is recursive: a nested block becomes a child template, and a component line is tried out
 * at once, so that an error can name its file and line. Making has two phases that share one list:
 * MakeTree creates the objects and lists the components it adds, then CallOnCreate announces them.
 * A "use" runs the first phase on another template and then applies its own block to the result.
 */
#include "engine/objects/ObjectTemplate.h"

#include <algorithm>
#include <cctype>

#include "engine/base/Log.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"

// ---- reading ----

ObjectTemplate ObjectTemplate::Read(std::string_view text, const std::string& file) {
  std::vector<ObjectTemplate> objects = ReadScene(text, file);
  // Text without an object gives an empty list, which is refused just like two objects.
  if (objects.size() != 1)
    throw SourceError(file, 0, "a template holds one object, not " + std::to_string(objects.size()));
  return std::move(objects.front());
}

std::vector<ObjectTemplate> ObjectTemplate::ReadScene(std::string_view text, const std::string& file) {
  std::vector<ObjectTemplate> objects;
  for (const SourceLine& line : readSourceText(text, file)) {
    // Only objects can stand at the top level, so a component or a "place" there is an error.
    if (line.word != "object" && line.word != "use")
      throw SourceError(line, "expected an object, not \"" + line.word + "\"");
    objects.push_back(ObjectTemplate(line));
  }
  return objects;
}

ObjectTemplate::ObjectTemplate(const SourceLine& source) {
  m_where.file = source.file;
  m_where.number = source.number;
  // After "use", the name stays empty unless a second word follows. MakeAlone takes an empty name
  // to mean that the instance keeps the one it has.
  if (source.word == "use") {
    m_use = source.Argument(0, "the path of a template");
    if (source.arguments.size() > 1) m_name = source.arguments[1];
  } else {
    m_name = source.Argument(0, "a name");
  }
  for (const SourceLine& line : source.body) ReadLine(line);
}

void ObjectTemplate::ReadLine(const SourceLine& line) {
  // The cast is needed because isupper is undefined for a negative char, such as a byte of a UTF-8
  // letter.
  if (std::isupper(uint8_t(line.word[0]))) {
    const auto type = ComponentTypes::Find(line.word);
    if (!type) throw SourceError(line, "there is no component \"" + line.word + "\"");
    const Part& part = m_parts.emplace_back(Part{type, line});
    part.Check();
  } else if (line.word == "object" || line.word == "use") {
    m_children.push_back(ObjectTemplate(line));
  } else if (line.word == "place") {
    ReadTransform(line);
  } else if (line.word == "tag") {
    m_tag = line.Argument(0, "a name");
  } else if (line.word == "layer") {
    m_layer = int(line.Number(0, "a number"));
  } else if (line.word == "inactive") {
    m_active = false;
  } else {
    throw SourceError(line, "unknown word \"" + line.word + "\" in an object");
  }
}

void ObjectTemplate::ReadTransform(const SourceLine& line) {
  // What the line leaves out stays unset, so that MakeAlone does not overwrite what an instance
  // got from its template. For example, "place yaw=90" sets only the rotation.
  if (!line.arguments.empty()) m_position = Vector3(line.Number(0, "x"), line.Number(1, "y"), line.Number(2, "z"));
  Vector3 angles(0);
  for (const auto& [key, value] : line.keys) {
    if (key == "scale")
      readField(value, line, m_scale.emplace(1));
    else if (key == "pitch")
      readField(value, line, angles.x);
    else if (key == "yaw")
      readField(value, line, angles.y);
    else if (key == "roll")
      readField(value, line, angles.z);
    else
      throw SourceError(line, "\"place\" has no key \"" + key + "\"");
    // Rebuilt after each angle, so that the last one includes them all; an angle that is not given
    // counts as 0. A lone scale leaves the rotation unset.
    if (key != "scale") m_rotation = fromEuler(angles);
  }
}

// ---- components ----

// Applies the values to a temporary component, so that errors are reported when the file is read.
void ObjectTemplate::Part::Check() const {
  // A type with readSource gets the whole line in Apply and may read keys of its own, so unknown
  // keys pass here and SetFields skips them.
  for (const auto& [key, value] : line.keys)
    if (!type->fields.contains(key) && !type->readSource)
      throw SourceError(line, line.word + " has no field \"" + key + "\"");
  // This component is never inserted into an object, so the functions in type->fields must work
  // without one. readSource is not tried here; its errors appear only in Apply.
  const auto trial = type->make();
  SetFields(*trial);
}

void ObjectTemplate::Part::SetFields(Component& component) const {
  for (const auto& [key, value] : line.keys)
    if (const auto field = type->fields.find(key); field != type->fields.end()) field->second(component, value, line);
}

void ObjectTemplate::Part::Apply(Component& component) const {
  if (std::find(line.arguments.begin(), line.arguments.end(), "off") != line.arguments.end())
    component.SetEnabled(false);
  SetFields(component);
  if (!type->readSource) return;
  try {
    type->readSource(component, line);
  } catch (const SourceError& error) {  // the component is kept, because other objects may refer to it
    logError(error.what());
  }
}

// ---- making ----

SceneObject& ObjectTemplate::Make(SceneObject* parent) const {
  std::vector<NewComponent> components;
  SceneObject& object = MakeTree(parent, components);
  CallOnCreate(components);
  return object;
}

SceneObject& ObjectTemplate::MakeAt(SceneObject* parent, Vector3 position, const Quaternion& rotation) const {
  std::vector<NewComponent> components;
  SceneObject& object = MakeTree(parent, components);
  // Set before CallOnCreate, so that the callbacks find the object in its final place. The
  // template's scale still applies.
  object.SetLocalPosition(position);
  object.SetLocalRotation(rotation);
  CallOnCreate(components);
  return object;
}

SceneObject& ObjectTemplate::MakeTree(SceneObject* parent, std::vector<NewComponent>& components) const {
  SceneObject& object = MakeAlone(parent, components);
  for (const ObjectTemplate& child : m_children) child.MakeTree(&object, components);
  return object;
}

SceneObject& ObjectTemplate::MakeAlone(SceneObject* parent, std::vector<NewComponent>& components) const {
  SceneObject* object = m_use.empty() ? nullptr : MakeUsed(parent, components);
  if (!object) object = &Scenes::CreateObject(m_name, parent);
  if (!m_name.empty()) object->SetName(m_name);
  if (m_tag) object->SetTag(*m_tag);
  // A used instance already has its children, so the layer must be passed down to them.
  if (m_layer) object->SetLayer(*m_layer, true);
  if (m_position) object->SetLocalPosition(*m_position);
  if (m_rotation) object->SetLocalRotation(*m_rotation);
  if (m_scale) object->SetLocalScale(*m_scale);
  if (!m_active) object->SetActive(false);

  // Only components that exist at this point can be changed. Those added by the loop lie beyond
  // this count, so two BoxCollider lines with no collider to change add two colliders.
  const size_t copied = object->GetComponents().size();
  for (const Part& part : m_parts) {
    const auto& existing = object->GetComponents();
    const auto same = std::find_if(existing.begin(), existing.begin() + ptrdiff_t(copied),
                                   [&](const auto& component) { return part.type->isOne(*component); });
    if (same != existing.begin() + ptrdiff_t(copied)) {
      part.Apply(**same);
      continue;
    }
    Component& added = object->Insert(part.type->make());
    part.Apply(added);
    // Components that were merely changed are not listed again, because MakeUsed has already
    // listed them.
    components.push_back({&added, part.type->hooks});
  }
  return *object;
}

SceneObject* ObjectTemplate::MakeUsed(SceneObject* parent, std::vector<NewComponent>& components) const {
  // The templates that are being instantiated, outermost first. Used to detect a template that contains itself.
  static std::vector<std::string> s_open;
  const auto source = Resources::LoadTemplate(m_use);
  const bool isCircle = std::find(s_open.begin(), s_open.end(), m_use) != s_open.end();
  if (!source || isCircle) {
    const std::string wrong = isCircle ? "\" is used within itself" : "\" is missing";
    logError(SourceError(m_where, "the template \"" + m_use + wrong).what());
    // On null, MakeAlone creates an ordinary object instead, so the components and children of
    // this block are still made.
    return nullptr;
  }
  s_open.push_back(m_use);
  // Makes the whole used tree in one go, even if the caller wanted a single object from MakeAlone.
  SceneObject& object = source->MakeTree(parent, components);
  s_open.pop_back();
  return &object;
}

void ObjectTemplate::CallOnCreate(const std::vector<NewComponent>& components) {
  for (const auto& [component, hooks] : components) Scenes::Created(*component, hooks);
}
