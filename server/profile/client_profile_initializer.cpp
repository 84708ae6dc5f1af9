/*
 * Gives the client half of a profile a value for the fields that features read. Initialize makes
 * the half itself first, then its records, then the fields inside them, since an inner field can
 * be filled only once its record exists. Values that are already present stay, so the calls can be
 * repeated on one profile. Collection progress has its own entry, which works on a client half
 * alone.
 */
#include "server/profile/client_profile_initializer.h"

#include "platform/core/log.h"
#include "schema/types/achievements.h"
#include "schema/types/analytics.h"
#include "schema/types/cars.h"
#include "schema/types/collections.h"
#include "schema/types/common.h"
#include "schema/types/offers.h"
#include "schema/types/seasonal_event.h"
#include "schema/types/tasks.h"

namespace zr {
namespace {

// The record or container of a field, made when it is absent.
template <class T>
bool Fill(schema::Field<std::shared_ptr<T>>& field) {
  // True tells the caller that the record is new, which is how Initialize limits some inner
  // defaults to records that it has just made.
  if (field) return false;
  field = T{};
  return true;
}
// Goes by whether the field was set, not by its content: a list that was stored empty counts as
// present and isn't assigned again.
template <class T>
void Fill(schema::Field<T>& field, T value = {}) {
  if (!field.IsSet()) field = std::move(value);
}

}  // namespace

void ClientProfileInitializer::Initialize(schema::Profile& profile) {
  Fill(profile.clientPart);
  schema::ClientProfile& client = profile.clientPart.Edit();
  Fill(client.country);
  Fill(client.fleet);
  Fill(client.campaingPurchasedCity);
  Fill(client.cityProgressByCityName);
  Fill(client.tutorialCompleteSteps);
  if (Fill(client.achievements)) Fill(client.achievements.Edit().achievementStates);
  Fill(client.completedCampaignMapPoints);
  Fill(client.stats);
  Fill(client.stats.Edit().carUsagePerDay);
  Fill(client.stats.Edit().carUsage);
  if (Fill(client.playerChoices)) {
    schema::TPlayerChoices& choices = client.playerChoices.Edit();
    Fill(choices.unpackLater);
    // Runs only for new choices, so a network that was stored earlier isn't put back to None.
    choices.userNameTakenFrom = choices.whenPossibleTakeUserNameFrom = schema::TSocialNetworkType::None;
  }
  if (Fill(client.playerNotSeeYet)) Fill(client.playerNotSeeYet.Edit().unlockedCar);
  Fill(client.playerNotSeeYet.Edit().subscriptionOffer);
  Fill(client.playerNotSeeYet.Edit().shopItemsForActivatedPromoCodes);
  Fill(client.analyticsData);
  // One for each lootbox slot.
  Fill(client.analyticsData.Edit().spentCoinsOnBoxTimerSpeedup, std::vector<int32_t>(5));
  Fill(client.analyticsData.Edit().tutorialStepWasStatrted);
  Fill(client.halloweenData);
  Fill(client.GELastTimeWasOpened);
  InitCollectionProgressFields(client);
  Fill(client.offerData);
  Fill(client.offerData.Edit().showedOffers);
  Fill(client.offerData.Edit().offerIdToLastAutoOpenTimestamp);
  if (Fill(client.newUserTasksProgress)) {
    Fill(client.newUserTasksProgress.Edit().takenRewardsForPoints);
    Fill(client.newUserTasksProgress.Edit().seenDailyTasksCompletions);
  }
}

void ClientProfileInitializer::InitCollectionProgressFields(schema::ClientProfile& client) {
  if (Fill(client.collectionProgress))
    LogInfo("ACH: ClientProfileInitializer.InitCollectionProgressFields: Create new CollectionProgress");
  // Reached for old and new progress alike, so a stored record that lacks one of these fields gets
  // it too.
  schema::TCollectionProgress& progress = client.collectionProgress.Edit();
  Fill(progress.collectorData);
  Fill(progress.claimedCarSkins);
  Fill(progress.claimedCars);
  Fill(progress.achievementStates);
}

}  // namespace zr
