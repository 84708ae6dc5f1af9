#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "platform/drawing/shader_values.h"
#include "platform/maths/maths.h"
#include "platform/scene/object.h"

namespace zr {

class Material;
class Mesh;
class RenderTexture;
class Shader;

// Draws the scene as seen from its object, looking along its forward axis. The cameras of a frame draw in their order,
// those with a target first. Without a device nothing is drawn, and everything else here works the same.
class Camera : public Component {
 public:
  enum class Clear { Sky, Color, Depth, Nothing };

  float fieldOfView = 60;                   // degrees, vertical
  float nearPlane = 0.3f, farPlane = 1000;  // metres
  bool orthographic = false;
  float orthographicSize = 5;    // half the height in metres
  int order = 0;                 // lower draws first
  uint32_t layers = 0xFFFFFFFF;  // which objects it sees
  Rect viewport{0, 0, 1, 1};     // share of the target
  Clear clear = Clear::Sky;
  Color background{0, 0, 0, 1};
  std::shared_ptr<RenderTexture> target;  // null: the screen
  bool keepsAlpha = false;  // the target's alpha holds data, which blended materials leave as it is

  // Metres beyond which a layer isn't drawn; 0 leaves it at the far plane.
  std::array<float, 32> layerCullDistances{};
  bool layerCullSpherical = false;  // measured from the camera instead of along its forward axis

  // Draws everything with this shader in place of its own, with the same values and keywords. With a tag it draws only
  // the opaque materials whose shader has that tag.
  std::shared_ptr<Shader> replacementShader;
  std::string replacementTag;

  struct QueuedMesh {
    std::shared_ptr<const Mesh> mesh;
    std::shared_ptr<const Material> material;
    Matrix pose;
    int layer = 0;
    int section = -1;  // -1: the whole mesh
    PropertyBlock properties;
  };
  // Drawn with its next render only, sorted among the renderers and never culled.
  void Queue(QueuedMesh mesh);
  const std::vector<QueuedMesh>& Queued() const { return _queued; }

  void CopyFrom(const Camera& other);  // every setting but the replacement shader, and the object's pose

  static Ref<Camera> Main();                 // the first enabled one that is tagged "MainCamera"
  static const std::vector<Camera*>& All();  // enabled ones, by order, those with a target first

  // Pixels, y up, from the lower left corner of the screen or target; z is the distance along the forward axis,
  // negative behind the camera.
  Vec3 WorldToScreen(const Vec3& world) const;
  Vec3 ScreenToWorld(const Vec3& screen) const;
  Ray ScreenToRay(Vec2 screen) const;
  Vec3 WorldToViewport(const Vec3& world) const;  // the same in shares, 0 to 1
  Rect PixelRect() const;
  float Aspect() const;                          // width by height
  Matrix View() const;                           // world to camera: x right, y up, z forward
  Matrix Projection() const;                     // to clip space, -1 to 1 in depth
  void SetProjection(const Matrix& projection);  // overrides the settings above until it is reset
  void ResetProjection();
  void SetView(const Matrix& view) { _view = view; }  // overrides the object's pose
  void SetAspect(float aspect) { _aspect = aspect; }  // overrides the target's aspect ratio
  bool Sees(const Bounds& world) const;               // may be true for a box just outside a corner

  // Renders now, outside the frame's order, even while the camera is disabled. The steps are: the before-cull hooks,
  // culling, the before-render hooks, the hooks of the visible objects, drawing, the after-render hooks. A renderer is
  // drawn with the materials, property block and global values as they are when its own object's hooks return.
  void Render();

  // Raised for every camera; listeners of the lowest order first, and within one order as they were added. An error
  // ends only the listener that throws it.
  class Hooks {
   public:
    using Listener = std::function<void(Camera&)>;
    void Add(const Living* owner, int order, Listener listener);
    void Remove(const Living* owner);  // all of the owner's
    void Raise(Camera& camera);

   private:
    struct Entry {
      LifeId owner;
      int order;
      Listener listener;
    };
    std::vector<Entry> _entries;
  };
  static Hooks& BeforeCull();
  static Hooks& BeforeRender();
  static Hooks& AfterRender();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  std::optional<Matrix> _projection, _view;
  std::optional<float> _aspect;
  std::vector<QueuedMesh> _queued;
};

}  // namespace zr
