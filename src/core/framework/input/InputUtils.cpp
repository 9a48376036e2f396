#include "core/framework/input/InputUtils.h"

#include <algorithm>

#include "core/framework/debug/DebugMenu.h"
#include "engine/input/Input.h"

// The engine numbers fingers from the lowest free number, which is also the index of the slot. If slots were assigned
// in the order of arrival, the second finger could keep slot 0, the only one that buttons read.
static TouchData* findSlot(std::span<TouchData> slots, int finger) {
  return size_t(finger) < slots.size() ? &slots[size_t(finger)] : nullptr;
}

int InputUtils::PollTouchData(std::span<TouchData> tdata) {
  if (Kiv::DebugMenu::IsInstanced() && Kiv::DebugMenu::Instance().ShouldBlockInput()) {
    std::fill(tdata.begin(), tdata.end(), TouchData());
    return 0;
  }
  const auto& touches = Input::GetTouches();
  for (TouchData& slot : tdata) {
    slot.touchThisFrame = slot.releaseThisFrame = false;
    slot.flick = Vector2(0);
    // A touch may have ended between polls.
    slot.touchDown &= std::any_of(touches.begin(), touches.end(), [&](auto& t) { return t.finger == slot.fingerId; });
  }

  for (const FingerTouch& touch : touches) {
    TouchData* slot = findSlot(tdata, touch.finger);
    if (!slot) continue;
    if (touch.phase == FingerTouch::eBegan) {
      slot->fingerId = touch.finger;
      slot->touchDown = slot->touchThisFrame = true;
    } else if (touch.phase == FingerTouch::eEnded || touch.phase == FingerTouch::eCancelled) {
      // A touch that began between polls was never seen as down, so it reports no release either.
      slot->releaseThisFrame = slot->touchDown && touch.phase == FingerTouch::eEnded;
      if (slot->releaseThisFrame) slot->flick = touch.flick;
      slot->touchDown = false;
    }
    if (slot->touchDown) slot->position = Vector3(touch.position, 0);
  }
  return int(std::count_if(tdata.begin(), tdata.end(), [](auto& slot) { return slot.touchDown; }));
}
