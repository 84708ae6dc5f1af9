/*
 * Collects the player's state into the fields that events share. CommonEventFields runs one helper
 * per group over a single Json object, and the helpers read live data, so the values are those of
 * the moment of the call. Groups whose data isn't ready are left out rather than filled with
 * zeros: balances and payments wait for the age check, the configuration for the profile sync.
 */
#include "services/analytics/common_fields.h"

#include <map>
#include <set>

#include "foundation/time/calendar.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/core/format.h"
#include "schema/types/analytics.h"
#include "schema/types/collections.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "services/analytics/analytics.h"
#include "services/upward/screen_facts.h"

namespace zr {

namespace {

void FillPlayerCoilerData(Json& event) {
  const auto& collector = Profile::Server().collectionProgress->collectorData;
  event.Set("coiler_level", collector ? *collector->level : 0);
  event.Set("coiler_points_current", *collector->points);
  event.Set("collection_bonuses_overview",
            Analytics::JsonDictionary(Upward<ProgressFacts>::Get().BonusCategoryLevels()));
}

void FillAccumulativeData(Json& event) {
  // Before the age check the fields are absent, which keeps "not known yet" apart from a balance
  // of 0.
  if (!Profile::IsAgeChecked()) return;
  event.Set("tickets", Analytics::Tickets());
  event.Set("trophies", Profile::GetCashByType(schema::TCashType::LeagueTrophies));
  event.Set("supply_tokens", Profile::GetCashByType(schema::TCashType::SteelToken));
  event.Set("vehicle_tokens", Profile::GetCashByType(schema::TCashType::TarnelToken));
}

void FillScreenData(Json& event) {
  event.Set("event_start_screen", Upward<ScreenFacts>::Get().TopName());
  event.Set("event_start_screen_state", Upward<ScreenFacts>::Get().TopTabName());
}

void FillConfigData(Json& event) {
  const Ref<RemotePrefabsManager> configuration = RemotePrefabsManager::Instance();
  // The manager may not exist yet, and an event from before the sync carries neither field.
  if (!configuration || !ProfileSaveLoad::wasSync) return;
  event.Set("config_revision", configuration->ConfigRevision());
  event.Set("config_version", configuration->ConfigVersion());
}

std::string PaymentDate(int32_t unixSeconds) { return ToDateTimeText(FromUnixTimeStampSeconds(unixSeconds)); }

void FillPaymentsData(Json& event) {
  const schema::ServerProfile& server = Profile::Server();
  // The four fields appear together or not at all: the registration date lies in the profile
  // itself, but it too waits for analyticsInfo.
  if (!Profile::IsAgeChecked() || !server.analyticsInfo) return;
  event.Set("player_first_session_date", PaymentDate(server.registered));
  event.Set("player_first_payment_date", PaymentDate(server.analyticsInfo->firstPaymentDate));
  event.Set("player_last_payment_date", PaymentDate(server.analyticsInfo->lastPaymentDate));
  event.Set("player_payments_count", *server.analyticsInfo->paymentCount);
}

}  // namespace

// The field "subscription" needs a platform store, and this game has none.
Json CommonEventFields() {
  Json event;
  FillPlayerCoilerData(event);
  FillFreeAndPaidBalances(event);
  FillCarData(event, true);
  FillAccumulativeData(event);
  FillScreenData(event);
  FillConfigData(event);
  FillPaymentsData(event);
  return event;
}

void FillFreeAndPaidBalances(Json& event) {
  // The check is repeated here because events may call this group directly, without
  // CommonEventFields.
  if (!Profile::IsAgeChecked()) return;
  event.Set("sc_free", Profile::GetCashByType(schema::TCashType::GearFree));
  event.Set("sc_paid", Profile::GetCashByType(schema::TCashType::GearPaid));
  event.Set("hc_free", Profile::GetCashByType(schema::TCashType::CoinFree));
  event.Set("hc_paid", Profile::GetCashByType(schema::TCashType::CoinPaid));
}

// The first car of each model counts as a car and the others as skins. In the tutorial the player has no car until the
// first one is unpacked.
void FillCarData(Json& event, bool withTierCounts) {
  std::set<schema::CarModel> models;
  std::map<int, int> modelsByTier;
  Json::Array list;
  int skins = 0;
  // While this tutorial step is open the car list isn't read, yet the fields are still written,
  // with zero counts and an empty list.
  const bool hasCars = !Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step2Unpacking);
  if (hasCars && Profile::Instance()) {
    for (const Profile::CarPtr& car : Profile::Instance()->CarList()) {
      // A failed insert means that the model is there already. Three cars, two of them of one
      // model, give cars 2, skins 1 and two entries in cars_list. The order of CarList decides
      // which car of a model is described.
      if (!models.insert(car->ModelId()).second) {
        skins++;
        continue;
      }
      // Tiers count from 0 in the data and from 1 in the report, so tier 0 lands in
      // cars_tier1_owned.
      const int tier = static_cast<int>(car->data->tier) + 1;
      modelsByTier[tier]++;
      list.push_back(Json::Object{{"car_name", ToText(car->ModelId())},
                                  {"car_tier", tier},
                                  {"car_type", ToText(car->data->carClass)},
                                  {"stars", car->Stars()},
                                  {"car_level", car->Level()}});
    }
  }

  constexpr int tierCount = 5;
  event.Set("cars", static_cast<int>(models.size()));
  // Indexing the map adds a missing tier with 0, so all five fields are written even for a player
  // without cars.
  for (int tier = 1; withTierCounts && tier <= tierCount; tier++)
    event.Set(Format("cars_tier{0}_owned", tier), modelsByTier[tier]);
  event.Set("cars_list", Analytics::JsonArray(std::move(list)));
  event.Set("skins", skins);
}

}  // namespace zr
