/*
 * Sends the calls that unlock a car and convert parts, and carries their replies into the game:
 * the server half of the profile is set first, then analytics or the campaign is told. The
 * remaining functions send nothing and only act on a reply handed to them.
 */
#include "server/calls/car_calls.h"

#include "schema/types/ads_calls.h"
#include "schema/types/cars_calls.h"
#include "schema/types/economy_calls.h"
#include "server/profile/player_level_system.h"
#include "server/profile/profile.h"
#include "server/upward/campaign_state.h"
#include "server/upward/car_list_updates.h"
#include "server/upward/pick_up_analytics.h"

namespace zr::server {

void TellStarUp(const schema::TCarStarUpResponse& reply) {
  if (int(*reply.code) == 0) Upward<CarListUpdates>::Get().UpdateCars();
}

ServerCall<schema::TUnlockCarResponse> CarUnlock(schema::CarBaseId carId) {
  Upward<PickUpAnalytics>::Get().BeforePickUpCar();
  struct Experience {
    int xp = 0, level = 0;
  };
  // Shared by both callbacks: the first fills it and the second reads it. The experience must be
  // taken before SetServerHalf, which puts the reply's profile in place; after that the earlier
  // amount couldn't be read any more.
  auto before = std::make_shared<Experience>();
  return NetworkServiceManager::Send<TRpcMethod::unlock_car>({.carId = carId})
      .OnResult([before](const schema::TUnlockCarResponse& reply) {
        *before = {PlayerLevelSystem::CurrentExp(), PlayerLevelSystem::CurrentLevel()};
        SetServerHalf(reply.serverProfile);
      })
      .Afterwards([before, carId](const schema::TUnlockCarResponse& reply) {
        if (int(*reply.code) != 0) return;
        int gained = PlayerLevelSystem::GetXpGained(before->xp, before->level);
        Upward<PickUpAnalytics>::Get().PickUpCar(carId, gained);
      });
}

void ConvertCarParts() {
  NetworkServiceManager::Send<TRpcMethod::convert_car_parts>({})
      .OnResult([](const schema::TConvertCarPartsResponse& reply) {
        SetServerHalf(reply.serverProfile);
        Upward<CampaignState>::Get().GetProgressFromServer();
      })
      .OnError([](const std::exception& error) {
        // Null when the error isn't a refusal by the server; the log then shows an empty reason.
        const schema::TRpcException* refusal = RefusalOf(error);
        LogError("Can't convert parts: {0}!", refusal ? *refusal->errorMessage : std::string());
      });
}

void RefuseMaterialBox(const schema::TClaimAdMaterialBoxResponse& reply) {
  if (!reply.ok) throw ReplyRefused();
}

// Only the ad that earns the box brings a profile.
void CountFreeMaterialBox(const schema::TMaterialBoxAdViewResponse& reply) {
  if (reply.serverProfile) NetworkServiceManager::onPickUpLootbox.SafetyInvoke();
}

}  // namespace zr::server
