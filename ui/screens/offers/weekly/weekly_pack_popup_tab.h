#pragma once

#include <string>

#include "ui/screens/offers/info/offer_popup_tabs.h"
#include "ui/screens/offers/weekly/offer_reward_placeholder.h"

namespace zr {

class UICarSlot;

// Lists the weekly pack's rewards by name, below its car if it has one.
class OfferWeeklyPackPopupTab : public OfferPopupTab {
 public:
  static void Describe(FieldTable& table);

 private:
  void RepaintReward(const Offer& offer) override;
  void SetRewardListHeight(bool isCarState);
  void RepaintCarState(ItemList& rewards);  // takes the car out
  void RepaintSupplyState(const ItemList& rewards);
  static void SetItemDescription(const std::string& id, OfferRewardPlaceholder& holder, int count);

  Ref<Label> _title;
  Ref<SceneObject> _carStateHolder, _resourcesStateHolder;
  WeeklyRewardIcons _icons;
  std::string _carStateTitle, _supplyStateTitle;    // text keys
  int _heightCarState = 0, _heightSupplyState = 0;  // canvas units, of the list
  Ref<UICarSlot> _carStateCarItem;
  Ref<SceneObject> _supplyRewardsGrid;
  Ref<OfferRewardPlaceholder> _rewardPlaceholder;  // its description takes {0} the count and {1} the name
};

}  // namespace zr
