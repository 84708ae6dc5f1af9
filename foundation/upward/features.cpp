/*
 * Builds the table that pairs the text of each Feature name with its bit, as a function-local
 * static: the first call constructs it, later calls return the same object.
 */
#include "foundation/upward/features.h"

namespace zr {

template <>
const EnumInfo& EnumOf<Feature>() {
// clang-format off
#define MEMBER(name) {#name, static_cast<int32_t>(Feature::name)}
  // A member added to the enum needs an entry here too, or the table will not know its name.
  static const EnumInfo info(
      "Feature", {MEMBER(Events), MEMBER(Leagues), MEMBER(DailyTasks), MEMBER(DailyRewards), MEMBER(Offers),
                  MEMBER(UnpackFirstCar), MEMBER(Seasons), MEMBER(WeeklyChallenges), MEMBER(Collections),
                  MEMBER(NewUserTasks), MEMBER(ShopDailyDeals), MEMBER(ShopSkins), MEMBER(InboxButton),
                  MEMBER(DailyLogin7), MEMBER(AdsButton), MEMBER(LeagueBox), MEMBER(SkinSelectScreen),
                  MEMBER(CarListScreen), MEMBER(CarUpgradeScreen), MEMBER(NewsPopup), MEMBER(MaxValue)});
#undef MEMBER
  // clang-format on
  return info;
}

}  // namespace zr
