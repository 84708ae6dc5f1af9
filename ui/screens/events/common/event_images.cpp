/*
 * Fills the pictures of an event card from the event's type, main goal, named image or reward car.
 * Each Repaint() asks the icon table or IconManager for a sprite and hands over a callback that
 * puts it into the image. The background numbers its requests, because several sources compete for
 * the same image.
 */
#include "ui/screens/events/common/event_images.h"

#include "meta/events/game_event_icons.h"
#include "meta/events/game_events_manager.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/content/fields.h"
#include "schema/types/events.h"
#include "server/cars/car_info.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/events/common/event_goals.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

namespace {

const GameEventIcons& EventIconTable() { return GameEventsManager::Instance()->icons; }

// The first goal whose first reward is car parts decides the car. Goals with other rewards are
// passed over, and None comes back when no goal gives parts.
schema::CarBaseId RewardCarOf(const schema::TGameEventPrefab& event) {
  for (const auto& goal : RewardsManager::GetEventRaceGoals(event)) {
    if (goal->reward.empty())
      EventGoals::LogNoRewards(*goal);
    else if (const auto parts = RewardsManager::IsCarPartReward(EventGoals::FirstReward(*goal)))
      return CarInfo::GetCarBaseId(parts->model);
  }
  return schema::CarBaseId::None;
}

}  // namespace

void EventImageBack::Repaint(const schema::TGameEventPrefab& event) {
  // A picture named by the event wins over the one chosen by type and main goal.
  event.optionalImage->empty() ? Repaint(event.eventType, event.mainGoal) : Repaint(*event.optionalImage);
}

void EventImageBack::Repaint(schema::TGameEventType type, schema::TRaceGoalType mainGoal) {
  EventIconTable().GetEventBackSpriteAsync(type, mainGoal, NewRequest());
}

void EventImageBack::Repaint(const std::string& pictureName) {
  IconManager::GetEventIconAsync(pictureName, OnIcon(this, NewRequest()));
}

// Goes through NewRequest() although the sprite is at hand, because that outdates any load still
// under way, which could otherwise cover it later.
void EventImageBack::SetAsNew() { NewRequest()(_newEventSprite); }

std::function<void(const Icon&)> EventImageBack::NewRequest() {
  // The number is taken when the callback is made and compared when the picture arrives. If
  // request 1 is slow and request 2 has been made, 1 no longer equals _lastRequest and its picture
  // is dropped. A null picture changes nothing.
  return OnIcon(this, [this, request = ++_lastRequest](const Icon& picture) {
    if (_image && picture && request == _lastRequest) _image->sprite = picture;
  });
}

void EventImageCar::Repaint(const schema::TGameEventPrefab& event) {
  // The goals are searched only for an exclusive-car event; other types go straight to None, which
  // clears the image.
  const bool hasCar = event.eventType == schema::TGameEventType::ExclusiveCarEvent;
  Repaint(event.eventType, hasCar ? RewardCarOf(event) : schema::CarBaseId::None);
}

void EventImageCar::Repaint(schema::TGameEventType type, schema::CarBaseId car) {
  if (type == schema::TGameEventType::ExclusiveCarEvent && car != schema::CarBaseId::None)
    IconManager::GetCarIconAsync(ToText(car), IconInto(_image));
  else
    ShowIcon(_image, nullptr);
}

void EventImageClass::Repaint(schema::TGameEventType type) {
  EventIconTable().GetEventClassSpriteAsync(type, IconInto(_image));
}

void EventImageIcon::Repaint(schema::TGameEventType type) {
  EventIconTable().GetEventIconSpriteAsync(type, IconInto(_image));
}

void EventImageRibbon::Repaint(schema::TGameEventType type) {
  // The old ribbon is cleared before the request, so IsLoaded() cannot report the previous event's
  // sprite as the new one.
  _image->sprite = nullptr;
  EventIconTable().GetEventRibbonSpriteAsync(type, IconInto(_image));
}

bool EventImageRibbon::IsLoaded() const { return _image && _image->sprite; }

void EventImage::Describe(FieldTable& table) { table.Field("image", &EventImage::_image); }
template struct Registered<EventImage>;
void EventImageBack::Describe(FieldTable& table) {
  EventImage::Describe(table);
  table.Field("newEventSprite", &EventImageBack::_newEventSprite);
}
template struct Registered<EventImageBack>;
// These four have no Describe() of their own and use the inherited one, so the image is their only
// setting.
template struct Registered<EventImageCar>;
template struct Registered<EventImageClass>;
template struct Registered<EventImageIcon>;
template struct Registered<EventImageRibbon>;

}  // namespace zr
