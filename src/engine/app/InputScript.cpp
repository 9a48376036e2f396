#include "engine/app/InputScript.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Numbers.h"
#include "engine/base/SourceLines.h"

void InputScript::Read(const std::string& path) {
  for (const SourceLine& line : readSourceFile(path)) {
    Event event{};
    if (!readNumber(line.word, event.frame) || event.frame < 1)
      throw SourceError(line, "expected a frame number, not \"" + line.word + "\"");

    const std::string& kind = line.Argument(0, "touch, wheel, key, text or clock");
    if (kind == "touch") {
      event.kind = Event::eTouch;
      event.finger = int(line.Number(1, "its finger"));
      const std::string& phase = line.Argument(2, "began, moved or ended");
      if (phase == "began")
        event.phase = FingerTouch::eBegan;
      else if (phase == "moved")
        event.phase = FingerTouch::eMoved;
      else if (phase == "ended")
        event.phase = FingerTouch::eEnded;
      else
        throw SourceError(line, "expected began, moved or ended, not \"" + phase + "\"");
      event.position = {line.Number(3, "x"), line.Number(4, "y")};
    } else if (kind == "wheel") {
      event.kind = Event::eWheel;
      event.notches = line.Number(1, "its notches");
      event.position = {line.Number(2, "x"), line.Number(3, "y")};
    } else if (kind == "key" || kind == "text") {
      event.kind = kind == "key" ? Event::eKey : Event::eText;
      event.text = line.Argument(1, kind == "key" ? "the name of the key" : "the text");
      for (size_t i = 2; i < line.arguments.size(); i++) event.text += " " + line.arguments[i];
    } else if (kind == "clock") {
      event.kind = Event::eClock;
      event.seconds = line.Number(1, "the seconds");
    } else {
      throw SourceError(line, "unknown event \"" + kind + "\"");
    }
    m_events.push_back(std::move(event));
  }
  std::stable_sort(m_events.begin(), m_events.end(), [](const Event& a, const Event& b) { return a.frame < b.frame; });
}

void InputScript::Play(int64_t frame) {
  for (; m_next < m_events.size() && m_events[m_next].frame <= frame; m_next++) {
    const Event& event = m_events[m_next];
    switch (event.kind) {
      case Event::eTouch:
        Input::Touch(event.finger, event.phase, event.position);
        break;
      case Event::eWheel:
        Input::MoveMouse(event.position);
        Input::TurnWheel(event.notches);
        break;
      case Event::eText:
        Input::TypeText(event.text);
        break;
      case Event::eClock:
        Clock::SetDate(Clock::GetDate() + event.seconds);
        break;
      case Event::eKey:
        Input::PressKey(event.text, true);
        Input::PressKey(event.text, false);
        break;
    }
  }
}
