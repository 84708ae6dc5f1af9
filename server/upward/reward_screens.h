#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/upward.h"
#include "server/rules/currencies.h"

namespace zr {

// Opens the screen on which the player collects rewards. Without screens they count as collected at once.
class RewardScreens {
 public:
  class Absent;
  enum class RewardType { Congrats, Events, AdsX2, AdsX3 };
  struct Desc {
    bool onlyFirstStep = false;
    std::string additionalText;
    std::string additionalCurrencyReward;
  };
  // Runs after an ad was watched. It hands on what the ad has added, then tells whether the server failed (null: no).
  using OnAdShown = std::function<void(std::function<void(const ItemList&)> onRewards,
                                       std::function<void(const std::exception*)> onDone)>;
  struct Request {
    ItemList rewards;
    std::vector<std::string> goals;
    RewardType rewardType = RewardType::Congrats;
    std::function<void()> onCollect;  // may be empty
    OnAdShown onAdSuccessShown;       // empty: no ad is offered
    Desc desc;
    bool filterCars = true;    // cars are left to the unboxing
    bool isAnnounced = false;  // a window names them already, so a toast would say it again
    std::string reason;        // what a toast calls them, in the player's language; may be empty
  };

  virtual ~RewardScreens() = default;

  virtual void Open(Request request) = 0;
};

class RewardScreens::Absent : public RewardScreens {
  void Open(Request request) override {
    if (request.onCollect) request.onCollect();
  }
};

}  // namespace zr
