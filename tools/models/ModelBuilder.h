#pragma once
#include <vector>

#include "Recipes.h"
#include "engine/base/Maths.h"
#include "engine/base/Noise.h"

inline constexpr float kCircle = 2 * kPi;  // radians

// A vertex before ambient occlusion is baked. Every three form a triangle.
struct RawVertex {
  Vector3 position, normal;
  Vector3 probe;  // where occlusion rays start: slightly off the face, and inwards from its corner
  float tone, sway, snow;
  uint8_t colour, bone;
};

// Builds a model's triangles from boxes, cylinders and balls. It keeps the transform and the style of the recipe line
// that is being built. Damaged buildings lose some of their pieces, and building sites all but the lowest.
class ModelBuilder {
 public:
  explicit ModelBuilder(const VariantOptions& options) : m_options(options) {}
  // The size determines where a damaged building has its hole, and how high a building site has grown.
  void Begin(uint32_t seed, float height, Vector2 footprint);

  // ---- the current line ----
  const Matrix4& GetLineTransform() const { return m_lineTransform; }  // from the line's space to the model's
  void SetLineTransform(const Matrix4& transform);
  RandomSequence m_random;
  struct Style {
    int colour = 0, bone = 0;
    float tone = 0, sway = 0;
    float snow = 1;  // how much snow can lie here
  } m_Style;

  bool IsFar() const { return m_options.far; }
  bool IsWinter() const { return m_options.season == VariantOptions::kWinter; }
  bool IsSite() const { return m_options.state == VariantOptions::eSite; }
  const std::vector<RawVertex>& GetVertices() const { return m_vertices; }

  // A plank, stone or other part that is tilted at random and breaks off as a whole. It consists of all triangles that
  // are added during this object's lifetime. `wobble` is the largest tilt in degrees. Pieces that are not breakable are
  // never damaged or left out.
  class Piece {
   public:
    Piece(ModelBuilder& builder, Vector3 middle, float wobble = 0, bool breakable = true);
    ~Piece();
    Piece(const Piece&) = delete;
    Piece& operator=(const Piece&) = delete;

   private:
    ModelBuilder& m_builder;
    Matrix4 m_outerTransform;
    float m_outerTone;
    bool m_wasHidden;
  };
  // Transforms what is added to the current piece from now on.
  void TransformPiece(Vector3 position, float yaw);

  // ---- faces ----
  // `outward` is any direction on the visible side. The winding follows from it, so mirrored parts are not inside out.
  void Triangle(Vector3 a, Vector3 b, Vector3 c, Vector3 outward, float tone = 0);
  void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 outward, float tone = 0);
  // These take model space instead of the line's space.
  Vector3 ToModel(Vector3 point) const { return transformPoint(m_transform, point); }
  Vector3 DirectionToModel(Vector3 v) const { return transformDirection(m_transform, v); }
  void ModelTriangle(Vector3 a, Vector3 b, Vector3 c, Vector3 outward, float tone = 0,
                     const Vector3* normals = nullptr);
  void ModelQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 outward, float tone = 0,
                 const Vector3* normals = nullptr);
  // A smoothly shaded quad. One of its edges may have length 0.
  void ModelQuad(const Vector3 corners[4], const Vector3 normals[4], Vector3 outward);

  // Scales the sway of all vertices from `first` on with their height, so that only the top moves in the wind.
  void FixBase(size_t first);

  // A triangular blade of grass. It gets lighter towards the tip, and only the tip sways.
  void Blade(Vector3 left, Vector3 right, Vector3 tip, Vector3 outward, Vector3 normal);

  // ---- solids ----
  enum OmittedFaces { eBottom = 1, eTop = 2 };
  struct Box {
    Vector3 base, size;
    float bevel = 0;
    Vector2 top{1};    // size of the top relative to the base
    float jitter = 0;  // the largest random offset of a corner
    int omit = 0;      // OmittedFaces that are never visible
    float cut = .9f;   // faces are subdivided to about this length, because occlusion is baked per vertex
  };
  void MakeBox(const Box& box);

  struct Cylinder {
    Vector3 from, to;
    float fromRadius, toRadius;
    int sides;
    int endColour = -1;  // -1: the same as the sides
    float jitter = 0;
    int segments = 1;
  };
  void MakeCylinder(const Cylinder& cylinder);

  struct Ball {
    Vector3 base, size;
    int sides, rings;
    float from = 0, to = 1;  // cuts off the ball below and above these fractions of its height
    float flat = 0;          // from smooth shading (0) to flat shading (1)
    float jitter = 0;
  };
  void MakeBall(const Ball& ball);

 private:
  void EmitTriangle(Vector3 a, Vector3 b, Vector3 c, Vector3 outward, float tone, const Vector3* normals,
                    Vector3 middle);
  void SetPieceTransform(const Matrix4& transform);

  const VariantOptions& m_options;
  float m_height = 0;
  Vector3 m_hole{0};
  float m_holeRadius = 0;
  Matrix4 m_lineTransform{1}, m_pieceTransform{1};
  Matrix4 m_transform{1};  // the product of both
  bool m_hidden = false;
  std::vector<RawVertex> m_vertices;
};
