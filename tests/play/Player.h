#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/app/Window.h"
#include "play/Screen.h"
#include "play/TouchFixture.h"
#include "screens/Pages.h"

class Building;

// The window in which a test takes screenshots. It outlives the game.
class PlayerWindow {
 protected:
  ~PlayerWindow() { Drawing::SetGraphics(nullptr); }
  Window m_window;
};

// Plays the whole game with touches and keys, and reads the screen. Every test starts on the HUD of a new village whose
// lessons are over.
//
// Three environment variables let a developer look at a test:
//   TAVRIN_SHOTS=DIR   Screenshot() saves frames there; without it nothing is drawn
//   TAVRIN_SIZE=WxH    the size of the screen, 1280x720 unless set
//   TAVRIN_LANGUAGE=de the device's language; tests that compare English texts then fail, but still take their
//   screenshots
class Player : protected PlayerWindow, public TouchFixture {
 protected:
  void SetUp() override;
  void OpenScreen();  // the first part of SetUp, for tests that start the game in another way
  // Replaces the village by a prepared one: "EarlyGame", "MidGame" or "LateGame".
  void LoadVillage(const std::string& name);
  // Waits for the load screen to go, and closes the popups with which the game greets a player.
  void Settle();

  // ---- acting; each fails the test when its target is not on the screen within two seconds ----
  void Press(int code);               // the button that raises this menu event
  void Press(std::string_view name);  // the centre of this entity
  void DragEntity(std::string_view from, std::string_view to);
  void PressBack() { PressKey("Escape"); }
  // Moves the camera to the first building of that kind, or to this one, and taps it.
  Ref<Building> TapBuilding(std::string_view databaseId);
  void TapBuilding(const Ref<Building>& building);

  // ---- waiting; false when it does not happen in time ----
  [[nodiscard]] bool WaitUntil(const std::function<bool()>& condition, double seconds = 5);
  // Until it is there and has finished its animation.
  [[nodiscard]] testing::AssertionResult WaitForPage(std::string_view page);
  [[nodiscard]] testing::AssertionResult WaitForPopup(std::string_view popup);

  void Screenshot(const std::string& name);  // as DIR/NAME.png

 private:
  std::optional<Vector2> Await(const std::function<std::optional<Vector2>()>& find, const std::string& what);
};
