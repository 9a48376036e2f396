#pragma once
#include <string>

// Absolute paths of this build, for tests and benchmarks. They are compiled into one file only, so that all other
// object files can be shared between checkouts by the compiler cache.
std::string dataFolder();    // the compiled content
std::string sourceFolder();  // the root of the repository
std::string programPath();   // the game's executable
std::string demoPath();      // the engine demo's executable
