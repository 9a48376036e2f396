#include "Typeface.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <filesystem>
#include <stdexcept>
#include <utility>

struct Typeface::Face {
  FT_Library library = nullptr;
  FT_Face face = nullptr;
  ~Face() {
    FT_Done_Face(face);
    FT_Done_FreeType(library);
  }
};

namespace {

// The isolated forms of Arabic letters and the base letters. Some typefaces store the isolated form under the base
// letter.
constexpr std::u32string_view kIsolated =
    U"\uFE80\uFE81\uFE83\uFE85\uFE87\uFE89\uFE8D\uFE8F\uFE93\uFE95\uFE99\uFE9D\uFEA1\uFEA5\uFEA9\uFEAB\uFEAD\uFEAF"
    U"\uFEB1\uFEB5\uFEB9\uFEBD\uFEC1\uFEC5\uFEC9\uFECD\uFED1\uFED5\uFED9\uFEDD\uFEE1\uFEE5\uFEE9\uFEED\uFEEF\uFEF1";
constexpr std::u32string_view kBase =
    U"\u0621\u0622\u0623\u0624\u0625\u0626\u0627\u0628\u0629\u062A\u062B\u062C\u062D\u062E\u062F\u0630\u0631\u0632"
    U"\u0633\u0634\u0635\u0636\u0637\u0638\u0639\u063A\u0641\u0642\u0643\u0644\u0645\u0646\u0647\u0648\u0649\u064A";
static_assert(kIsolated.size() == kBase.size());

FT_UInt indexOf(FT_Face face, char32_t code) {
  const FT_UInt index = FT_Get_Char_Index(face, code);
  const auto isolated = kIsolated.find(code);
  return index || isolated == kIsolated.npos ? index : FT_Get_Char_Index(face, kBase[isolated]);
}

// Converts FreeType outlines to cairo paths. Quadratic curves become cubic ones.
struct OutlineConverter {
  cairo_t* painter;
  double unit;

  static OutlineConverter& Of(void* user) { return *static_cast<OutlineConverter*>(user); }
  double X(const FT_Vector* p) const { return double(p->x) * unit; }
  double Y(const FT_Vector* p) const { return -double(p->y) * unit; }

  static int Move(const FT_Vector* to, void* user) {
    auto& t = Of(user);
    cairo_close_path(t.painter);
    cairo_move_to(t.painter, t.X(to), t.Y(to));
    return 0;
  }
  static int Line(const FT_Vector* to, void* user) {
    auto& t = Of(user);
    cairo_line_to(t.painter, t.X(to), t.Y(to));
    return 0;
  }
  static int QuadraticCurve(const FT_Vector* by, const FT_Vector* to, void* user) {
    auto& t = Of(user);
    double x, y;
    cairo_get_current_point(t.painter, &x, &y);
    cairo_curve_to(t.painter, (x + 2 * t.X(by)) / 3, (y + 2 * t.Y(by)) / 3, (t.X(to) + 2 * t.X(by)) / 3,
                   (t.Y(to) + 2 * t.Y(by)) / 3, t.X(to), t.Y(to));
    return 0;
  }
  static int CubicCurve(const FT_Vector* a, const FT_Vector* b, const FT_Vector* to, void* user) {
    auto& t = Of(user);
    cairo_curve_to(t.painter, t.X(a), t.Y(a), t.X(b), t.Y(b), t.X(to), t.Y(to));
    return 0;
  }
};

}  // namespace

Typeface::Typeface(const std::string& folder, const std::string& name) : m_face(std::make_unique<Face>()) {
  FT_Init_FreeType(&m_face->library);
  FT_Face& face = m_face->face;
  const std::string family = name.substr(0, name.find('-'));
  for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (!entry.path().filename().string().starts_with(family)) continue;
    // A package may hold all weights of a typeface in one variable font. Index 0 is its default weight, and the named
    // instances follow.
    FT_Long instances = 0;
    for (FT_Long instance = 0; instance <= instances; instance++) {
      if (FT_New_Face(m_face->library, entry.path().c_str(), instance << 16, &face) != 0) break;
      if (const char* own = FT_Get_Postscript_Name(face); own && own == name) return;
      instances = face->style_flags >> 16;
      FT_Done_Face(std::exchange(face, nullptr));
    }
  }
  throw std::runtime_error(name + " is not below " + folder + "; is its package installed?");
}

Typeface::~Typeface() = default;

bool Typeface::Has(char32_t code) const { return indexOf(m_face->face, code) != 0; }

Typeface::GlyphMetrics Typeface::Measure(char32_t code) const {
  FT_Face face = m_face->face;
  FT_Load_Glyph(face, indexOf(face, code), FT_LOAD_NO_SCALE);
  const float unit = 1.f / float(face->units_per_EM);
  const FT_Glyph_Metrics& m = face->glyph->metrics;
  return {float(m.horiAdvance) * unit, float(m.horiBearingX) * unit, float(m.horiBearingX + m.width) * unit,
          float(m.horiBearingY - m.height) * unit, float(m.horiBearingY) * unit};
}

void Typeface::AddOutline(char32_t code, cairo_t* painter) const {
  FT_Face face = m_face->face;
  FT_Load_Glyph(face, indexOf(face, code), FT_LOAD_NO_SCALE);
  OutlineConverter converter{painter, 1. / face->units_per_EM};
  const FT_Outline_Funcs functions{OutlineConverter::Move,
                                   OutlineConverter::Line,
                                   OutlineConverter::QuadraticCurve,
                                   OutlineConverter::CubicCurve,
                                   0,
                                   0};
  FT_Outline_Decompose(&face->glyph->outline, &functions, &converter);
  cairo_close_path(painter);
}
