#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Values in sources are sums without blanks: numbers, + - * / ( ), names, min(a,b), max(a,b) and the functions that the
// kind of source adds, such as rnd(a,b) in model recipes.

// Says what a name stands for; nothing for a name it does not know.
using NameValue = std::function<std::optional<double>(std::string_view name)>;
// The result of a further function; nothing for one it does not know or for the wrong number of arguments.
using FunctionValue = std::function<std::optional<double>(std::string_view name, const std::vector<double>& arguments)>;

// The value of a sum, or nothing when the text is none: a word, an unknown name, a missing bracket.
std::optional<double> evaluateExpression(std::string_view text, const NameValue& names, const FunctionValue& functions = {});
