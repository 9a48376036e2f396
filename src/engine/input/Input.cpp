#include "engine/input/Input.h"

#include <algorithm>
#include <array>
#include <map>
#include <utility>

#include "engine/base/Clock.h"
#include "engine/input/FlickMeter.h"

namespace {

// The device numbers of the fingers that the mouse simulates.
constexpr int64_t kMouse = -1, kMirrored = -2;

struct Event {
  enum Kind { eTouch, eMouseMove, eMouseButton, eWheel, eKey, eText, eCancelTouches } kind;
  int64_t device = 0;  // the finger's device number, or the mouse button
  FingerTouch::Phase phase = FingerTouch::eBegan;
  Vector2 position{0};  // for eWheel, y holds the notches
  bool down = false;
  std::string text = {};
  Vector2 flick{0};  // of a finger that lifts

  bool IsGesture() const { return kind <= eMouseButton; }  // of a finger or the mouse
  bool IsMove() const { return kind == eMouseMove || (kind == eTouch && phase == FingerTouch::eMoved); }
};

struct Button {
  bool isDown = false;                         // the physical state
  bool isHeld = false;                         // as the game sees it
  bool isPressed = false, isReleased = false;  // in this frame

  void Press(bool down) {
    if (down && !isHeld) isPressed = isHeld = true;
    if (!down && isHeld) isReleased = true, isHeld = false;
  }
  // A press and release within one frame still counts as held for it.
  bool IsHeld() const { return isHeld || isPressed; }
};

struct InputState {
  Vector2 screen{1280, 720}, mouse{640, 360};
  std::vector<Event> events;  // not processed yet
  std::vector<FingerTouch> touches;
  std::vector<int64_t> devices;          // the device number of each touch
  std::map<int64_t, FlickMeter> meters;  // by device number; they follow the events as these arrive
  double lastReading = 0;                // the real time at which events were last read
  int framesLeft = 1;                    // until the next reading, with the current frame
  std::map<std::string, Button, std::less<>> keys;
  std::array<Button, 8> buttons;
  bool hasMouseMoved = false;  // in this frame
  bool isDragging = false;     // a finger or mouse button that is down has moved
  float wheel = 0;
  Input::TextEntry entry;
};
InputState& inputState() {
  static InputState state;
  return state;
}

FingerTouch* findTouch(int64_t device) {
  InputState& s = inputState();
  const auto found = std::find(s.devices.begin(), s.devices.end(), device);
  return found == s.devices.end() ? nullptr : &s.touches[size_t(found - s.devices.begin())];
}

bool hasEnded(const FingerTouch& touch) {
  return touch.phase == FingerTouch::eEnded || touch.phase == FingerTouch::eCancelled;
}

bool isAnythingDown() {
  const InputState& s = inputState();
  return !s.touches.empty() || std::ranges::any_of(s.buttons, &Button::isHeld);
}

int lowestFreeFinger() {
  const auto& touches = inputState().touches;
  for (int finger = 0;; finger++)
    if (std::none_of(touches.begin(), touches.end(), [&](const FingerTouch& t) { return t.finger == finger; }))
      return finger;
}

float secondsSinceReading() { return std::max(float(Clock::GetRealTime() - inputState().lastReading), Clock::kStep); }

void endReading() {
  InputState& s = inputState();
  const float seconds = secondsSinceReading();
  for (auto& [device, meter] : s.meters) meter.EndReading(seconds);
  s.lastReading = Clock::GetRealTime();
}

// These handlers return false when an event needs a frame of its own; it and all later events then wait for the next
// frame. A press, a movement and a lift do, so that a drag counts from its first position to its last.

bool handleTouch(int64_t device, FingerTouch::Phase phase, Vector2 position, Vector2 flick = Vector2(0)) {
  InputState& s = inputState();
  FingerTouch* touch = findTouch(device);
  if (phase == FingerTouch::eBegan) {
    // The number of a finger that was lifted in this frame becomes free in the next frame.
    if (std::any_of(s.touches.begin(), s.touches.end(), hasEnded)) return false;
    if (touch) {  // its release event was lost
      handleTouch(device, FingerTouch::eEnded, touch->position);
      return false;
    }
    s.touches.push_back({lowestFreeFinger(), phase, position});
    s.devices.push_back(device);
    return true;
  }
  if (!touch || hasEnded(*touch)) return true;
  if (phase == FingerTouch::eMoved && position == touch->position) return true;
  if (touch->phase != FingerTouch::eStationary && touch->phase != phase) return false;
  touch->phase = phase;
  touch->position = position;
  touch->flick = flick;
  return true;
}

// A finger that rests on the screen must not turn the mouse into the second finger of a gesture. On X11, such a finger
// also sends no more events once a mouse button has been pressed, not even when it lifts.
bool cancelFingers() {
  InputState& s = inputState();
  bool isAnyDown = false;
  for (size_t i = 0; i < s.touches.size(); i++) {
    if (s.devices[i] == kMouse || s.devices[i] == kMirrored || hasEnded(s.touches[i])) continue;
    s.touches[i].phase = FingerTouch::eCancelled;
    isAnyDown = true;
  }
  return isAnyDown;
}

void dropTouches() {
  InputState& s = inputState();
  s.touches.clear();
  s.devices.clear();
  s.buttons = {};
  s.isDragging = false;
}

// Handles a key press while the text entry is open.
void editText(std::string_view key) {
  Input::TextEntry& entry = inputState().entry;
  if (key == "Escape" || key == "Return") {
    entry.isOpen = false;
    entry.isConfirmed = key == "Return";
  } else if (key == "Backspace") {
    while (!entry.text.empty() && (uint8_t(entry.text.back()) & 0xC0) == 0x80) entry.text.pop_back();
    if (!entry.text.empty()) entry.text.pop_back();
  }
}

void handleKey(const std::string& name, bool down) {
  InputState& s = inputState();
  Button& key = s.keys[name];
  const bool repeats = down && key.isDown;
  key.isDown = down;
  if (down && s.entry.isOpen) {
    if (!repeats || name == "Backspace") editText(name);
  } else if (!repeats) {
    key.Press(down);
  }
}

void handleText(std::string_view text) {
  Input::TextEntry& entry = inputState().entry;
  if (!entry.isOpen) return;
  for (const char c : text)
    if (uint8_t(c) >= ' ' && c != 0x7F) entry.text += c;
}

bool handle(const Event& event) {
  InputState& s = inputState();
  switch (event.kind) {
    case Event::eTouch:
      return handleTouch(event.device, event.phase, event.position, event.flick);
    case Event::eMouseMove:
      if (event.position == s.mouse) break;
      if (std::ranges::any_of(s.buttons, &Button::isPressed)) return false;
      handleTouch(kMouse, FingerTouch::eMoved, event.position);
      s.mouse = event.position;
      s.hasMouseMoved = true;
      break;
    case Event::eMouseButton:
      if (!event.down && s.hasMouseMoved) return false;
      if (event.down && cancelFingers()) return false;
      if (event.device == 0 && !handleTouch(kMouse, event.phase, s.mouse, event.flick)) return false;
      s.buttons[size_t(event.device)].Press(event.down);
      break;
    case Event::eWheel:
      s.wheel += event.position.y;
      break;
    case Event::eKey:
      if (event.down && s.keys[event.text].isReleased) return false;  // two presses count as two
      handleKey(event.text, event.down);
      break;
    case Event::eText:
      handleText(event.text);
      break;
    case Event::eCancelTouches: {
      const bool wasTouched = !s.touches.empty();
      if (std::ranges::none_of(s.touches, hasEnded)) dropTouches();
      return !wasTouched;  // a press in the same frame would look as if the old touch went on
    }
  }
  return true;
}

// Keeps the second finger opposite the mouse while its button and Ctrl are down.
void mirrorMouse() {
  InputState& s = inputState();
  const FingerTouch* mouse = findTouch(kMouse);
  const Vector2 opposite = s.screen - s.mouse;
  const bool isWanted = mouse && !hasEnded(*mouse) && Input::IsKeyHeld("Ctrl");
  if (!isWanted)
    handleTouch(kMirrored, FingerTouch::eEnded, opposite);
  else if (findTouch(kMirrored))
    handleTouch(kMirrored, FingerTouch::eMoved, opposite);
  else
    handleTouch(kMirrored, FingerTouch::eBegan, opposite);
}

bool isPartOfDrag(const Event& event) {
  const InputState& s = inputState();
  if (event.kind == Event::eMouseMove && event.position == s.mouse) return false;
  return event.IsGesture() && (s.isDragging || (event.IsMove() && isAnythingDown()));
}

// Returns how many events of a drag to handle in this frame, so that all are handled by the last frame that is left.
// Each press and lift needs a frame of its own. If there are fewer events than frames, the frames without events come
// first: a finger that rested before it lifted then rests here, too, and flings nothing.
int countDueDragEvents(int framesLeft) {
  const auto& events = inputState().events;
  const auto gestures = std::ranges::count_if(events, &Event::IsGesture);
  const auto moves = std::ranges::count_if(events, &Event::IsMove);
  return int(gestures / std::max<std::ptrdiff_t>(framesLeft - (gestures - moves), 1));
}

void beginFrame(Button& button) { button.isPressed = button.isReleased = false; }

}  // namespace

const std::vector<FingerTouch>& Input::GetTouches() { return inputState().touches; }

void Input::CancelTouches() { inputState().events.push_back({.kind = Event::eCancelTouches}); }

void Input::ClearTouches() {
  dropTouches();
  std::erase_if(inputState().events, [](const Event& event) { return event.IsGesture(); });
}

Vector2 Input::GetMousePosition() { return inputState().mouse; }
float Input::GetWheel() { return inputState().wheel; }

static Button findMouseButton(int button) {
  const auto& buttons = inputState().buttons;
  return size_t(button) < buttons.size() ? buttons[size_t(button)] : Button();
}
bool Input::IsMouseDown(int button) { return findMouseButton(button).IsHeld(); }
bool Input::WasMousePressed(int button) { return findMouseButton(button).isPressed; }

static Button findKey(std::string_view name) {
  const auto& keys = inputState().keys;
  const auto found = keys.find(name);
  return found == keys.end() ? Button() : found->second;
}
bool Input::IsKeyHeld(std::string_view key) { return findKey(key).IsHeld(); }
bool Input::WasKeyPressed(std::string_view key) { return findKey(key).isPressed; }
bool Input::WasKeyReleased(std::string_view key) { return findKey(key).isReleased; }

void Input::OpenTextEntry(std::string text) { inputState().entry = {std::move(text), true, false}; }
const Input::TextEntry& Input::GetTextEntry() { return inputState().entry; }
void Input::SetTextEntry(std::string text) { inputState().entry.text = std::move(text); }
void Input::CloseTextEntry() { inputState().entry.isOpen = false; }

void Input::SetScreen(int width, int height) {
  InputState& s = inputState();
  s.screen = {width, height};
  s.mouse = s.screen / 2.f;
}

void Input::Touch(int64_t device, FingerTouch::Phase phase, Vector2 position) {
  InputState& s = inputState();
  FlickMeter& meter = s.meters[device];
  meter.Move(position);
  if (phase == FingerTouch::eBegan) meter.Press();
  const bool isLast = phase == FingerTouch::eEnded || phase == FingerTouch::eCancelled;
  const Vector2 flick = isLast ? meter.Lift(secondsSinceReading()) : Vector2(0);
  if (isLast) s.meters.erase(device);
  s.events.push_back({.kind = Event::eTouch, .device = device, .phase = phase, .position = position, .flick = flick});
}

void Input::MoveMouse(Vector2 position) {
  const Vector2 held = glm::clamp(position, Vector2(0), inputState().screen - 1.f);
  inputState().meters[kMouse].Move(held);
  inputState().events.push_back({Event::eMouseMove, 0, FingerTouch::eMoved, held});
}

void Input::PressMouse(int button, bool down) {
  InputState& s = inputState();
  if (size_t(button) >= s.buttons.size()) return;
  FlickMeter& meter = s.meters[kMouse];
  if (button == 0 && down) meter.Press();
  s.events.push_back({.kind = Event::eMouseButton,
                      .device = button,
                      .phase = down ? FingerTouch::eBegan : FingerTouch::eEnded,
                      .down = down,
                      .flick = meter.Lift(secondsSinceReading())});
}

void Input::TurnWheel(float notches) {
  inputState().events.push_back({.kind = Event::eWheel, .position = {0, notches}});
}

void Input::PressKey(std::string_view key, bool down) {
  inputState().events.push_back({.kind = Event::eKey, .down = down, .text = std::string(key)});
}

void Input::TypeText(std::string_view text) {
  inputState().events.push_back({.kind = Event::eText, .text = std::string(text)});
}

void Input::BeginFrame(int framesLeft) {
  InputState& s = inputState();
  if (std::exchange(s.framesLeft, framesLeft) <= 1) endReading();
  for (size_t i = s.touches.size(); i-- > 0;) {
    if (!hasEnded(s.touches[i])) {
      s.touches[i].phase = FingerTouch::eStationary;
      continue;
    }
    s.touches.erase(s.touches.begin() + ptrdiff_t(i));
    s.devices.erase(s.devices.begin() + ptrdiff_t(i));
  }
  for (auto& [name, key] : s.keys) beginFrame(key);
  for (Button& button : s.buttons) beginFrame(button);
  s.wheel = 0;
  s.hasMouseMoved = false;
  s.isDragging &= isAnythingDown();

  // A drag must keep its speed. Everything else takes effect as soon as possible.
  int due = countDueDragEvents(framesLeft);
  const auto waiting = std::ranges::find_if_not(s.events, [&](const Event& event) {
    if (!isPartOfDrag(event)) return handle(event);
    s.isDragging = true;
    return due-- > 0 && handle(event);
  });
  s.events.erase(s.events.begin(), waiting);
  mirrorMouse();
}
