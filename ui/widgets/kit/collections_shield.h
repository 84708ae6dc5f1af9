#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "meta/bonuses/bonus_manager.h"
#include "platform/scene/object.h"

namespace zr {

class Button;
class Image;
class Sprite;

// A small shield with the sign of a category of collection bonuses. Its layout is ui/widgets/collections_shield.
class CollectionsSmallShieldView : public Component {
 public:
  struct Icon {
    BonusCategoryType type = BonusCategoryType::None;
    Color color;  // of the shield
    std::shared_ptr<Sprite> sprite;
    static void Describe(FieldTable& table);
  };

  void Init(std::function<void()> onClick);  // only the first call after ResetView counts
  void ResetView();
  void Repaint(BonusCategoryType category);  // hides it for a category without an icon

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> _btn;
  Ref<Image> shield, icon;
  std::vector<Icon> icons;

  std::function<void()> _onClick;
  bool _isInitialized = false;
};

}  // namespace zr
