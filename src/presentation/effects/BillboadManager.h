#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/objects/ComponentTypes.h"
#include "presentation/effects/QuadBatch.h"

class TexturePageLoader;

// Birds, flames, the splashes of rain: flat pictures that stand in the world. All of them are one mesh with one
// material, that of the first texture page on this object; so every picture has to be on that page.
class BillboadManager : public Component {
 public:
  // One picture, or a strip of them that plays. Whoever made it may change it at any time.
  class Billboard {
   public:
    // `size` is full width and height, `orientation` the way it faces. It lives for `lifeTime` seconds, in which its
    // frames play once; a looping one begins anew. Frames run from left to right, then from top to bottom.
    Billboard(Vector3 centre, Vector2 size, std::string_view texture, float lifeTime, int numFramesX, int numFramesY,
              Vector3 orientation, bool looping, Colour colour);

    bool m_Visible = true, m_Looping;
    Ref<SceneObject> m_Owner;  // may be nobody; while it is inactive, this doesn't show
    bool m_CanMove = false;    // follows changes of place and orientation
    Vector3 m_CentrePos, m_Orientation;
    Vector2 m_size;  // half of width and height
    Colour m_Colour;
    bool m_UseOrientationQuat = false;  // in place of the orientation
    Quaternion m_OrientationQuat = identityRotation();

    bool m_AutoBillboard = false;        // turns to the camera
    float m_yAxisDirectionScale = 1;     // how far it leans back for that; 0: it stays upright
    bool m_AllowZoomScale = true;        // grows as the camera zooms out, so that it can still be seen
    Vector2 m_BillboardZoomScale{1, 2};  // its size, close and far
    float m_SpawnScaleAnim = 1;          // pops up from a smaller size

    // What comes next is for the manager. False once its life is over.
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

  static inline Ref<BillboadManager> s_BillboadManager;  // absent where there is none

  void OnCreate() override;
  void OnStart() override;
  void OnStep() override;

  BillboardPtr AddBillboard(BillboardPtr billboard);
  void RemoveBillboard(const BillboardPtr& billboard);
  void UpdateBillboardMeshData();  // lets them age by a frame
  size_t GetBillboardCount() const { return m_Billboards.size(); }
  // Where a picture lies: left, bottom, width, height. All 0 for one that is on no page.
  Vector4 GetUVRange(std::string_view billboardTextureName) const;

 private:
  Ref<TexturePageLoader> m_TexturePages;
  std::shared_ptr<Mesh> m_Mesh;
  QuadBatch m_Batch;
  std::vector<BillboardPtr> m_Billboards;  // in the order in which they came
};
