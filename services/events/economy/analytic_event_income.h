#pragma once

#include <string>
#include <vector>

#include "schema/enumerations/seasons_calls.h"
#include "services/analytics/base_analytic_event.h"
#include "services/analytics/free_and_paid.h"
#include "services/events/economy/shop_section.h"

namespace zr::schema {
struct TCampaignRaceResultResponse;
struct TItems;
}  // namespace zr::schema

namespace zr {

// Sends one "income" event for every item that the player gains. A feature calls BeforeIncome before it asks the game
// server, and one of the others with the reward item strings of the answer.
class AnalyticEventIncome : public BaseAnalyticEvent<AnalyticEventIncome> {
 public:
  enum class EventType { Undefined = 0, IngamePurchase = 1, OfferReward = 3, Reward = 4, Unpack = 5 };
  // clang-format off
  enum class SourceType {
    Undefined, ShopOffer, ShopBoxes, ShopVaziruru, SeasonRoad, SeasonTask, SeasonPass, Tutorial, News,
    ChapterTaskCompleted, ShopDailyDeals, Ad_Reward,
  };
  // clang-format on
  using Items = std::vector<std::string>;

  static void BeforeIncome();
  static void LogOnIncome(EventType type, SourceType source, const std::string& sourceId, const Items& items);
  static void LogOnReward(SourceType source, const std::string& sourceId, const Items& items);
  static void LogOnTutorial(const std::string& sourceId, const Items& items);
  static void LogOnSeasonTaskReward(const std::string& taskId, const Items& items);
  static void LogOnSeasonRoadReward(int level, bool isPremium, const Items& items);
  static void LogOnSeasonUpdateExp(int experience, schema::TSeasonProgressUpdateEventType type,
                                   const std::string& sourceId, bool isPaid);
  static void LogOnOfferReward(ShopSection section, const std::string& productId, const Items& items);
  static void LogOnEndRace(const schema::TCampaignRaceResultResponse& response);
  // A purchase for game currency. Section and product id are those of the shop item's price.
  static void LogOnPurchase(ShopSection section, const std::string& productId, const Items& items, int count);
  static void LogOnPurchase(ShopSection section, const std::string& productId,
                            const std::vector<std::shared_ptr<schema::TItems>>& drops, int count);

 private:
  static void Log(EventType type, const std::string& source, const std::string& sourceId, const Items& items);

  AnalyticFreeAndPaid _freeAndPaid;
};

}  // namespace zr
