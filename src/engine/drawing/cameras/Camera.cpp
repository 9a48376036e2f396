#include "engine/drawing/cameras/Camera.h"

#include "engine/drawing/ComponentRegistry.h"
#include "engine/drawing/Drawing.h"
#include "engine/objects/ComponentTypes.h"

void Camera::Describe(ComponentFields<Camera>& fields) {
  fields.Add("m_FieldOfView", &Camera::m_FieldOfView)
      .Add("m_Near", &Camera::m_Near)
      .Add("m_Far", &Camera::m_Far)
      .Add("m_Orthographic", &Camera::m_Orthographic)
      .Add("m_OrthographicSize", &Camera::m_OrthographicSize)
      .Add("m_LayerMask", &Camera::m_LayerMask)
      .Add("m_Order", &Camera::m_Order)
      .Add("m_IsMain", &Camera::m_IsMain)
      .Add("m_Clear", &Camera::m_Clear)
      .Add("m_Background", &Camera::m_Background);
}

void Camera::OnCreate() { ComponentRegistry<Camera>::Add(*this); }
void Camera::OnDestroy() { ComponentRegistry<Camera>::Remove(*this); }

Camera* Camera::GetMain() {
  Camera* main = nullptr;
  for (Camera* camera : ComponentRegistry<Camera>::All())
    if (camera->m_IsMain && camera->IsActive() && (!main || camera->m_Order > main->m_Order)) main = camera;
  return main;
}

int Camera::GetPixelWidth() const { return m_Target ? m_Target->GetWidth() : Drawing::GetWidth(); }
int Camera::GetPixelHeight() const { return m_Target ? m_Target->GetHeight() : Drawing::GetHeight(); }

Matrix4 Camera::GetView() const {
  return inverted(placement(GetObject().GetPosition(), GetObject().GetRotation()));  // ignores the parents' scale
}

Matrix4 Camera::GetProjection() const {
  const float aspect = float(GetPixelWidth()) / float(GetPixelHeight());
  return m_Orthographic ? orthographic(m_OrthographicSize, aspect, m_Near, m_Far)
                        : perspective(m_FieldOfView, aspect, m_Near, m_Far);
}

Vector3 Camera::WorldToViewport(Vector3 point) const {
  const Vector3 seen = transformPoint(GetView(), point);
  Vector2 position;
  if (m_Orthographic || seen.z > 1e-4f) {
    position = Vector2(projectPoint(GetProjection(), seen));
  } else {  // behind the camera: push it far off-screen in its direction
    const float wide = std::max(std::abs(seen.x), std::abs(seen.y));
    position = wide > 0 ? Vector2(seen) / wide * 10.f : Vector2(0, -10);
  }
  return {position.x * .5f + .5f, position.y * .5f + .5f, seen.z};
}

Vector3 Camera::WorldToScreen(Vector3 point) const {
  const Vector3 position = WorldToViewport(point);
  return {position.x * float(GetPixelWidth()), position.y * float(GetPixelHeight()), position.z};
}

Vector3 Camera::ScreenToWorld(Vector3 pixel) const {
  const Vector2 position(pixel.x / float(GetPixelWidth()) * 2 - 1, pixel.y / float(GetPixelHeight()) * 2 - 1);
  const Matrix4 projection = GetProjection();
  const float spread = m_Orthographic ? 1 : pixel.z;
  const Vector3 seen(position.x * spread / projection[0][0], position.y * spread / projection[1][1], pixel.z);
  return transformPoint(inverted(GetView()), seen);
}

Ray Camera::ScreenToRay(Vector2 pixel) const {
  const Vector3 from = ScreenToWorld(Vector3(pixel, m_Near));
  return {from, normalised(ScreenToWorld(Vector3(pixel, m_Near + 1)) - from)};
}

void Camera::CopyView(const Camera& other) {
  m_OrthographicSize = other.m_OrthographicSize;
  m_Orthographic = other.m_Orthographic;
  GetObject().SetPosition(other.GetObject().GetPosition());
  GetObject().SetLocalRotation(other.GetObject().GetLocalRotation());
  m_FieldOfView = other.m_FieldOfView;
  m_Far = other.m_Far;
  m_Near = other.m_Near;
}

void Camera::RenderNow() { Drawing::Render(*this); }
