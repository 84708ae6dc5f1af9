#pragma once

#include "platform/scene/object.h"

namespace zr {

// Fades the scene to black and back. It is enabled while it fades; starting one stops all others.
class ScreenFade : public Component {
 public:
  float fadeInTime = 0.5f, fadeOutTime = 0.5f;  // seconds
  bool fadeOutOnStart = false;                  // the scene starts black

  void FadeIn();             // to black
  void FadeOut();            // to the picture
  static float FadeValue();  // 0 shows the picture, 1 is black
  static void SetFadeValue(float value);
  static void DisableAllEffects();
  static void DeactivateAllEffects();  // and shows the picture

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  void FadeTo(float value, float seconds);
};

}  // namespace zr
