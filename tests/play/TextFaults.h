#pragma once
#include <string>
#include <vector>

class SVGText;

// Describes the fault of a text in its current layout, or returns "". A text is faulty when it exceeds its box, is
// broken within a word, is compressed beyond legibility, or shows a phrase tag or a placeholder such as "{0}".
std::string findFault(SVGText& text);

// The faults of all texts that the current page and its popup draw, each with the text's entity name and content.
std::vector<std::string> findTextFaults();
