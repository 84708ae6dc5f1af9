#pragma once

#include "platform/scene/object.h"

namespace zr {

class Canvas;
class CanvasScaler;

// Keeps layouts made for 16:9 inside narrower displays: through the canvas's scaler, or by shrinking `content`.
class CanvasAspectHelper : public Component {
 public:
  static constexpr float RefResolutionX = 1920, RefResolutionY = 1080, MinAspect = 1.7777778f;

  static void Describe(FieldTable& table);
  void OnCreated() override { UpdateCanvasAspect(); }
  void UpdateCanvasAspect();

  static float GetCanvasAspect(Ref<Canvas> canvas);
  static void UpdateCanvasScaler(
      Ref<CanvasScaler> scaler);  // from now on, also when the window changes its shape
  static void UpdateCanvasContent(Ref<Canvas> canvas, Ref<SceneObject> content);

 private:
  Ref<SceneObject> _content;
};

// Covers its parent but for what notches and round corners take from the display.
class SafeAreaFitter : public Component {
 public:
  static void Describe(FieldTable&) {}
  void OnEnabled() override { Fit(); }
  void OnFrame() override { Fit(); }

 private:
  void Fit();
};

// Shows its object only on some platforms. This program is the Android build.
class PlatformFilter : public Component {
 public:
  bool TvOS = true, AndroidTv = false, Android = true, iOS = true, webGL = true, facebookGameroom = true;

  static void Describe(FieldTable& table);
  void OnCreated() override { UpdateState(); }
  void OnEnabled() override { UpdateState(); }
  void UpdateState() { Object().SetActive(Android); }
};

}  // namespace zr
