#pragma once

#include <string>
#include <vector>

#include "services/analytics/base_analytic_event.h"
#include "services/analytics/free_and_paid.h"
#include "services/events/economy/shop_section.h"

namespace zr {

// Sends one "expense" event for every currency or material that the player spends. A feature calls BeforeExpense before
// it asks the game server, and Expense when the answer is applied.
class AnalyticEventExpense : public BaseAnalyticEvent<AnalyticEventExpense> {
 public:
  // clang-format off
  // The members' names are the texts of "source".
  enum class SourceType {
    unknown, shop_dailyDeals, shop_boxes, shop_tickets, shop_sc, race_start, car_level_up, car_star_up, shop_token,
    shop_skins, season_road, league_box_open, trophy_restore,
  };
  // clang-format on

  static void BeforeExpense();
  // Sections that are not paid with game currency send nothing.
  static void Expense(ShopSection section, const std::string& sourceId, schema::TCashType currency,
                      int amount);
  static void Expense(SourceType source, const std::string& sourceId, schema::TCashType currency, int amount);
  // Reports the first currency of the price.
  static void Expense(SourceType source, const std::string& sourceId, const schema::TFund& price);
  static void Expense(SourceType source, const std::string& sourceId, const std::vector<std::string>& items);
  static void Expense(SourceType source, const std::string& sourceId, const std::string& itemId, int amount);

 private:
  AnalyticFreeAndPaid _freeAndPaid;
};

}  // namespace zr
