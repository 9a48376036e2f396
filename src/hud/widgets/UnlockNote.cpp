/*
 * Fills in and colours the note, which stays visible for a level of 0 or less, whatever level the
 * player has reached.
 */
#include "hud/widgets/UnlockNote.h"

#include <string>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/config/GameConfig.h"
#include "economy/Economy.h"

void showUnlockLevel(SVGText& note, int level) {
  note.SetVisible(level <= 0 || Economy::Instance().XpLevelTruncated() < level);
  note.SetText(phraseWith("ResourceSourceLevelUp", {level > 0 ? std::to_string(level) : "?"}));
  note.SetFillColour(GameConfig::COLOR_WARNING);
}
