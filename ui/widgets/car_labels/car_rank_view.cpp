/*
 * Writes a car's rank into a label, with colours or arrows that tell how it compares. The
 * overloads for a car and for a reward item gather Numbers and end in Set(const Numbers&), which
 * chooses one of three layouts; SetWithDelta writes the label directly. In an event outside
 * multiplayer the rank is computed for the car class that the event recommends. Ratings come from
 * RatingManager and collection bonuses are added on top.
 */
#include "ui/widgets/car_labels/car_rank_view.h"

#include "foundation/settings/gameplay_settings.h"
#include "meta/bonuses/bonus_lists.h"
#include "meta/bonuses/bonus_manager.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_events_manager.h"
#include "meta/upgrades/upgrade_manager.h"
#include "race/session/flow/race_end_controller.h"
#include "server/cars/rating_manager.h"
#include "server/profile/owned_car.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/change_arrows.h"
#include "ui/widgets/reward_data/drop_reward_item_data.h"

namespace zr {

template struct Registered<CarRankView>;

// Its page counts how well a car's class suits it, and so does its race, which a restart loads without that page.
static GameEventPtr EventToCountFor() {
  // Null means that the car's plain rank is shown. An event open in the menu takes precedence over
  // the raced one, and multiplayer ignores both.
  if (RaceEndController::IsMultiplayer()) return {};
  if (GameEventPtr event = MenuSelection::Current().OpenEvent()) return event;
  const Ref<GameEventsManager> events = GameEventsManager::Instance();
  return events ? events->RacedEvent() : nullptr;
}

void CarRankView::Set(const Numbers& numbers) {
  SetChangeArrows(_arrows, 0, _positiveColor, _negativeColor);  // lists reuse their cards for other races
  // The maximum wins over a recommended rank, and the plain rank comes last. Here the sign of
  // delta colours the rank instead of setting arrows. Rank 520, maximum 900 and gain 12 read as
  // 520+12/900 in the default text; a gain below 1, `none` included, is left out.
  if (numbers.maxRank >= 0) {
    const Color color = numbers.delta == 0 ? Color{} : numbers.delta < 0 ? _negativeColor : _positiveColor;
    SetTextSafe(_label, Format(_withMaxRankText, numbers.rank, numbers.maxRank,
                               numbers.levelGain >= 1 ? Format("+{0}", numbers.levelGain) : "",
                               ToHexRGB(_deltaLevelColor), ToHexRGB(color)));
  } else if (numbers.recommendedRank >= 0) {
    SetTextSafe(_label,
                UIColor::GetColoredString(
                    AmountText(numbers.rank),
                    GetRecommendedRankHexColor(numbers.rank, numbers.recommendedRank, numbers.raceType)));
  } else {
    SetTextSafe(_label, AmountText(numbers.rank));
    // Only this layout shows arrows; in the other two they stay at the 0 set above.
    SetChangeArrows(_arrows, numbers.delta, _positiveColor, _negativeColor);
  }
}

void CarRankView::Set(const OwnedCar& car, bool withMax, bool withLevelGain) {
  // No recommended rank is filled in, so a car ends up in the layout with the maximum or in the
  // plain one.
  Numbers numbers{.rank = car.Rank(),
                  .maxRank = withMax ? MaxRank(car) : none,
                  .levelGain = withLevelGain ? LevelGain(car) : none};
  if (const GameEventPtr event = EventToCountFor()) {
    const schema::CarClass needed = event->ClassRecommendation();
    numbers.delta = RatingManager::GetNormilizeBonusRating(car.ModelId(), needed);
    numbers.rank = RatingManager::GetRating(car.ModelId(), car.Level(), car.Stars(), needed);
  }
  // Added after the event may have replaced the rank, or the assignment would lose it. A class
  // rating of 640 with a gain of 15 shows 655.
  numbers.rank += BonusManager::Instance().GetOverallBonusCarRankGain(car.BaseId());
  Set(numbers);
}

void CarRankView::Set(const DropRewardItemData* item) {
  const CarInfo::DataPtr data = DropRewardItemCarData::ShowFor(item, Object());
  // Without data or a matching car, the label and the arrows keep what they had.
  if (const auto car = data ? CarInfo::GetCarByModel(data->model) : nullptr) Set(*car);
}

void CarRankView::SetWithDelta(int rank, int delta) {
  // A rank below 1 is left out, so 0 and 15 show just the +15. The default text holds the plus
  // sign, and the arrows are not touched.
  SetTextSafe(_label, Format(_withRankDeltaText, rank < 1 ? "" : AmountText(rank), delta));
}

std::string CarRankView::GetRecommendedRankHexColor(int rank, int recommendedRank, RaceType raceType) const {
  using enum RankDeltaSettings::RankType;
  const auto type = GameplaySettings::RankDelta().GetRankType(rank, recommendedRank, raceType);
  // Whatever is neither medium nor low gets the positive colour. The # is added here, whereas the
  // label's own format text already contains it.
  return "#" + ToHexRGB(type == Medium ? _mediumColor : type == Low ? _negativeColor : _positiveColor);
}

int CarRankView::MaxRank(const OwnedCar& car) {
  constexpr int maxStars = 7;
  // The car's present level and stars play no part, so the result depends on its model and base id
  // alone.
  return RatingManager::GetRating(car.ModelId(), UpgradeManager::MaxCarLevel(), maxStars) +
         CollectionsUtils::GetCarMaxBonusesRank(car.BaseId());
}

int CarRankView::LevelGain(const OwnedCar& car) {
  if (car.Level() == UpgradeManager::MaxCarLevel()) return none;
  // Compares the next level at the same stars with the present rank: 512 against 500 gives 12. No
  // class is passed, so an event does not change the gain.
  return RatingManager::GetRating(car.ModelId(), car.Level() + 1, car.Stars()) - car.Rank();
}

void CarRankView::Describe(FieldTable& table) {
  table.Field("label", &CarRankView::_label);
  table.Field("arrows", &CarRankView::_arrows, "none");
  table.Field("positiveColor", &CarRankView::_positiveColor);
  table.Field("mediumColor", &CarRankView::_mediumColor);
  table.Field("negativeColor", &CarRankView::_negativeColor);
  table.Field("deltaLevelColor", &CarRankView::_deltaLevelColor);
  table.Field("withMaxRankText", &CarRankView::_withMaxRankText);
  table.Field("withRankDeltaText", &CarRankView::_withRankDeltaText);
}

}  // namespace zr
