#pragma once

#include <memory>

#include "schema/types/seasonal_event.h"
#include "ui/screens/global_events/investment/invest_views.h"

namespace zr {

class Button;
class IHalloweenInvestController;
class RewardCardHolder;

// One daily target of the seasonal investment. The server's completion decides whether it can be claimed.
class HalloweenInvestCardView : public InvestCardView {
 public:
  // The state may be missing. Purchases count for today's target only.
  void Repaint(std::string day, schema::THalloweenDailyTaskType type, std::vector<std::string> rewards,
               const std::shared_ptr<schema::THalloweenDailyTaskState>& state, int bought, int required,
               bool isToday);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void Collect();

  // --- settings ---
  Ref<Button> _btnCollect, _btnAdd;
  Ref<RewardCardHolder> _currencyRewardProto, _lootobxRewardProto;
  Ref<SceneObject> _plusHolder;

  // --- state ---
  IHalloweenInvestController* _controller = nullptr;  // outlives every screen
  std::vector<Ref<RewardCardHolder>> _objectsCache;
  schema::THalloweenDailyTaskType _taskType = {};
  std::vector<std::string> _rewards;
  std::string _day;  // "dd.MM.yyyy"
};

class HalloweenInvestDayView : public InvestDayView {
 public:
  // Without a row it keeps the one that it has.
  void Repaint(int day, bool isToday, std::shared_ptr<schema::THalloweenTaskReward> row = {});
  static void Describe(FieldTable& table);

 private:
  Ref<HalloweenInvestCardView> _cardBig, _cardSmall;
  std::shared_ptr<schema::THalloweenTaskReward> _taskReward;
};

class HalloweenInvestTaskView : public InvestTaskView {
 public:
  // Universal parts become that model's own.
  static std::vector<std::string> ConvertRevards(const std::vector<std::string>& rewards,
                                                 schema::CarModel model);

  void Repaint(schema::THalloweenDailyTaskType type);
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _firstTaskCount, _secondTaskCount;
  Ref<SceneObject> _rewardsHolderLeft, _rewardsHolderRight;
};

}  // namespace zr
