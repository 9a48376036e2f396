#pragma once
#include <string>

// The machine that the game runs on.
class Device {
 public:
  static std::string GetModel();
  static std::string GetLanguage();  // two letters, "en" when unknown
  static int GetMemoryMegabytes();
  static bool HasNetwork();
  // Which ways up the picture may turn on a device that turns: "LandscapeLeft LandscapeRight Portrait
  // PortraitUpsideDown".
  static void AllowOrientations(const std::string& names);
  // The smallest width / height that the interface can cope with; a narrower window gets bars above and below.
  static void SetNarrowestAspect(float aspect);
  static float GetNarrowestAspect();
  // While the game loads in many small steps: the next step follows at once, without waiting for its time.
  static void HurryNextStep();
  static bool TakeHurry();                // for the game loop
  static std::string GetProgramFolder();  // where the executable lies; no slash at its end
  // Where saves lie; no slash at its end. Made at first use.
  static const std::string& GetSaveFolder();
  static void SetSaveFolder(std::string folder);
  // Opens a web address (http, https) in the browser, never through a shell. Without a window it is only remembered.
  static bool OpenAddress(const std::string& address);
  static const std::string& GetLastOpenedAddress();
  // Asks the program to end in an orderly way after this frame.
  static void Quit();
  static bool IsQuitting();
  // The program will end with a failure and tell the player this reason, unless it is cleared with "" before that.
  static void SetFailure(std::string reason);
  static const std::string& GetFailure();
  // Ends the program after this frame with a failure. The first reason counts.
  static void Abort(std::string reason);
};
