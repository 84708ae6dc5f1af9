#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "meta/global_events/engine/global_event_controller.h"
#include "platform/core/life.h"
#include "schema/enumerations/common.h"
#include "schema/types/global_events.h"

namespace zr::schema {
struct ServerProfile;
struct ShopItem;
}  // namespace zr::schema

namespace zr {

// What the investment tab needs of an event's investment. Days count from 0. A car model is the one that gets
// universal parts, or None. A claim that is refused or lost calls nobody back.
class IGlobalEventInvestController {
 public:
  enum class InvestTypes { Big, Small };
  using Rows = std::vector<std::shared_ptr<schema::TGEInvestmentTask>>;
  // The caller applies the profile once it has shown the rewards, and then calls `onComplete`.
  using OnChainRewarded =
      std::function<void(std::shared_ptr<schema::ServerProfile> profile, std::function<void()> onComplete)>;

  virtual ~IGlobalEventInvestController() = default;

  virtual int CurrentDayNum() const = 0;  // keeps growing after the last day
  virtual std::shared_ptr<schema::TInvestmentDailyState> GetVaziruruInvestmentState(int day) const = 0;
  virtual const Rows& GetDailyInvestmentPrefabs(InvestTypes type) const = 0;  // one for each day
  virtual schema::TInvestmentDailyTask GetDailyInvestmentState(InvestTypes type, int day) const = 0;
  virtual Rows GetInvestmentTaskPrefabs(
      InvestTypes type) const = 0;                                 // the chain's targets, the nearest first
  virtual int GetInvestmentTaskCount(InvestTypes type) const = 0;  // days on which the target was reached
  virtual void Check(std::function<void()> onSuccess) = 0;
  virtual std::vector<std::string> GetRewardedInvestmentTasks() const = 0;
  virtual void RewardDailyTask(InvestTypes type, const std::string& date, schema::CarModel model,
                               std::function<void()> onSuccess) = 0;
  virtual void RewardTask(const std::string& id, schema::CarModel model, OnChainRewarded onSuccess) = 0;
  virtual std::string GetDayByNum(int day) const = 0;                 // "dd.MM.yyyy"
  virtual std::shared_ptr<schema::ShopItem> GetShopItem() const = 0;  // the event's pack; may be none
};

// The investment of one global event. The Coin bought on each day counts towards a small and a big target, and the days
// on which a target was reached count towards two chain targets of its size. The server keeps all state; every answer
// is read from the profile anew. An event without investment rows has no days and no badge.
class GlobalEventInvestController : public Living,
                                    public IGlobalEventController,
                                    public IGlobalEventInvestController {
 public:
  static constexpr size_t chainTargetsPerSize = 2;
  static std::string InvestTypeToId(InvestTypes type);

  void Update() override;
  void SetEventType(GlobalEventRow event) override;
  void Stop() override {}
  bool HasNotification() const override;

  DateTime GetEventStartDate() const;
  int GetCompletedTasksCount() const;  // chain targets that are reached
  Rows GetInvestmentTaskPrefabs(const std::string& dailyTaskId) const;

  int CurrentDayNum() const override;
  std::shared_ptr<schema::TInvestmentDailyState> GetVaziruruInvestmentState(int day) const override;
  const Rows& GetDailyInvestmentPrefabs(InvestTypes type) const override;
  schema::TInvestmentDailyTask GetDailyInvestmentState(InvestTypes type, int day) const override;
  Rows GetInvestmentTaskPrefabs(InvestTypes type) const override;
  int GetInvestmentTaskCount(InvestTypes type) const override;
  void Check(std::function<void()> onSuccess) override;
  std::vector<std::string> GetRewardedInvestmentTasks() const override;
  void RewardDailyTask(InvestTypes type, const std::string& date, schema::CarModel model,
                       std::function<void()> onSuccess) override;
  void RewardTask(const std::string& id, schema::CarModel model, OnChainRewarded onSuccess) override;
  std::string GetDayByNum(int day) const override;
  std::shared_ptr<schema::ShopItem> GetShopItem() const override;

 private:
  std::shared_ptr<schema::TPlayerEventState> PlayerState() const;  // none until the server has made it

  GlobalEventRow _globalEventPrefab;
  Rows _dailyVaziruruBigTaskPrefabs, _dailyVaziruruSmallTaskPrefabs, _multiDailyTaskPrefabs;
};

}  // namespace zr
