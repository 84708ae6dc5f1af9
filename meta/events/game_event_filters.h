#pragma once

#include "meta/events/active_game_event.h"
#include "schema/enumerations/events.h"

// Each takes a list of events and gives those that a screen is to show, in their order unless it says otherwise.
namespace zr::event_filters {

// The index of a daily tier event's tier, from 0; -1 for the other types.
int TierIndexOf(schema::TGameEventType type);

// Of the daily tier events only those that the player was shown as started, and at the end the highest one that the
// player may enter.
GameEventList HideTiers(GameEventList events, int maxTierIndex);
GameEventList HideCampaign(GameEventList events);  // those of that type which are locked, over or paid out
GameEventList HideOldVersion(GameEventList events);
GameEventList HidePlatformSpecific(GameEventList events);
GameEventList HideNonUnique(GameEventList events);  // all that belong to no global event
// What runs now and, as a rule, the next event of each type. The result is grouped by type.
GameEventList HideUpcoming(GameEventList events);
// Started ones first, then unviewed ones, then by the order of their types, then those with least progress.
GameEventList Sort(GameEventList events);

}  // namespace zr::event_filters
