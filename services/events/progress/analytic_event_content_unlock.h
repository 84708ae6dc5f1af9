#pragma once

#include <optional>
#include <string>

#include "schema/enumerations/common.h"
#include "server/upward/pick_up_analytics.h"
#include "services/analytics/base_analytic_event.h"

namespace zr::schema {
struct LootboxInfo;
struct TTrophyRoadMilestone;
}  // namespace zr::schema

namespace zr {

// Sends "content_unlock" for every reward that the player picks up outside a race. A feature calls the Before entry when
// the player asks for the reward, and its partner when the reward has arrived. The server calls report unlocked cars
// and picked-up lootboxes themselves, through PickUpAnalytics.
class AnalyticEventContentUnlock : public BaseAnalyticEvent<AnalyticEventContentUnlock>,
                                   public PickUpAnalytics {
 public:
  static void BeforePickUpLootbox(const schema::LootboxInfo& box);

  static void BeforePickUpTrophyRoadReward();
  static void PickUpTrophyRoadReward(const schema::TTrophyRoadMilestone& milestone);
  static void BeforePickUpTrophyRoadLootbox();  // the milestone's event is sent when its box is opened

  static void BeforePickUpWildcard(int tier = -1);  // -1: a league wildcard, which has no tier
  static void PickUpWildcard(schema::CarBaseId car);

  static void BeforePickUpStarCar() { Before(); }
  static void PickUpStarCar();
  static void BeforePickUpLeagueCover() { Before(); }
  static void AfterPickUpLeagueCover() { PickUp(nullptr); }
  static void BeforePickUpTrophyRestoration();
  static void PickUpTrophyRestoration() { PickUp("trophy_restoration"); }
  static void BeforePickPreRegistration() { Before(); }
  static void PickPreRegistration() { PickUp("android_preregistration"); }
  static void BeforeSpecialEventEnds();
  static void PickUpSpacialEventEndReward();

  struct Chapter {
    std::optional<schema::CarTier> tier;
    schema::CarClass carClass = {};
    int number = 0;
  };
  static void BeforePickUpCampaignChapterReward(const std::optional<Chapter>& chapter, int stageIndex);
  static void PickUpCampaignChapterReward();

  struct SpecialEvent {
    struct Global {
      static void BeforePickUp() { Before(); }
      // These two overlap with other pick-ups: a roulette's prizes wait until the player collects them, and a bingo task
      // ends by itself.
      static void BeforeRoulettePickUp();
      static void BeforeBingoTaskPickUp();
      static void MainScreenRewardPickUp() { GlobalPickUp("main_screen_reward"); }
      static void AdPickUp() { GlobalPickUp("video_offer", "special_event_shop_video"); }
      static void RoulettePickUp(const std::string& name);
      static void BingoTaskPickUp(const std::string& id);
      static void BingoLinePickUp(const std::string& id) { GlobalPickUp("bingo_line", id); }
      static void BingoCompletePickUp() { GlobalPickUp("bingo_complete"); }
      static void InvestmentPickUp(const std::string& id) { GlobalPickUp("investment", id); }
      static void InvestmentChainPickUp(const std::string& id) { GlobalPickUp("investment_chain", id); }
    };
  };

  void OnCreated() override { Upward<PickUpAnalytics>::Offer(this); }

 private:
  void BeforePickUpCar() override;
  void PickUpCar(schema::CarBaseId carId, int xpGained) override;
  void PickUpLootbox(const schema::TFund& paid, int boxIdx) override;

  static void Before(const Json::Object& fields = {}, const std::string& key = {});
  static void PickUp(const Json& contentType, const Json::Object& fields = {}, const std::string& key = {});
  static void GlobalPickUp(std::string_view contentType, const std::string& contentId = {},
                           const std::string& key = {});
};

}  // namespace zr
