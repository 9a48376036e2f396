#pragma once

class Recipes;

// Looks at every line of every recipe, whether a look needs it or not, and throws a SourceError for the first key that
// nothing would ever read. Shapes have the keys that they list; a model or a call of a definition may also set any name
// that the lines below it use.
void checkKeys(const Recipes& recipes);
