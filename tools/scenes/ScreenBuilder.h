#pragma once
#include <map>
#include <string>
#include <vector>

#include "Pictures.h"
#include "Scope.h"
#include "Screen.h"
#include "SequencePlans.h"

namespace screens {

// Builds screens from their sources. The shared file comes first: it holds colours, text styles and widgets (`def`).
class ScreenBuilder {
 public:
  explicit ScreenBuilder(Pictures& pictures) : m_pictures(pictures) {}

  void ReadShared(const std::string& path);
  // All screens of a file. Throws SourceError.
  std::vector<Screen> Build(const std::string& path);

 private:
  struct TextStyle {
    std::string font;
    float size;
    Tint fill, outline;
  };
  struct Arguments;
  struct Shape;
  using Widgets = std::map<std::string, SourceLine>;
  static const std::map<std::string, Shape> s_shapes;

  void Declare(const SourceLine& line, Widgets& widgets);
  Screen BuildScreen(const SourceLine& line);

  // Lines in braces, one line with all its copies, one of these.
  void Expand(const std::vector<SourceLine>& lines, Scope& scope, std::vector<Entity>& out);
  void AddCopies(const SourceLine& line, Scope& scope, std::vector<Entity>& out);
  void AddOne(const SourceLine& line, Scope& scope, std::vector<Entity>& out, float dx, float dy);

  void FillShape(const SourceLine& line, const Shape& shape, Scope& scope, Entity& entity);
  void FillPicture(const SourceLine& line, const Scope& scope, const std::string& name, Entity& entity);
  void FillText(const SourceLine& line, const Scope& scope, const Arguments& arguments, Entity& entity);
  void FillWidget(const SourceLine& def, const SourceLine& call, Scope& scope, Entity& group);
  void FillCommon(const SourceLine& line, const Scope& scope, Entity& entity);

  Arguments Read(const SourceLine& line, const Scope& scope) const;
  Tint FindColour(const SourceLine& line, const std::string& name) const;

  Pictures& m_pictures;
  std::map<std::string, Tint> m_colours;
  std::map<std::string, TextStyle> m_styles;
  std::map<std::string, std::string> m_phraseSets;  // tags with commas between
  Widgets m_shared, m_own;                          // of all screens, and of the file being read
  SequencePlans m_sequences;
};

}  // namespace screens
