#pragma once

#include <chrono>
#include <functional>
#include <memory>

#include "platform/drawing/backend/draw_list.h"
#include "platform/drawing/backend/picture_changes.h"
#include "platform/drawing/backend/visibility.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/material.h"
#include "platform/drawing/refresh.h"
#include "platform/drawing/textures/texture.h"

namespace zr {

class Camera;
class Sun;

// Inside of the drawing layer: turns what cameras see and what the interface submits into OpenGL calls. Everything is
// drawn into a texture as large as the screen, so that a window and an off-screen surface work alike.
class Painter {
 public:
  static Painter* Current();  // null without a device; made on first use, since its shaders are content
  static void Close();        // its buffers go with the context

  Painter();

  Device::Figures figures;  // of the running frame

  void StartFrame(bool isCovered);  // see Device::SetCovered
  void DrawCamera(const Camera& camera, const Visibility& visibility);
  bool RenderStill(Camera& camera, bool mayReuse);  // see StillScene
  void AddStillLayer(const RenderTexture& layer);

  void BindTarget(const RenderTexture* target, const RenderTexture* second = nullptr);  // null: the screen
  void SetProjection(const Matrix& worldToClip);
  void DrawNow(const Mesh& mesh, const Material& material, const Immediate::Options& options);

  void FinishFrame();  // draws the interface and copies the picture to the window, if there is one
  std::shared_ptr<Texture> ReadScreen() const { return _shown->ReadBack(); }

 private:
  // What common.glsl declares as the block Frame.
  struct FrameBlock {
    Matrix worldToClip;
    Matrix worldToShadow;             // to 0..1
    Vec4 eye;                         // w: scaled seconds
    Vec4 right, up, forward;          // of the camera; the first two as long as half the image at distance 1
    Vec4 toSun;                       // w: strength of its shadows, 0 without any
    Vec4 sunColor;                    // w: brightness
    Vec4 skyTop, skyHorizon, ground;  // w of skyTop: clouds
    Vec4 screen;                      // pixels
  };

  // --- painter.cpp ---
  void UploadFrame(const FrameBlock& block) const;
  void TakeView(const Camera& camera);
  void TakeLight();
  void AddSeen(const Camera& camera, const Visibility& visibility);
  void DrawFullScreen(const Material& material);
  void ReuseQueue();
  void DrawChanged(
      const std::function<void()>& draw);  // within what has changed, when that goes to the screen

  // --- painter_shadows.cpp ---
  void FitShadowMap(float pictureHeight);
  void DrawShadows(const Sun& sun, const Camera& camera, bool isSceneDrawn);

  // --- painter_still.cpp ---
  struct OverlayTriangle {
    uint64_t look;
    Rect area;
    bool operator==(const OverlayTriangle&) const = default;
  };
  // What StillScene knows of the last frame.
  struct Still {
    struct Seen {
      uint64_t pose = 0;
      int64_t movedIn = -1'000'000;  // the last frame in which it did
      bool isKept = false;           // in the picture of what stands still
      Rect area;
    };
    uint64_t look = 0;                    // of everything, wherever it stands
    int64_t since = -1, frame = -1;       // the first and the last one with that look
    std::vector<Seen> seen;               // by item
    std::shared_ptr<RenderTexture> kept;  // what stands still
    int shadowDrawings = -1;              // when it was drawn
    Rect shadows;                         // of what has moved since the shadow map before that
    // What the target shows, and what the screen shows of that; the same of the layer over it.
    std::vector<uint32_t> picture, before, layer, layerBefore;
    int64_t wholeFrame = -1;
    bool isDrawnWhole = true;               // the target, in this frame
    std::optional<PictureChanges> changes;  // of the target; none: nothing on the screen is reused
  };
  void DrawStillScene(const Camera& camera);
  bool StandsStill(const Camera& camera);
  std::optional<std::vector<Rect>> FindScreenChanges();
  PictureChanges FindOverlayChanges();

  // --- painter_overlay.cpp ---
  void OpenOverlay();
  void DrawOverlay();

  std::chrono::steady_clock::time_point _deadline;  // of what cameras draw in this frame
  ShaderValues _defaults;  // what shaders read where neither material nor globals have a value
  DrawList _list{_defaults, figures};
  FrameBlock _frame;
  std::shared_ptr<Material> _sky, _shadow, _edges, _plainOverlay;

  std::shared_ptr<RenderTexture> _screen = std::make_shared<RenderTexture>(1, 1);
  std::shared_ptr<RenderTexture> _smoothed = std::make_shared<RenderTexture>(1, 1, false);
  std::shared_ptr<RenderTexture> _queueFiller = std::make_shared<RenderTexture>(1, 1);
  RenderTexture* _shown = _screen.get();            // which of the two holds the finished frame
  bool _isScreenDrawn = false;                      // in this frame
  bool _isOnScreen = false;                         // what is drawn now
  std::optional<std::vector<Rect>> _screenChanges;  // pixels; none: all of the screen is drawn in this frame
  std::vector<OverlayTriangle> _overlay;            // of the last frame, while the screen is reused
  std::unique_ptr<Still> _still;
  const Camera* _stillCamera = nullptr;  // while it renders
  bool _hasRoughEdges = false;           // a camera has drawn geometry straight to the screen

  unsigned _frameBuffer = 0, _noVertices = 0;
  unsigned _shadowMap = 0, _shadowBuffer = 0;
  int _shadowSize = 0;  // pixels
  Refresh _shadowRefresh{4};
  int _shadowDrawings = 0;
  Ref<const Camera> _shadowCamera;  // for which the map was drawn
  Vec3 _shadowCenter;               // of the map, in the sun's frame
  int _shadowVersion = 0;           // of the sun
  unsigned _overlayArray = 0, _overlayVertices = 0, _overlayIndices = 0;
};

}  // namespace zr
