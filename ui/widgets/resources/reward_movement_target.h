#pragma once

#include <string>
#include <string_view>

#include "platform/scene/object.h"

namespace zr {

// A counter on which flying reward icons land.
class IUIIconRewardMoverTargetLink {
 public:
  virtual ~IUIIconRewardMoverTargetLink() = default;
  virtual Ref<SceneObject> IconTransform() const = 0;
  virtual void UpdateCount(int delta) = 0;
};

// Makes its counter known to ItemMovementLauncher while it is shown. Every counter of a type hears of what arrives; the
// icons fly to the one that has been shown longest.
class UIIconRewardMovementTarget : public Component {
 public:
  void Init(Ref<IUIIconRewardMoverTargetLink> link, std::string_view targetType);
  static Ref<UIIconRewardMovementTarget> GetTargetByType(std::string_view targetType);  // in lower case
  Ref<SceneObject> IconTransform() const { return _targetLink->IconTransform(); }
  bool IsValid() const { return _targetLink && !_targetType.empty(); }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnLaunch(const std::string& type, int amount) { OnArrival(type, -amount); }
  void OnArrival(const std::string& type, int amount);

  Ref<IUIIconRewardMoverTargetLink> _targetLink;
  std::string _targetType;
};

}  // namespace zr
