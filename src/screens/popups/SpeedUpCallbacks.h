#pragma once
#include <functional>

// What every timed task hands to the speed-up popup and the task menu.
using SpeedUpConfirmDelegate = std::function<void()>;        // finishes the task, after the player has paid
using SpeedUpActionTimeLeftDelegate = std::function<int()>;  // seconds
