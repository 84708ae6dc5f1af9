#pragma once

#include <string_view>
#include <vector>

#include "meta/tutorial/blocks/tutorial_ui_items.h"

namespace zr {

// A volume across the road. Once the player's car has driven through it, its steps count as reached until it is destroyed.
class DynamicTutorialTrigger : public Component {
 public:
  static bool IsTriggered(DynamicTutorialBlockType block, std::string_view step);

  void OnTriggerEnter(Collider& other) override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<DynamicTutorialStepReference> _showSettings;
  bool _isTriggered = false;
};

}  // namespace zr
