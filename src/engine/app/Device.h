#pragma once
#include <string>

// Platform services: system information, folders, the browser and quitting.
class Device {
 public:
  static std::string GetModel();
  static std::string GetLanguage();  // two letters, "en" when unknown
  static int GetMemoryMegabytes();
  static bool HasNetwork();
  // Sets the allowed screen orientations, from "LandscapeLeft LandscapeRight Portrait PortraitUpsideDown".
  static void AllowOrientations(const std::string& names);
  // The smallest width / height that the interface can cope with; a narrower window gets bars above and below.
  static void SetNarrowestAspect(float aspect);
  static float GetNarrowestAspect();
  // Runs the next step at once instead of at its scheduled time. Speeds up loading that is spread over many steps.
  static void HurryNextStep();
  static bool TakeHurry();                // for the game loop
  static std::string GetProgramFolder();  // the executable's folder, without a trailing slash
  // The save folder, without a trailing slash. It is created on first use.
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
