#pragma once

#include <functional>
#include <string>

#include "platform/scene/object.h"
#include "services/events/race/race_start_denied.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/campaign/race_info/race_info_player_car_view.h"

// What the screens of the daily and the weekly challenge have in common.
namespace zr {

class Image;
class UITimer;

// For the keys of the days' names. It counts as std::chrono::weekday does.
enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

struct ChallengeViewModel : ScreenViewModel {
  int32_t endsTimestamp = 0;  // Unix seconds
  std::string cityName, trackName, cityIcon;
  int ticketsCount = 0, autoraceTicketsCount = 0;  // the prices
  bool enoughTickets = false, enoughAutoraceTickets = false;

  void SetPlace(const std::string& scene, std::string city, std::string track);
  void SetTicketsCount(int count);
};

// Where the race is, how long it is on offer, the player's car, and the race button with its price.
class ChallengeView : public Component {
 public:
  using Action = std::function<void()>;

  void ResetView() { _carView->ResetView(); }

  static void Describe(FieldTable& table);

 protected:
  void InitRace(RaceInfoPlayerCarView::GoToCars goToCars, Action onCityInfo, Action onRace,
                Action onLockedRace);
  void RepaintRace(const ChallengeViewModel& model, const RaceInfoPlayerCarViewModel& car);
  void RepaintPrice(FormatLabel& label, int count, bool isEnough) const;

  Action _onTimeEnds;
  AnalyticsContextRaceStartDenied _analyticsContext;

 private:
  Ref<RaceInfoPlayerCarView> _carView;
  Ref<UITimer> _endsTimer;
  Ref<Image> _cityIcon;
  Ref<Label> _cityNameLabel, _eventNameLabel;
  Ref<FormatLabel> _ticketsLabel;  // {0} is the price, {1} its colour
  Color _notEnoughTicketsColor;
  Ref<Button> _raceButton, _lockedRaceButton, _collectionBonusesCityInfoButton;
};

// Lets one tap in half a second through, so that a double tap starts and pays for one race.
class RaceClickGuard {
 public:
  static constexpr double onRaceClickCooldown = 0.5;  // seconds

  bool Accept();

 private:
  double _onRaceLastTimeCalled = 0;  // game time
};

}  // namespace zr
