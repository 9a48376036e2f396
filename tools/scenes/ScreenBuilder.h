#pragma once
#include <map>
#include <string>
#include <vector>

#include "ImageSizes.h"
#include "Screen.h"
#include "SequenceBuilder.h"
#include "VariableScope.h"

namespace screens {

// Builds screens from their sources. Read the shared file first: it defines colours, text styles and widgets (`def`).
class ScreenBuilder {
 public:
  explicit ScreenBuilder(ImageSizes& imageSizes) : m_imageSizes(imageSizes) {}

  void ReadShared(const std::string& path);
  // Returns all screens of a file. Throws SourceError.
  std::vector<Screen> Build(const std::string& path);

 private:
  struct TextStyle {
    std::string font;
    float size;
    ColourBytes fill, outline;
  };
  struct Arguments;
  struct Syntax;
  using Widgets = std::map<std::string, SourceLine>;
  static const std::map<std::string, Syntax> s_syntax;

  void Declare(const SourceLine& line, Widgets& widgets);
  Screen BuildScreen(const SourceLine& line);

  // Expand the lines between braces, one line with all its copies, and a single copy.
  void Expand(const std::vector<SourceLine>& lines, VariableScope& scope, std::vector<Entity>& out);
  void AddCopies(const SourceLine& line, VariableScope& scope, std::vector<Entity>& out);
  void AddOne(const SourceLine& line, VariableScope& scope, std::vector<Entity>& out, float dx, float dy);

  void ReadEntity(const SourceLine& line, const Syntax& syntax, VariableScope& scope, Entity& entity);
  void ReadImage(const SourceLine& line, const VariableScope& scope, const std::string& name, Entity& entity);
  void ReadText(const SourceLine& line, const VariableScope& scope, const Arguments& arguments, Entity& entity);
  void ExpandWidget(const SourceLine& def, const SourceLine& call, VariableScope& scope, Entity& group);
  void ReadCommonKeys(const SourceLine& line, const VariableScope& scope, Entity& entity);

  Arguments ReadArguments(const SourceLine& line, const VariableScope& scope) const;
  ColourBytes FindColour(const SourceLine& line, const std::string& name) const;

  ImageSizes& m_imageSizes;
  std::map<std::string, ColourBytes> m_colours;
  std::map<std::string, TextStyle> m_styles;
  std::map<std::string, std::string> m_phraseSets;  // phrase tags, separated by commas
  Widgets m_shared, m_own;                          // of the shared file and of the current one
  SequenceBuilder m_sequences;
};

}  // namespace screens
