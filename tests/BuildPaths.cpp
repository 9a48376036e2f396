/*
 * Hands out four path macros from the build as strings.
 */
#include "BuildPaths.h"

std::string dataFolder() { return TAVRIN_DATA; }
std::string sourceFolder() { return TAVRIN_SOURCE; }
std::string programPath() { return TAVRIN_PROGRAM; }
std::string demoPath() { return TAVRIN_DEMO; }
