#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "schema/enumerations/common.h"
#include "ui/screens/race_pass/seasons_screen_bar_item.h"

namespace zr {

class CarRankView;
class OwnedCar;
class ScrollView;
class UICarClassIcon;
class UICarSlot;
class UIRewardLootbox;
class UISkinSlot;
class UIStarsView;
class UITimer;
class UIViewPager;
class UnitedRewards;

// The page of the race pass: the strip of rewards, a closer look at the selected one, and the way to the paid pass. The
// strip is built over several frames and then kept.
class SeasonsScreenBattlePassView : public Component {
 public:
  using Model = SeasonsScreenModel::BattlePassModel;

  struct Actions {
    std::function<void()> getPass, getLevel;
    SeasonsScreenBarItem::OnCollect collect;
    std::function<void(schema::CarBaseId)> carReward;
    std::function<void(const std::shared_ptr<OwnedCar>&)> skinReward;
    std::function<void()> timeEnds;
  };

  void Init(const Actions& actions);
  Routine Repaint(Model model);

  static void Describe(FieldTable& table);

 private:
  void RepaintNextReward(const std::string& item);
  void DropCellsOfAnotherSeason(const Model& model);
  void AddCell(const Model& model, size_t position);
  void ScrollToPlayer(const Model& model);

  // --- settings ---
  Ref<SeasonsScreenBarItem> _barItemPrefab;
  Ref<SceneObject> _emptyItemPrefab, _lineItemPrefab;
  Ref<AnchoredRect> _barContent;
  Ref<ScrollView> _scroll;
  float _scrollShift = 0;  // canvas units
  Ref<Button> _rewardCarButton, _rewardSkinButton;
  Ref<UITimer> _endsTimer;
  Ref<SceneObject> _nextRewardHolder, _skinHolder, _carHolder;
  Ref<UnitedRewards> _nextReward;
  Ref<UIRewardLootbox> _nextLootbox;
  Ref<UISkinSlot> _skinIcon;
  Ref<UICarSlot> _carIcon;
  Ref<UIStarsView> _carStartsView;
  Ref<CarRankView> _rankView;
  Ref<UICarClassIcon> _carClassIcon;  // may be missing
  Ref<Button> _sliderGetButton, _sliderUpgradeButton;
  Ref<UIViewPager> _viewPagerHolder;

  // --- state ---
  std::vector<SeasonsScreenModel::RewardPlace> _places;  // for which the strip is built
  std::vector<Ref<SeasonsScreenBarItem>> _items;
  std::vector<Ref<SceneObject>> _emptyAndLineItems;
  std::function<void()> _onTimeEnds, _getLevel;
  SeasonsScreenBarItem::OnCollect _collect;
  bool _autoScrollUsed = false;
  schema::CarBaseId _rewardCarBaseId = schema::CarBaseId::None;
  std::shared_ptr<OwnedCar> _rewardSkinCar;
};

}  // namespace zr
