#pragma once
#include <functional>
#include <string>
#include <vector>

#include "core/framework/Singleton.h"

// The runtime permissions that the boot asks for. A desktop grants all of them at once.
class AndroidPermissions : public Singleton<AndroidPermissions> {
 public:
  using Texts = std::vector<std::string>;

  void RequestPermissions(const Texts& /*permissions*/, const Texts& /*explanations*/) {}
  void RequestPermissionsWithSettings(const Texts& /*permissions*/, const Texts& /*explanations*/) {}
  void RequestPermissionDirectlyFromUser(const std::string& /*permission*/) {}
  void RunOnUIThread(const std::function<void()>& /*task*/) {}

  bool HasProcessedAllRequests() const { return true; }
  bool HasShownExplanation() const { return true; }
  bool CheckPermissions(const Texts& /*permissions*/) const { return true; }

  // The platform's handles, which a desktop does not have.
  void* GetClass() const { return nullptr; }
  void* GetContext() const { return nullptr; }

 private:
  friend Singleton;
  AndroidPermissions() = default;
};
