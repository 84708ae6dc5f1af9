/*
 * Turns an object's pose and lens settings into matrices, converts points between world and pixels
 * with them, and renders. Enabled cameras stand in a registry kept with the world, beside the
 * shared hooks and a pool of culling results. A render takes a result from the pool, culls, draws
 * if there is a painter, empties the queued meshes and raises the after-render hooks. Matrices are
 * indexed by column, then row.
 */
#include "platform/drawing/camera.h"

#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/backend/painter.h"
#include "platform/drawing/backend/visibility.h"
#include "platform/drawing/frustum.h"
#include "platform/drawing/textures/texture.h"
#include "platform/input/input.h"

namespace zr {

template struct Registered<Camera>;

namespace {

struct CameraRegistry {
  // Raw pointers: a camera adds itself when enabled and takes itself out when disabled. New ones
  // go to the end, so the list is in drawing order only once All() has sorted it.
  std::vector<Camera*> enabled;
  Camera::Hooks beforeCull, beforeRender, afterRender;
  std::vector<std::unique_ptr<Visibility>> spareViews;  // one is in use for each camera that is rendering
};

}  // namespace

Ref<Camera> Camera::Main() {
  for (Camera* camera : WorldState<CameraRegistry>().enabled)
    if (camera->Object().tag == "MainCamera") return camera;
  return {};
}

// Sorts the registry's own list and returns it, so a loop over the result breaks if a camera is
// enabled or disabled meanwhile.
const std::vector<Camera*>& Camera::All() {
  std::vector<Camera*>& cameras = WorldState<CameraRegistry>().enabled;
  std::stable_sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) {
    // False sorts before true: a camera with a target and order 5 has the key (false, 5), which
    // comes before (true, -1) for one on the screen. Equal keys keep their places.
    return std::pair(!a->target, a->order) < std::pair(!b->target, b->order);
  });
  return cameras;
}

void Camera::OnEnabled() { WorldState<CameraRegistry>().enabled.push_back(this); }
void Camera::OnDisabled() { std::erase(WorldState<CameraRegistry>().enabled, this); }

Rect Camera::PixelRect() const {
  const auto width = static_cast<float>(target ? target->Width() : Screen::Width());
  const auto height = static_cast<float>(target ? target->Height() : Screen::Height());
  return {viewport.x * width, viewport.y * height, viewport.width * width, viewport.height * height};
}

float Camera::Aspect() const {
  if (_aspect) return *_aspect;
  const Rect pixels = PixelRect();
  // An empty rectangle gives 1, because Projection() divides by the result.
  return pixels.height > 0 && pixels.width > 0 ? pixels.width / pixels.height : 1;
}

Matrix Camera::View() const {
  // The pose is built without the object's scale, so scaling the object doesn't stretch the
  // picture.
  return _view ? *_view : Inverse(Matrix::Pose(Object().Position(), Object().Rotation()));
}

Matrix Camera::Projection() const {
  if (_projection) return *_projection;
  const float depth = farPlane - nearPlane;
  Matrix projection;
  auto& m = projection.m;
  if (orthographic) {
    m[1][1] = 1 / orthographicSize;
    m[0][0] = m[1][1] / Aspect();
    m[2][2] = 2 / depth;
    m[3][2] = -(farPlane + nearPlane) / depth;
    return projection;
  }
  m[1][1] = 1 / std::tan(fieldOfView * radiansPerDegree / 2);
  m[0][0] = m[1][1] / Aspect();
  // Together with w = z this maps the near plane to -1 and the far plane to 1. With planes at 1
  // and 3 the two terms are 2 and -3: z = 1 gives -1 / 1 = -1, and z = 3 gives 3 / 3 = 1.
  m[2][2] = (farPlane + nearPlane) / depth;
  m[2][3] = 1;
  m[3][2] = -2 * farPlane * nearPlane / depth;
  m[3][3] = 0;
  return projection;
}

void Camera::SetProjection(const Matrix& projection) { _projection = projection; }
void Camera::ResetProjection() { _projection.reset(); }

Vec3 Camera::WorldToViewport(const Vec3& world) const {
  const Vec3 seen = View().Point(world);
  const Vec4 clip = Projection().Project({seen.x, seen.y, seen.z, 1});
  // In perspective w is the depth, which is 0 for a point level with the camera; 1 avoids the
  // division by zero.
  const float w = clip.w != 0 ? clip.w : 1;
  return {clip.x / w / 2 + 0.5f, clip.y / w / 2 + 0.5f, seen.z};
}

Vec3 Camera::WorldToScreen(const Vec3& world) const {
  const Rect pixels = PixelRect();
  const Vec3 share = WorldToViewport(world);
  return {pixels.x + share.x * pixels.width, pixels.y + share.y * pixels.height, share.z};
}

Vec3 Camera::ScreenToWorld(const Vec3& screen) const {
  const Rect pixels = PixelRect();
  if (pixels.width <= 0 || pixels.height <= 0) return Object().Position();
  const Matrix projection = Projection();
  const auto& m = projection.m;
  const float x = (screen.x - pixels.x) / pixels.width * 2 - 1;
  const float y = (screen.y - pixels.y) / pixels.height * 2 - 1;
  const float w = m[2][3] * screen.z + m[3][3];
  // Solves the projection for x and y at a known depth, including the offsets of an off-centre
  // matrix. At 60 degrees m[1][1] is about 1.73, so the top edge (y = 1) at depth 10 lies 10 /
  // 1.73 = 5.77 above the axis.
  const Vec3 seen{(x * w - m[2][0] * screen.z - m[3][0]) / m[0][0],
                  (y * w - m[2][1] * screen.z - m[3][1]) / m[1][1], screen.z};
  return Object().Position() + Object().Rotation() * seen;
}

Ray Camera::ScreenToRay(Vec2 screen) const {
  const Vec3 start = ScreenToWorld({screen.x, screen.y, nearPlane});
  // Two points under the same pixel, one metre apart in depth, give the direction for perspective
  // and orthographic cameras alike.
  return {start, Normalized(ScreenToWorld({screen.x, screen.y, nearPlane + 1}) - start)};
}

bool Camera::Sees(const Bounds& world) const { return Frustum(Projection() * View()).Sees(world); }

void Camera::Queue(QueuedMesh mesh) {
  // Readers of Queued() can rely on both pointers being set.
  if (Device::IsOpen() && mesh.mesh && mesh.material) _queued.push_back(std::move(mesh));
}

void Camera::CopyFrom(const Camera& other) {
  Object().SetPose(other.Object().Position(), other.Object().Rotation());
  fieldOfView = other.fieldOfView;
  nearPlane = other.nearPlane;
  farPlane = other.farPlane;
  orthographic = other.orthographic;
  orthographicSize = other.orthographicSize;
  order = other.order;
  layers = other.layers;
  viewport = other.viewport;
  clear = other.clear;
  background = other.background;
  target = other.target;
  keepsAlpha = other.keepsAlpha;
  layerCullDistances = other.layerCullDistances;
  layerCullSpherical = other.layerCullSpherical;
  // An override that the other camera lacks is cleared here too.
  _projection = other._projection;
  _view = other._view;
  _aspect = other._aspect;
}

void Camera::Render() {
  auto& spareViews = WorldState<CameraRegistry>().spareViews;
  if (spareViews.empty()) spareViews.push_back(std::make_unique<Visibility>());
  // Taken out of the pool for the whole render, so that a hook which renders another camera gets a
  // different one instead of overwriting this. The pool grows to the deepest nesting reached.
  std::unique_ptr<Visibility> view = std::move(spareViews.back());
  spareViews.pop_back();
  view->Find(*this);
  if (Painter* painter = Painter::Current()) painter->DrawCamera(*this, *view);
  // Emptied before the after-render hooks, so what they queue is kept for the next render.
  _queued.clear();
  spareViews.push_back(std::move(view));
  Immediate::SetTarget(target);
  AfterRender().Raise(*this);
}

void Camera::Hooks::Add(const Living* owner, int order, Listener listener) {
  // Finds the place behind entries of equal order: adding 0 to 0, 0, 5 puts it third.
  auto after = std::upper_bound(_entries.begin(), _entries.end(), order,
                                [](int value, const Entry& entry) { return value < entry.order; });
  _entries.insert(after, {LifeOf(owner), order, std::move(listener)});
}

void Camera::Hooks::Remove(const Living* owner) {
  std::erase_if(_entries, [life = LifeOf(owner)](const Entry& entry) { return entry.owner == life; });
}

void Camera::Hooks::Raise(Camera& camera) {
  std::erase_if(_entries, [](const Entry& entry) { return !IsAlive(entry.owner); });
  if (_entries.empty()) return;
  const std::vector<Entry> entries = _entries;  // listeners may add and remove
  for (const Entry& entry : entries) {
    // Checked again because an earlier listener may have ended this owner's life. A listener
    // removed during the raise is still called this once, since the copy holds it.
    if (!IsAlive(entry.owner)) continue;
    try {
      entry.listener(camera);
    } catch (const std::exception& error) {
      LogError("{0}: {1}", camera.Name(), error.what());
    }
  }
}

Camera::Hooks& Camera::BeforeCull() { return WorldState<CameraRegistry>().beforeCull; }
Camera::Hooks& Camera::BeforeRender() { return WorldState<CameraRegistry>().beforeRender; }
Camera::Hooks& Camera::AfterRender() { return WorldState<CameraRegistry>().afterRender; }

// The target, layer distances, replacement shader and overrides aren't in the table; a new setting
// needs its own line to be.
void Camera::Describe(FieldTable& table) {
  table.Field("fieldOfView", &Camera::fieldOfView);
  table.Field("nearPlane", &Camera::nearPlane);
  table.Field("farPlane", &Camera::farPlane);
  table.Field("orthographic", &Camera::orthographic);
  table.Field("orthographicSize", &Camera::orthographicSize);
  table.Field("order", &Camera::order);
  table.Field("layers", &Camera::layers);
  table.Field("viewport", &Camera::viewport);
  table.Field("clear", &Camera::clear);
  table.Field("background", &Camera::background);
}

}  // namespace zr
