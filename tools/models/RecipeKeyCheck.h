#pragma once

class Recipes;

// Throws SourceError for the first key that nothing reads, such as a misspelt one. It checks all lines, including those
// that no compiled variant uses. Shapes allow the keys that they list. Models and calls of a definition may also set
// any variable that the lines below them use.
void checkKeys(const Recipes& recipes);
