#pragma once

#include <optional>

#include "server/rules/currencies.h"
#include "ui/widgets/buttons/watch_ad_action_button.h"

namespace zr {

class BaseUIRewardList;

// A list of rewards with the button that multiplies them for an ad.
class UIClaimRewardListWithAds : public Component {
 public:
  Ref<BaseUIRewardList> List() const { return _uiRewardList; }
  void Init(WatchAdActionButton::Actions actions);  // only the first call after ResetView counts
  void SetWatchAdButtonActive(bool active);
  // With `adRewards`, the totals after the ad, the counters run up to them.
  void Repaint(const ItemList& rewards, const std::optional<ItemList>& adRewards = {},
               bool isAdSuccessShown = false);
  void ResetView();
  static void Describe(FieldTable& table);

 private:
  Ref<BaseUIRewardList> _uiRewardList;
  Ref<WatchAdActionButton> _watchAdActionButton;
  bool _isInitialized = false;
};

}  // namespace zr
