#pragma once
#include "engine/objects/ComponentTypes.h"

// Opens the developer menu on F1, or when one finger holds a screen corner while another taps a second corner. A scene
// without this component has no developer menu.
class DeveloperMenu : public Component {
 public:
  void OnStep() override;
  void OnGui() override;
};
