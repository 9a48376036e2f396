#pragma once
#include <string>
#include <vector>

class SVGText;

// What is wrong with a text as it is laid out now, or "": it leaves its box, is broken within a word, is squeezed
// beyond reading, or shows a phrase tag or a "{0}".
std::string findFault(SVGText& text);

// The faults of all texts that the current page and its popup draw, each with the text's name and words.
std::vector<std::string> findTextFaults();
