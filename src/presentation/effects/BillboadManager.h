#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "presentation/effects/QuadBatch.h"

class TexturePageLoader;

// Draws billboards such as birds, flames and rain splashes. They are batched into one mesh with the material of this
// object's first texture page, so all their sprites must be on that page.
class BillboadManager : public Component {
 public:
  // A sprite or a flipbook animation. Its creator may change it at any time.
  class Billboard {
   public:
    // `size` is the full width and height, and `orientation` the facing direction. The frames play once over `lifeTime`
    // seconds, left to right and then top to bottom; a looping billboard then restarts.
    Billboard(Vector3 centre, Vector2 size, std::string_view texture, float lifeTime, int numFramesX, int numFramesY,
              Vector3 orientation, bool looping, Colour colour);

    bool m_Visible = true, m_Looping;
    Ref<SceneObject> m_Owner;  // optional; the billboard is hidden while its owner is inactive
    bool m_CanMove = false;    // follows changes of position and orientation
    Vector3 m_CentrePos, m_Orientation;
    Vector2 m_size;  // half of width and height
    Colour m_Colour;
    bool m_UseOrientationQuat = false;  // in place of the orientation
    Quaternion m_OrientationQuat = identityRotation();

    bool m_AutoBillboard = false;        // turns to the camera
    float m_yAxisDirectionScale = 1;     // how far it tilts to face the camera; 0: upright
    bool m_AllowZoomScale = true;        // grows as the camera zooms out, so that it can still be seen
    Vector2 m_BillboardZoomScale{1, 2};  // scale when zoomed in and zoomed out
    float m_SpawnScaleAnim = 1;          // pops up from a smaller size

    // The rest is for the manager. Age returns false once the lifetime is over.
    bool Age(float delta);
    void GenerateVerts(Vector3 orientation, float scaleMod);
    void FaceCamera(Vector3 camera, float zoomRatio);
    void GenerateUVs();
    bool IsShown() const { return m_Visible && (!m_Owner || m_Owner->IsActive()); }
    void AddTo(QuadBatch& batch) const { batch.Add(m_pos, m_uvs, m_Colour); }

   private:
    Vector4 m_uvRange;
    float m_LifeTime, m_LifeSpan;  // seconds that are left, and of one cycle
    int m_NumFramesX, m_NumFramesY;
    QuadBatch::Corners m_pos;
    QuadBatch::Uvs m_uvs;
  };
  using BillboardPtr = std::shared_ptr<Billboard>;

  static inline Ref<BillboadManager> s_BillboadManager;  // null if the scene has none

  void OnCreate() override;
  void OnStart() override;
  void OnStep() override;

  BillboardPtr AddBillboard(BillboardPtr billboard);
  void RemoveBillboard(const BillboardPtr& billboard);
  void UpdateBillboardMeshData();  // also advances them by a frame
  size_t GetBillboardCount() const { return m_Billboards.size(); }
  // A sprite's UV rectangle: left, bottom, width, height. All 0 for an unknown sprite.
  Vector4 GetUVRange(std::string_view billboardTextureName) const;

 private:
  Ref<TexturePageLoader> m_TexturePages;
  std::shared_ptr<Mesh> m_Mesh;
  QuadBatch m_Batch;
  std::vector<BillboardPtr> m_Billboards;  // in creation order
};
