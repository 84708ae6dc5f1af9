#pragma once

#include <string_view>

#include "platform/scene/object.h"

namespace zr {

class AnchoredRect;

// One number or flag of an object in a scene that animations write to.
class AnimatedProperty {
 public:
  // `path` leads from the root to the object, `value` is named as in AnimationClip::Track. Empty when there is none.
  static AnimatedProperty Find(SceneObject& root, std::string_view path, std::string_view value);

  explicit operator bool() const { return _kind != Kind::None; }
  float Get() const;  // 0 once the object is gone
  void Set(float value) const;
  // How relative tracks combine.
  bool Multiplies() const { return _kind == Kind::Scale || _kind == Kind::Alpha; }
  bool IsAngle() const { return _kind == Kind::Rotation; }
  bool operator==(const AnimatedProperty&) const = default;

 private:
  enum class Kind { None, Position, AnchoredPosition, Size, Rotation, Scale, Active, Alpha, Field };
  Kind _kind = Kind::None;
  int _axis = 0;  // 3: all together
  Ref<SceneObject> _object;
  Ref<Component> _component;
  const FieldInfo* _field = nullptr;
};

}  // namespace zr
