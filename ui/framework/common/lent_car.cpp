/*
 * Swaps the player's current car for a lesson and restores it later. A preference holds the name
 * of his own car, and its presence alone marks that a car is lent.
 */
#include "ui/framework/common/lent_car.h"

#include "platform/content/storage.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {

static constexpr std::string_view ownCarPreference = "CarBeforeLesson";

void LentCar::Lend(schema::CarBaseId lent) {
  Fleet& fleet = Profile::Instance()->Fleets().CurrentFleet();
  // Only the first loan is noted. A second Lend before TakeBack would otherwise store the lent car
  // as the player's own.
  if (const Profile::CarPtr own = fleet.CurrentCar(); own && !Preferences::Has(ownCarPreference))
    Preferences::Set(ownCarPreference, ToText(own->BaseId()));
  fleet.SelectCurrentModel(CarInfo::TryGetModelByBaseId(lent));
}

void LentCar::TakeBack() {
  if (!Preferences::Has(ownCarPreference)) return;
  // A stored name that no longer parses selects nothing, but is removed all the same.
  if (const auto own = ParseEnum<schema::CarBaseId>(Preferences::GetText(ownCarPreference)))
    Profile::Instance()->Fleets().CurrentFleet().SelectCurrentCar(*own);
  Preferences::Remove(ownCarPreference);
}

}  // namespace zr
