#pragma once
#include "engine/base/Maths.h"

// A position and a rotation with a dirty flag.
class SVGTransform {
 public:
  SVGTransform() = default;
  SVGTransform(const SVGTransform& other) : m_Pos(other.m_Pos), m_Rot(other.m_Rot) {}
  SVGTransform& operator=(const SVGTransform&) = delete;
  virtual ~SVGTransform() = default;

  const Vector4& GetPos() const { return m_Pos; }
  const Quaternion& GetRot() const { return m_Rot; }
  void SetPos(const Vector4& position) {
    m_Pos = position;
    Touch();
  }
  void SetRot(const Quaternion& rotation) {
    m_Rot = rotation;
    Touch();
  }

  virtual void Touch() { m_Dirty = true; }
  void Clean() { m_Dirty = false; }
  bool IsDirty() const { return m_Dirty; }

 protected:
  Vector4 m_Pos{0};
  Quaternion m_Rot{1, 0, 0, 0};  // identity
  bool m_Dirty = true;
};

// The local and world transform of an interface node. The world matrix is cached, and recomputed only after this frame
// or an ancestor changed.
class TransformFrame final : public SVGTransform {
 public:
  TransformFrame() = default;
  explicit TransformFrame(TransformFrame* parent) { SetParent(parent); }
  TransformFrame(const TransformFrame&) = delete;
  ~TransformFrame() override;

  void SetParent(TransformFrame* parent);
  void RemoveFromParent();
  TransformFrame* GetParent() const { return m_Parent; }

  void Touch() override {
    m_Dirty = true;
    if (!m_WorldDirty) TouchWorld();
  }
  void TouchWorld();
  bool IsWorldDirty() const { return m_WorldDirty; }
  void WorldClean() { m_WorldDirty = false; }

  void SetScale(const Vector4& scale) {
    m_Scale = scale;
    Touch();
  }
  const Vector4& GetScale() const { return m_Scale; }

  Matrix4 GetLocalMatrix() const;
  // A point p transforms to m * (p, 1). The translation's w comes from the topmost frame.
  const Matrix4& GetWorldMatrix();

 private:
  TransformFrame *m_Parent = nullptr, *m_NextSibling = nullptr, *m_FirstChild = nullptr;
  Matrix4 m_World{1};
  Vector4 m_Scale{1};
  bool m_WorldDirty = true;
};
