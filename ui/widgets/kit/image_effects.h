#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/canvas/graphic.h"

// Components that change the image on their own object, or those below it.

namespace zr {

class ClipPlayer;
class Shader;

// Loads its image's sprite by path whenever it is shown.
class UIImageFromResources : public Component {
 public:
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  std::string _imagePath;
};

// Turns all images on and below its object grey, and back.
class GrayscaleImageContainer : public Component {
 public:
  void SetGrayScale(bool gray);
  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<Shader> _grayscaleShader;

  std::vector<Ref<Image>> _images;  // those that were active when it was created
  std::shared_ptr<Material> _material;
};

// Writes an amount of grey into its image's material in every frame, so that an animation can drive it.
class UIGrayScale : public Component {
 public:
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  float _grayScaleAmount = 1;  // 0..1
};

// Plays the default clip on real time whenever its object is shown.
class PlayAnimationAutomatically : public Component {
 public:
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<ClipPlayer> _animation;
};

}  // namespace zr
