#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "meta/global_events/engine/global_event_controller.h"
#include "meta/global_events/roulette/roulette_prizes.h"
#include "schema/enumerations/common.h"
#include "schema/types/global_events.h"

namespace zr::schema {
struct TGEDrawRouletteResponse;
}

namespace zr {

// What the tab and the popups need of a roulette. The counts are draws: a good or best prize comes at the latest when
// the current count reaches the maximum.
class IGlobalEventRoulette {
 public:
  using Cell = RouletteCell;
  using Rewards = std::vector<std::string>;
  using OnDrawn = std::function<void(const schema::TGEDrawRouletteResponse&)>;

  virtual ~IGlobalEventRoulette() = default;

  virtual std::vector<Cell> GetRouletteCells() const = 0;
  // A single draw takes the free attempt if there is one. The reply's profile is applied before either callback.
  virtual void Draw(int amount, OnDrawn onSuccess, std::function<void()> onFail) const = 0;
  virtual bool HasFreeAttempt() const = 0;
  virtual int GetMaxBestAttemptsCount() const = 0;
  virtual int GetCurrentBestAttemptsCount() const = 0;
  virtual int GetMaxGoodAttemptsCount() const = 0;
  virtual int GetCurrentGoodAttemptsCount() const = 0;
  virtual int MultiDrawCount() const = 0;
  virtual bool IsEnoughTickets(bool multi) const = 0;               // the free attempt pays for a single draw
  virtual const Rewards& GetRewardsInfo() const = 0;                // every prize
  virtual const std::vector<double>& GetRewardChances() const = 0;  // of each of those, from 0 to 1
  virtual Rewards GetUncommonRewards(const Rewards& rewards) const = 0;
  virtual int GetStarsForReward(const std::string& reward) const = 0;
};

// One of the two roulettes of a global event. It reads the profile anew for every question, so it can be made and
// dropped at any time. Only the first has a free attempt, once in 24 hours.
class GlobalEventRoulette : public IGlobalEventRoulette {
 public:
  // Throws std::out_of_range when the event has no such roulette.
  GlobalEventRoulette(int index, GlobalEventRow event);

  static std::shared_ptr<schema::TGERouletteSettings> GetSettings(schema::GlobalEvent event, int index);
  static schema::TPlayerRouletteState GetState(schema::GlobalEvent event, int index);
  static bool IsEnoughTickets(const schema::TGERouletteSettings& settings, bool multi);

  std::vector<Cell> GetRouletteCells() const override { return Prizes().Board(); }
  void Draw(int amount, OnDrawn onSuccess, std::function<void()> onFail) const override;
  bool HasFreeAttempt() const override;
  int GetMaxBestAttemptsCount() const override { return _settingsPrefab->bestAttempts; }
  int GetCurrentBestAttemptsCount() const override { return State().attemptsSinceBest; }
  int GetMaxGoodAttemptsCount() const override { return _settingsPrefab->goodAttempts; }
  int GetCurrentGoodAttemptsCount() const override { return State().attemptsSinceGood; }
  int MultiDrawCount() const override { return _settingsPrefab->multiDrawAttempts; }
  bool IsEnoughTickets(bool multi) const override;
  const Rewards& GetRewardsInfo() const override { return _settingsPrefab->commonRewards; }
  const std::vector<double>& GetRewardChances() const override { return _settingsPrefab->commonChances; }
  Rewards GetUncommonRewards(const Rewards& rewards) const override;
  int GetStarsForReward(const std::string& reward) const override { return Prizes().Stars(reward); }

 private:
  RoulettePrizes Prizes() const;
  schema::TPlayerRouletteState State() const { return GetState(_globalEventPrefab->eventId, _rouletteIndex); }

  std::string _rouletteId;
  int _rouletteIndex;
  GlobalEventRow _globalEventPrefab;
  std::shared_ptr<schema::TGERouletteSettings> _settingsPrefab;
};

}  // namespace zr
