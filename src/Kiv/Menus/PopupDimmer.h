#pragma once

// The opacity of a layer that fades out while a popup shows on its page, and fades back in afterwards. Each fade starts
// from the far end, whatever the opacity was before.
class PopupDimmer {
 public:
  // A layer that is entered without a popup is opaque from its first frame.
  void OnEnterPage();

  // Returns the opacity for this frame, from 0 to 1.
  float Step(float delta);

 private:
  float m_PopupShownTime = 0, m_PopupHiddenTime = 0;  // seconds; one of them is always 0
};
