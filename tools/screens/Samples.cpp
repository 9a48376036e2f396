/*
 * Writes an XML file that holds, screen by screen, the sample of each text entity and whether that
 * text is marked to fit.
 */
#include "Samples.h"

#include <fstream>

#include "MenuLists.h"

namespace screens {
namespace {

void writeTexts(const std::vector<Entity>& entities, std::ostream& out) {
  for (auto& entity : entities) {
    if (entity.kind == Kind::Text)
      out << "    <text sample=" << quoted(entity.sample) << (entity.fit ? " fit=\"1\"" : "") << "/>\n";
    // Goes into the children of every kind, so texts below groups, images or other texts are
    // included.
    writeTexts(entity.children, out);
  }
}

}  // namespace

void writeSamples(const std::vector<Screen>& screens, const std::string& path) {
  std::ofstream out(path);
  out << "<samples>\n";
  for (auto& screen : screens) {
    out << "  <screen name=" << quoted(screen.name) << ">\n";
    writeTexts(screen.entities, out);
    out << "  </screen>\n";
  }
  out << "</samples>\n";
}

}  // namespace screens
