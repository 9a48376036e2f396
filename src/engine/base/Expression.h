#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Evaluates the arithmetic expressions in source files. They contain no spaces and consist of numbers, + - * / ( ),
// variables, min(a,b), max(a,b) and functions supplied by the caller, such as rnd(a,b) in model recipes.

// Returns a variable's value, or nothing for an unknown name.
using NameValue = std::function<std::optional<double>(std::string_view name)>;
// Returns a function's result, or nothing for an unknown name or a wrong argument count.
using FunctionValue = std::function<std::optional<double>(std::string_view name, const std::vector<double>& arguments)>;

// Returns nothing if the text is not a valid expression.
std::optional<double> evaluateExpression(std::string_view text, const NameValue& names,
                                         const FunctionValue& functions = {});
