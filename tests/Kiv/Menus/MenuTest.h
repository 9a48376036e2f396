#pragma once
#include <string>

#include "DataFolder.h"
#include "Kiv/Menus/MenuClasses.h"
#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuLayerMessageBox.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/Menus/Menus.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"
#include "engine/input/Input.h"

// A test with menus of its own. Scenes are as large as the screen, 200 x 100, with their origin in the middle.
class MenuTest : public DataFolderTest {
 protected:
  MenuTest() {
    Clock::SetManual(true);  // the speed of a flick is measured in real time
    Drawing::SetSize(200, 100);
    Input::SetScreen(200, 100);
    addMenuClasses();
  }

  void WriteScene(const std::string& name, const std::string& content) {
    Write("AssetManager/SVG/" + name + ".uit", "<uit width='200' height='100'>" + content + "</uit>");
  }
  void WriteList(const std::string& name, const std::string& content) {
    Write("UI/" + name + ".xml", "<menulist>" + content + "</menulist>");
  }
  void Boot() { m_menus.BootStrapInit("UI/Boot.xml"); }

  void Step(int steps = 1) {
    for (; steps > 0; steps--) {
      Clock::BeginStep(Clock::kStep);
      Input::BeginFrame();
      Scenes::Step();
      Scenes::EndFrame();
    }
  }
  // Positions are in the scene's units.
  void Touch(FingerTouch::Phase phase, Vector2 position) {
    Input::Touch(1, phase, {position.x + 100, 50 - position.y});
    Step();
  }
  void Tap(Vector2 position) {
    Touch(FingerTouch::eBegan, position);
    Touch(FingerTouch::eEnded, position);
  }
  int TakeEvent() {
    const int event = m_menus.GetMenuVars().MenuEvent();
    m_menus.GetMenuVars().SetMenuEvent(0);
    return event;
  }
  MenuLayer& Layer(const std::string& name) { return *m_menus.GetMenuLayer(name); }

  MenuRoot& m_menus = Scenes::CreateObject("Interface").AddComponent<MenuRoot>();
};
