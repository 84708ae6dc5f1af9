/*
 * Declares the card, day and task views of a global event's investment. The tab fills a Target for
 * each size and passes both to a day view, which repaints its two cards. The task view shows the
 * chain targets by index instead.
 */
#pragma once

#include "ui/framework/lists/ui_pool.h"
#include "ui/screens/global_events/investment/invest_views.h"

namespace zr {

class Button;
class UICurrencyCardHolder;
class UILootboxCardHolder;

// One daily target of a global event's investment. No day is locked by its date: the amount alone decides.
class GlobalEventInvestCardView : public InvestCardView {
 public:
  // Holds all that a card needs to know of its target, so the card itself stays free of the
  // controller.
  struct Target {
    int required = 0;  // Coin
    // Outranks the amount: a taken target hides its button however much was bought.
    bool isTaken = false;
    std::vector<std::string> rewards;
    // Must be set, since a click calls it unchecked and an empty std::function throws.
    std::function<void()> onCollect;
  };

  void Repaint(int bought, const Target& target);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void ReleaseIcons();

  Ref<Button> _collectBtn;
  Ref<UICurrencyCardHolder> _currencyRewardProto;
  Ref<UILootboxCardHolder> _lootboxRewardProto;

  UIPool<UICurrencyCardHolder> _currencyRewardsPool;
  UIPool<UILootboxCardHolder> _lootboxRewardsPool;
  // Replaced at each repaint, so a click claims the target shown last.
  std::function<void()> _onCollect;
};

class GlobalEventInvestDayView : public InvestDayView {
 public:
  using Target = GlobalEventInvestCardView::Target;

  void Repaint(int day, bool isToday, int bought, const Target& small, const Target& big);
  static void Describe(FieldTable& table);

 private:
  Ref<GlobalEventInvestCardView> _cardBig, _cardSmall;
};

class GlobalEventInvestTaskView : public InvestTaskView {
 public:
  struct TaskRewardData {
    Ref<Label> countLabel;
    Ref<SceneObject> rewardHolder;
    static void Describe(FieldTable& table);
  };

  // The index picks the place in _rewardsData and must be below its size.
  void SetReward(size_t index, const std::string& reward, int reached, int required, bool isTaken,
                 OnCollect onCollect);
  static void Describe(FieldTable& table);

 private:
  std::vector<TaskRewardData> _rewardsData;  // one for each target
};

}  // namespace zr
