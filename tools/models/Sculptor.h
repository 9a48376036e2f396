#pragma once
#include <vector>

#include "Recipes.h"
#include "engine/base/Maths.h"
#include "engine/base/Noise.h"

// One corner of a triangle before it is shaded. Three in a row make a triangle.
struct Corner {
  Vector3 place, normal;
  Vector3 probe;  // just before the face and a little inside it: the open sky is measured from here
  float tone, sway, snow;
  uint8_t colour, bone;
};

// Makes the triangles of a model out of simple solids. It knows where the current line of the recipe stands, which
// colour is on the brush, and what has happened to the building: in a damaged one pieces are missing, in a building
// site most are.
class Sculptor {
 public:
  explicit Sculptor(const Look& look) : m_look(look) {}
  // The size says where a damaged building has its hole and how far a site has grown.
  void Begin(uint32_t seed, float height, Vector2 footprint);

  // ---- the current line ----
  const Matrix4& GetFrame() const { return m_frame; }  // where it stands in the model
  void SetFrame(const Matrix4& frame);
  RandomSequence m_random;
  struct Brush {
    int colour = 0, bone = 0;
    float tone = 0, sway = 0;
    float snow = 1;  // how much of it may lie here
  } m_Brush;

  bool IsFar() const { return m_look.far; }
  bool IsWinter() const { return m_look.season == Look::kWinter; }
  bool IsSite() const { return m_look.state == Look::eSite; }
  const std::vector<Corner>& GetCorners() const { return m_corners; }

  // The unit of hand-made irregularity, of damage and of construction: all that is made while it lives belongs to it.
  // It is turned by up to `wobble` degrees; one that is not breakable stays in its place whatever happens.
  class Piece {
   public:
    Piece(Sculptor& sculptor, Vector3 middle, float wobble = 0, bool breakable = true);
    ~Piece();
    Piece(const Piece&) = delete;
    Piece& operator=(const Piece&) = delete;

   private:
    Sculptor& m_sculptor;
    Matrix4 m_outside;
    float m_tone;
    bool m_hidden;
  };
  // Moves and turns the rest of the current piece.
  void Turn(Vector3 place, float yaw);

  // ---- faces ----
  // Each finds its own winding from a rough direction to its outside, so that mirrored parts come out right.
  void Triangle(Vector3 a, Vector3 b, Vector3 c, Vector3 outward, float tone = 0);
  void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 outward, float tone = 0);
  // The same with places, directions and normals that are the model's and not the line's.
  Vector3 ToModel(Vector3 point) const { return transformPoint(m_place, point); }
  Vector3 DirectionToModel(Vector3 v) const { return transformDirection(m_place, v); }
  void ModelTriangle(Vector3 a, Vector3 b, Vector3 c, Vector3 outward, float tone = 0,
                     const Vector3* normals = nullptr);
  void ModelQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 outward, float tone = 0,
                 const Vector3* normals = nullptr);
  // A smooth quad of which one edge may have shrunk to a point.
  void ModelQuad(const Vector3 corners[4], const Vector3 normals[4], Vector3 outward);

  // Makes the sway of all corners from `first` on grow with their height, so that the lowest stay in place.
  void HoldFoot(size_t first);

  // A blade of grass: one triangle, its foot dark and still, its tip light and swaying.
  void Blade(Vector3 left, Vector3 right, Vector3 tip, Vector3 outward, Vector3 normal);

  // ---- solids ----
  enum Leave { eBottom = 1, eTop = 2 };
  struct Box {
    Vector3 base, size;
    float bevel = 0;
    Vector2 top{1};     // size of the upper side as a share of the lower
    float crooked = 0;  // how far its corners may stray
    int leave = 0;      // sides that nobody sees
    float cut = .9f;    // long sides are divided about here, so that shade can change along them
  };
  void MakeBox(const Box& box);

  struct Bar {
    Vector3 from, to;
    float fromRadius, toRadius;
    int sides;
    int endColour = -1;  // -1: the bar's
    float crooked = 0;
    int segments = 1;
  };
  void MakeBar(const Bar& bar);

  struct Ball {
    Vector3 base, size;
    int sides, rings;
    float from = 0, to = 1;  // the part between two shares of its height
    float flat = 0;          // 1 shows every face, 0 is smooth
    float crooked = 0;
  };
  void MakeBall(const Ball& ball);

 private:
  void EmitTriangle(Vector3 a, Vector3 b, Vector3 c, Vector3 outward, float tone, const Vector3* normals,
                    Vector3 middle);
  void SetPiece(const Matrix4& piece);

  const Look& m_look;
  float m_height = 0;
  Vector3 m_hole{0};
  float m_holeRadius = 0;
  Matrix4 m_frame{1}, m_piece{1};
  Matrix4 m_place{1};  // both together
  bool m_hidden = false;
  std::vector<Corner> m_corners;
};
