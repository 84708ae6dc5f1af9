/*
 * Fills two blocks of an event's details: the title with its progress, price and remaining time,
 * and the panel that names the cars admitted. The title is handed its event when painted, but its
 * clock reads the screen's selected event, as the limits do, so the selection has to be set before
 * either is repainted. OnFrame keeps the clock going at a set interval. When the time has run out
 * the title closes the whole screen, so a caller must check after Repaint that the screen is still
 * open.
 */
#include "ui/screens/events/details/event_details_blocks.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/unbiased_time.h"
#include "meta/events/active_game_event.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "server/cars/car_info.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/rules/car_limitation.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/screens/events/details/event_details_screen.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

// --- the title ---

void EventDetailsTitle::Repaint(const GameEventPtr& event) {
  if (!event) return;
  const schema::TGameEventPrefab& record = *event->EventPrefab();
  _eventTypeLabel->text = GetEventLabelText(*event);
  _eventNameLabel->text = Localize(*record.nameInGame);
  _eventNameLabel->color = event->IsChampionship() ? _championshipColor : _regularColor;
  _percentLabel->text = ProgressText(event);
  // The arguments are out of reading order: {1} is the price label and comes first in the text,
  // {0} is the cost.
  _priceLabel->text =
      Format("{1}: <sprite=\"Atlas_for_tags\" name=\"icn_ticket\" color=#FFFFFF> <color=#FFFFFF>{0}</color>",
             *record.costInTickets, Localize(_priceText));
  RepaintRecommendedClass(*event);
  SetActiveSafe(_descriptionLabel, event->IsChampionship());
  _descriptionLabel->text = Localize(*record.description);
  // This comes last because it can hide the screen when the selected event is over.
  UpdateTime();
}

std::string EventDetailsTitle::GetEventLabelText(const ActiveGameEvent& event) const {
  // Being a championship outranks the special flag, so an event that is both gets the championship
  // label.
  if (event.IsChampionship()) return Localize(_championshipText);
  return Localize(event.EventPrefab()->specialEvent ? _specialEventText : _regularText);
}

// A regular event shows how much of its goals is done: a progress of 0.256 reads 26%. A
// championship shows the standing instead: N/A while the score is 0, then the exact place up to
// 100, and from 101 on the percentage in event->place.
std::string EventDetailsTitle::ProgressText(const GameEventPtr& event) const {
  constexpr int lastNamedPlace = 100;
  if (!event->IsChampionship())
    return Localize(_rewardCollectedText) +
           LocalizeNumber(Format(" {0}%", RoundToInt(event->GoalsProgress() * 100)));
  const std::string icon = "<sprite=\"Atlas_for_tags\" name=\"icn_position\"> ";
  if (event->score == 0) return icon + Localize("N/A");
  if (event->placeAbs <= lastNamedPlace)
    return icon + Format("{0} {1}", Localize(_positionText), event->placeAbs);
  return icon + Localize(_topText) + LocalizeNumber(Format(" {0}%", event->place));
}

void EventDetailsTitle::RepaintRecommendedClass(const ActiveGameEvent& event) {
  const schema::TCarLimitation limit = At(event.CarLimitations(), 0).carLimitation;
  const schema::CarClass recommended = event.ClassRecommendation();
  // A first limit that names a model or a class already settles the choice, so a suggestion would
  // add nothing. With the other kinds of limit it is shown if the event recommends a class.
  const bool isShown = limit != schema::TCarLimitation::CarModel &&
                       limit != schema::TCarLimitation::CarClass && recommended != schema::CarClass::None;
  SetActiveSafe(_recommendedCarClassLabel, isShown);
  if (isShown)
    _recommendedCarClassLabel->text =
        Format(Localize(_recommendedCarClassText), Localize(ToText(recommended)));
}

void EventDetailsTitle::OnFrame() {
  _updateElapsedTime += Time::Delta();
  if (_updateElapsedTime <= _updateTimeInterval) return;
  // Setting the counter to 0, rather than taking the interval off, gives one update after a long
  // frame instead of several in a row.
  _updateElapsedTime = 0;
  UpdateTime();
}

void EventDetailsTitle::UpdateTime() {
  // The clock also runs from OnFrame, which is handed no event, so it reads the shared selection.
  const GameEventPtr event = EventDetailsScreen::SelectedGameEvent();
  if (!event) return;
  SetActiveSafe(_infinityLabel, event->IsEndless());
  // An endless event has to leave here, before an end time is used: the subtraction below could
  // otherwise close the screen.
  if (event->IsEndless()) return _endsInLabel->text.clear();
  const int now = UnbiasedTime::ToUnixSeconds();
  // The count runs to the start while that lies ahead, and to the end after that. With a start at
  // 1000 and an end at 5000, it gives 200 at 800 and 4000 at 1000.
  const int seconds =
      (event->StartsAtSeconds() > now ? event->StartsAtSeconds() : event->EndsAtSeconds()) - now;
  if (seconds < 1) return EventDetailsScreen::Hide();
  // Two units are shown. 93784 seconds make 1563 minutes, 26 hours and 1 day, which reads 1d 2h;
  // 3900 seconds make 65 minutes and 1 hour, which reads 1h 05m.
  const int minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
  const bool isChild = Profile::IsChild();  // who reads the moment instead
  std::string left = days == 0
                         ? Format("{0}{1} {2:D2}{3}", hours, Localize(_hText), minutes % 60, Localize(_mText))
                         : Format("{0}{1} {2}{3}", days, Localize(_dText), hours % 24, Localize(_hText));
  // For a child, the timer's own format replaces the text built above, and the heading below
  // changes with it.
  if (isChild) left = UITimer::GetFormatForTimer(std::chrono::seconds(seconds), true);
  _endsInLabel->text = Format(
      "{0}\n <sprite=\"Atlas_for_tags\" name=\"icn_timer_clock\" color=#02A5CF> <color=#02A5CF>{1}</color>",
      Localize(isChild ? "Ends:" : _endsInText), left);
}

// The elapsed time is run-time state, so it isn't bound; the interval it is compared with is.
void EventDetailsTitle::Describe(FieldTable& table) {
  using T = EventDetailsTitle;
  table.Field("eventTypeLabel", &T::_eventTypeLabel).Field("eventNameLabel", &T::_eventNameLabel);
  table.Field("percentLabel", &T::_percentLabel).Field("endsInLabel", &T::_endsInLabel);
  table.Field("infinityLabel", &T::_infinityLabel).Field("priceLabel", &T::_priceLabel);
  table.Field("recommendedCarClassLabel", &T::_recommendedCarClassLabel);
  table.Field("descriptionLabel", &T::_descriptionLabel);
  table.Field("championshipColor", &T::_championshipColor).Field("regularColor", &T::_regularColor);
  table.Field("championshipText", &T::_championshipText).Field("regularText", &T::_regularText);
  table.Field("specialEventText", &T::_specialEventText).Field("topText", &T::_topText);
  table.Field("positionText", &T::_positionText).Field("rewardCollectedText", &T::_rewardCollectedText);
  table.Field("endsInText", &T::_endsInText).Field("dText", &T::_dText).Field("hText", &T::_hText);
  table.Field("mText", &T::_mText).Field("priceText", &T::_priceText);
  table.Field("recommendedCarClassText", &T::_recommendedCarClassText);
  table.Field("updateTimeInterval", &T::_updateTimeInterval);
}
template struct Registered<EventDetailsTitle>;

// --- the limits ---

void EventDetailsLimits::Repaint(bool carAllowed) {
  // The class name keeps this colour whether or not the car is allowed; the words after it turn
  // white or red.
  constexpr const char* classNameColor = "#00E7D7";
  const char* color = carAllowed ? UIColor::White : UIColor::Red;
  const auto description = [color](const std::string& key) {
    return UIColor::GetColoredString(Localize(key), color);
  };
  // The block itself may be off, because an event without a limit and the closing of the screen
  // both switch it off. Showing a holder therefore switches the block on too.
  const auto show = [this](SceneObject& holder) {
    Object().SetActive(true);
    holder.SetActive(true);
  };
  // Each case below shows one holder at most, so all are hidden first; otherwise the holder of the
  // previous event's limit would stay beside the new one.
  SetActiveSafe(std::vector{_carLimitHolder, _tierLimitHolder, _classLimitHolder, _carListLimitHolder},
                false);
  UIColor::SetColor(_frame, color);

  // The caller must have an event selected, as the pointer is used without a check. The first
  // limitation of the prefab decides what is shown.
  const InternalCarLimitation rule =
      At(InternalCarLimitation::CreateLimitationsFromEventPrefab(
             *EventDetailsScreen::SelectedGameEvent()->EventPrefab(), RemotePrefabsManager::Prefabs()),
         0);
  using Kind = schema::TCarLimitation;
  switch (rule.carLimitation) {
    case Kind::CarModel:
      show(*_carListLimitHolder);
      // The loop runs over the icons, not the models. With 5 icons and 3 models, the last two ask
      // for CarModel::None, and an icon is hidden when no car data comes back. Models beyond the
      // number of icons aren't shown.
      for (size_t i = 0; i < _carListLimitIcons.size(); ++i) {
        const CarInfo::DataPtr car =
            CarInfo::GetDataByModel(At(rule.allowedCarModels, int(i), schema::CarModel::None));
        SetActiveSafe(_carListLimitIcons[i], car != nullptr);
        if (car) IconManager::GetCarIconAsync(ToText(car->baseId), IconInto(_carListLimitIcons[i]));
      }
      _carListLimitDescription->text = description(_carFromListRequireMsg);
      break;
    case Kind::CarClass:
      show(*_classLimitHolder);
      _carLimitDescription->text = _classLimitDescription->text =
          UIColor::GetColoredString(Localize(ToText(rule.allowedCarClass)), classNameColor) + " " +
          description(_classRequireMsg);
      _classLimitIcon->Set(rule.allowedCarClass);
      break;
    case Kind::CarTierEquality:
    case Kind::CarTierMoreOrEquals:
      show(*_tierLimitHolder);
      // Both tier rules share the holder and the icon; the message alone tells an exact tier from
      // a minimum.
      _tierLimitDescription->text = description(
          rule.carLimitation == Kind::CarTierEquality ? _tierEqualRequireMsg : _tierEqualOrMoreRequireMsg);
      IconManager::GetCarTierIconAsync(ToText(rule.allowedCarTier), OnIcon(this, [this](const Icon& icon) {
                                         // The icon comes later through this callback. An empty
                                         // result keeps the sprite that is already there.
                                         if (icon) _tierLimitIcon->sprite = icon;
                                       }));
      break;
    case Kind::None: Object().SetActive(false); break;
    default: break;  // a rarity or a rank only colours the frame
  }
}

void EventDetailsLimits::Describe(FieldTable& table) {
  using T = EventDetailsLimits;
  table.Field("frame", &T::_frame).Field("tierLimitIcon", &T::_tierLimitIcon);
  table.Field("carListLimitHolder", &T::_carListLimitHolder);
  table.Field("classLimitHolder", &T::_classLimitHolder).Field("tierLimitHolder", &T::_tierLimitHolder);
  table.Field("carLimitHolder", &T::_carLimitHolder).Field("carListLimitIcons", &T::_carListLimitIcons);
  table.Field("classLimitIcon", &T::_classLimitIcon);
  table.Field("carListLimitDescription", &T::_carListLimitDescription);
  table.Field("classLimitDescription", &T::_classLimitDescription);
  table.Field("carLimitDescription", &T::_carLimitDescription);
  table.Field("tierLimitDescription", &T::_tierLimitDescription);
  table.Field("classRequireMsg", &T::_classRequireMsg);
  table.Field("tierEqualRequireMsg", &T::_tierEqualRequireMsg);
  table.Field("tierEqualOrMoreRequireMsg", &T::_tierEqualOrMoreRequireMsg);
  table.Field("carFromListRequireMsg", &T::_carFromListRequireMsg);
  table.Field("carRequireMsg", &T::_carRequireMsg);
}
template struct Registered<EventDetailsLimits>;

}  // namespace zr
