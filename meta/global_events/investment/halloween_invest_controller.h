#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "platform/core/notification.h"
#include "schema/enumerations/common.h"
#include "schema/types/seasonal_event.h"

namespace zr::schema {
struct ServerProfile;
}

namespace zr {

// What the seasonal investment tab needs. Days count from 0. A car model is the one that gets universal parts, or None.
class IHalloweenInvestController {
 public:
  using TaskType = schema::THalloweenDailyTaskType;
  using Chain = std::vector<std::shared_ptr<schema::THalloweenInvestmentTask>>;
  // The caller applies the profile once it has shown the rewards.
  using OnRewarded = std::function<void(std::shared_ptr<schema::ServerProfile> profile)>;

  Notification<> onUpdate;  // after every successful check and claim

  virtual ~IHalloweenInvestController() = default;

  virtual int GetVaziruruRequired(TaskType type) const = 0;  // Coin to buy on a day
  virtual std::shared_ptr<schema::THalloweenInvestment> GetVaziruruInvestment(int day) const = 0;
  virtual Chain GetInvestmentTask(TaskType type) const = 0;     // in the order of the configuration
  virtual int GetDepositCurrentCount(TaskType type) const = 0;  // days on which the target was reached
  virtual void Check() = 0;
  // Claims the reward of a day.
  virtual void RewardUpTask(const std::string& day, TaskType type, schema::CarModel model,
                            OnRewarded onSuccess) = 0;
  virtual bool IsTaskRewarded(const std::string& id) const = 0;
  // Claims the reward of a chain target.
  virtual void RewardDownTask(const std::string& id, schema::CarModel model, OnRewarded onSuccess) = 0;
  virtual bool HasNotification() const = 0;
  virtual int CurrentDayNum() const = 0;               // whole periods of 24 hours since the start
  virtual std::string GetDayByNum(int day) const = 0;  // "dd.MM.yyyy"
};

// The investment of the seasonal event: the same game as in a global event, with the same targets on every day. Each of
// its three calls is ignored while one of its kind is on its way.
class HalloweenInvestController : public Living, public IHalloweenInvestController {
 public:
  int GetVaziruruRequired(TaskType type) const override;
  std::shared_ptr<schema::THalloweenInvestment> GetVaziruruInvestment(int day) const override;
  Chain GetInvestmentTask(TaskType type) const override;
  int GetDepositCurrentCount(TaskType type) const override;
  void Check() override;
  void RewardUpTask(const std::string& day, TaskType type, schema::CarModel model,
                    OnRewarded onSuccess) override;
  bool IsTaskRewarded(const std::string& id) const override;
  void RewardDownTask(const std::string& id, schema::CarModel model, OnRewarded onSuccess) override;
  bool HasNotification() const override;
  int CurrentDayNum() const override;
  std::string GetDayByNum(int day) const override;

 private:
  static DateTime GetEventStartDate();

  bool _checkInProgress = false, _rewardTaskInProgress = false, _rewardInvestmentInProgress = false;
};

}  // namespace zr
