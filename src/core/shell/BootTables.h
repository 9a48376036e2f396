#pragma once
#include <span>

// The steps that load the data tables at boot. Later tables look things up in earlier ones, so the order matters.
using TableLoadStep = void (*)();
std::span<const TableLoadStep> getTableLoadSteps();
