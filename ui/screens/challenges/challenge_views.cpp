/*
 * Paints where a challenge's race is, how long it lasts, the player's car and the price, and
 * connects the buttons. InitRace comes first, since it sets up the car view and the button
 * actions; RepaintRace then shows a model whose place and tickets were filled in by SetPlace and
 * SetTicketsCount. RaceClickGuard works apart from the view and keeps only the time of the last
 * accepted tap.
 */
#include "ui/screens/challenges/challenge_views.h"

#include "platform/core/time.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

void ChallengeViewModel::SetPlace(const std::string& scene, std::string city, std::string track) {
  // This must stay above the moves, as it still reads the track.
  cityIcon = IconManager::CityIconOf(scene, track);
  cityName = std::move(city);
  trackName = std::move(track);
}

void ChallengeViewModel::SetTicketsCount(int count) {
  ticketsCount = count;
  // Holds for the moment of the call only, so it has to be set again once the tickets change.
  enoughTickets = Profile::Instance()->Tickets().Current() >= count;
}

void ChallengeView::InitRace(RaceInfoPlayerCarView::GoToCars goToCars, Action onCityInfo, Action onRace,
                             Action onLockedRace) {
  _carView->Init(std::move(goToCars));
  UIHelper::SetAction(_collectionBonusesCityInfoButton, this, std::move(onCityInfo));
  UIHelper::SetAction(_raceButton, this, std::move(onRace));
  UIHelper::SetAction(_lockedRaceButton, this, [this, onLockedRace] {
    _analyticsContext.SendEvent();
    onLockedRace();
  });
  _analyticsContext.Reset();
}

void ChallengeView::RepaintRace(const ChallengeViewModel& model, const RaceInfoPlayerCarViewModel& car) {
  // The derived view has to set _onTimeEnds before this, or the timer gets an empty callback.
  _endsTimer->Init(model.endsTimestamp, {}, _onTimeEnds);
  _carView->Repaint(car);
  _cityNameLabel->text = Localize(model.cityName);
  IconManager::GetCityIconAsync(model.cityIcon, IconInto(_cityIcon));
  _eventNameLabel->text = Localize(model.trackName);
  RepaintPrice(*_ticketsLabel, model.ticketsCount, model.enoughTickets);
  // The two buttons are a pair: when the car doesn't fit, the locked one appears to take the tap.
  _raceButton->interactable = car.isAvailable;
  SetActiveSafe(_lockedRaceButton, !car.isAvailable);
}

void ChallengeView::RepaintPrice(FormatLabel& label, int count, bool isEnough) const {
  label.SetText(count, ToHexRGB(isEnough ? Color() : _notEnoughTicketsColor));
}

void ChallengeView::Describe(FieldTable& table) {
  using T = ChallengeView;
  table.Field("carView", &T::_carView).Field("endsTimer", &T::_endsTimer).Field("cityIcon", &T::_cityIcon);
  table.Field("cityNameLabel", &T::_cityNameLabel).Field("eventNameLabel", &T::_eventNameLabel);
  table.Field("ticketsLabel", &T::_ticketsLabel).Field("notEnoughTicketsColor", &T::_notEnoughTicketsColor);
  table.Field("raceButton", &T::_raceButton).Field("lockedRaceButton", &T::_lockedRaceButton);
  table.Field("collectionBonusesCityInfoButton", &T::_collectionBonusesCityInfoButton);
}

bool RaceClickGuard::Accept() {
  // Counts from the last accepted tap, so a refused one doesn't prolong the wait. Of taps at 10.0,
  // 10.3 and 10.6 seconds, the first and the third get through.
  if (Time::Now() - _onRaceLastTimeCalled < onRaceClickCooldown) return false;
  _onRaceLastTimeCalled = Time::Now();
  return true;
}

}  // namespace zr
