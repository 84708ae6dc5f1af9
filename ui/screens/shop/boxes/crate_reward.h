#pragma once

#include <memory>
#include <string>

#include "platform/scene/object.h"

namespace zr::schema {
struct TCrateRewardInfo;
}

namespace zr {

class Button;
class Image;
class Label;

// The bar that fills with the crate points of bought boxes, and the button that trades a full bar for a car or for
// parts. The game server names the reward along with the discounts.
class ShopItemBoxLootboxCrateReward : public Component {
 public:
  static std::shared_ptr<schema::TCrateRewardInfo> GetInfo();  // null until the server has told
  void Repaint();
  void OnClick();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintReward(const schema::TCrateRewardInfo& info);
  void RepaintProgressBar();

  Ref<Label> _titleLabel, _tooltipTitleLabel, _tooltipDescLabel, _carPartsAmountLabel, _starsAmountLabel;
  // Text keys; {0} is the tier.
  std::string _titleCarText = "A {0} car", _titlePartsText = "{0} universal parts";
  std::string _tooltipCarTitleText = "A {0} car", _tooltipPartsTitleText = "{0} universal parts";
  std::string _tooltipCarDescText = "Every box fills the bar. A full bar gives you a {0} car.";
  std::string _tooltipPartsDescText = "Every box fills the bar. A full bar gives you parts for any {0} car.";
  Ref<SceneObject> _carContainerState, _carPartsState;
  Ref<SceneObject> _orangeBkg, _orangeCollectLabel, _frameGlow;  // while it can be claimed
  Ref<SceneObject> _progressBar;
  Ref<Image> _tierRewardIcon, _carPartsIcon, _starsBar;
  Ref<Button> _button;
};

}  // namespace zr
