#pragma once
#include <span>

// The steps that load the data tables at boot, one per frame. Their order matters, as later tables read earlier ones.
using TableLoadStep = void (*)();
std::span<const TableLoadStep> getTableLoadSteps();
