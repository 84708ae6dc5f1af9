/*
 * Finds the picture names for an event type in iconsData and asks ItemIcons to load them, handing
 * the caller's callback on. GetEventSpriteAsync is the common path; the background lookup first
 * tries a picture for the goal and falls back to it.
 */
#include "meta/events/game_event_icons.h"

#include "foundation/containers/lists.h"
#include "meta/events/game_event_filters.h"
#include "meta/upward/item_icons.h"

namespace zr {

void GameEventIcons::RaceGoalImage::Describe(FieldTable& table) {
  table.Field("goal", &RaceGoalImage::goal).Field("sprite", &RaceGoalImage::sprite);
}

void GameEventIcons::IconData::Describe(FieldTable& table) {
  table.Field("type", &IconData::type)
      .Field("iconSprite", &IconData::iconSprite)
      .Field("ribbonSprite", &IconData::ribbonSprite)
      .Field("rewardSprite", &IconData::rewardSprite)
      .Field("classSprite", &IconData::classSprite)
      .Field("goalSprites", &IconData::goalSprites);
}

void GameEventIcons::Describe(FieldTable& table) { table.Field("iconsData", &GameEventIcons::iconsData); }

void GameEventIcons::GetEventSpriteAsync(schema::TGameEventType type, EventIconTypes iconType,
                                         OnSprite onSprite) const {
  const IconData* data = FindEntry(iconsData, &IconData::type, type);
  // The callback still runs, at once and with null, so a caller waiting for an answer gets one.
  if (!data) return onSprite(nullptr);
  ItemIcons& icons = Upward<ItemIcons>::Get();
  switch (iconType) {
    // The names cross here: iconSprite holds the background, while the picture asked for as Icon
    // is rewardSprite.
    case EventIconTypes::Back: return icons.GetEventIconAsync(data->iconSprite, std::move(onSprite));
    case EventIconTypes::Ribbon: return icons.GetEventIconAsync(data->ribbonSprite, std::move(onSprite));
    case EventIconTypes::Class: return icons.GetEventIconAsync(data->classSprite, std::move(onSprite));
    case EventIconTypes::Icon:
      // Daily tier events take their name from another set of icons, so the same rewardSprite
      // field needs a different loader.
      if (event_filters::TierIndexOf(type) >= 0)
        return icons.GetCarTierIconAsync(data->rewardSprite, std::move(onSprite));
      return icons.GetEventIconAsync(data->rewardSprite, std::move(onSprite));
  }
}

void GameEventIcons::GetEventBackSpriteAsync(schema::TGameEventType type, schema::TRaceGoalType goal,
                                             OnSprite onSprite) const {
  // Only campaign events are searched for goal pictures; for other types both pointers stay null.
  const IconData* data =
      type == schema::TGameEventType::Campaign ? FindEntry(iconsData, &IconData::type, type) : nullptr;
  const RaceGoalImage* image = data ? FindEntry(data->goalSprites, &RaceGoalImage::goal, goal) : nullptr;
  // A goal entry with an empty sprite name counts as missing and gets the type's general
  // background.
  if (image && !image->sprite.empty())
    Upward<ItemIcons>::Get().GetEventIconAsync(image->sprite, std::move(onSprite));
  else
    GetEventSpriteAsync(type, EventIconTypes::Back, std::move(onSprite));
}

}  // namespace zr
