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
  // The smallest aspect ratio (width / height) that the interface supports. A narrower window is letterboxed.
  static void SetNarrowestAspect(float aspect);
  static float GetNarrowestAspect();
  // Runs the next step at once instead of at its scheduled time. Speeds up loading that is spread over many steps.
  static void RequestImmediateStep();
  static bool TakeImmediateStepRequest();  // for the game loop
  static std::string GetProgramFolder();   // the executable's folder, without a trailing slash
  // The save folder, without a trailing slash. It is created on first use.
  static const std::string& GetSaveFolder();
  static void SetSaveFolder(std::string folder);
  // Locks the save folder for this process, and makes it again if it has disappeared. Call this before each save.
  // Returns false if another running game has locked it.
  static bool ClaimSaveFolder();
  static void ReleaseSaveFolder();
  // Opens an http or https address in the browser. Without a display it is only recorded for GetLastOpenedAddress.
  static bool OpenAddress(const std::string& address);
  static const std::string& GetLastOpenedAddress();
  // Ends the program after this frame.
  static void Quit();
  static bool IsQuitting();
  // Makes the program show this reason to the player and exit with status 1 when it ends. An empty reason cancels that.
  static void SetFailure(std::string reason);
  static const std::string& GetFailure();
  // Ends the program after this frame with a failure. If it is called again, the first reason is kept.
  static void Abort(std::string reason);
  // The same for an incomplete installation. `file` is a path in the data folder.
  static void AbortWithoutData(const std::string& file);
};
