#include "core/framework/debug/Debug.h"

#include "engine/base/Log.h"
#include "engine/base/Numbers.h"

void Kiv::Debug::Write(bool isError, std::string_view text) { isError ? logError(text) : logInfo(text); }
void Kiv::Debug::AppendNumber(std::string& text, double number) { appendNumber(text, number); }
