#pragma once

#include <memory>

#include "platform/maths/curve.h"
#include "platform/scene/object.h"

namespace zr {

class Material;
class Shader;
class Texture;

// A shine that moves across the image on its object as that turns.
class UIBlink : public Component {
 public:
  std::shared_ptr<Shader> shader;
  std::shared_ptr<Texture> mask;
  Curve offsetByX, offsetByY;  // over the parts of the object's forward axis; their sum is the shine's place
  Curve intensityByOffset;

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<Material> _material;
};

}  // namespace zr
