#pragma once

#include <string>

#include "platform/canvas/text/label.h"
#include "schema/enumerations/common.h"
#include "ui/widgets/reward_cells/base_reward.h"

namespace zr {

class CommonTooltipView;

// A currency with its name, on a background of its own. Every part is optional. A colour is "#RRGGBB", or empty.
class UICurrencyReward : public BaseUIReward {
 public:
  void RepaintReward(const std::string& itemId, int count, bool adBonus);
  void RepaintLootboxTemplate(const std::string& itemId, int min, int max);
  void SetCountText(int count, const std::string& hexColor = {});
  void SetCountText(const std::string& text, const std::string& hexColor = {});
  void AnimateCounter(int from, int to, const std::string& hexColor = {}) override;

  static std::string LocalizedCurrencyName(std::string_view item);  // empty for another item
  static bool CanDraw(std::string_view itemId);
  static bool SameType(std::string_view currency, schema::TCashType type);
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _valueText, _nameText, _adValueText;
  Ref<Image> _icon, _bkg;
  Ref<SceneObject> _adTooltipButton;
  std::string _resourceIconId = "resource";  // the background of what is no currency
  Ref<CommonTooltipView> _resourceTooltip;
};

std::string MinMaxText(int min, int max);  // "5", or "5-9"

}  // namespace zr
