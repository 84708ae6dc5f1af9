/*
 * Brings feature locks and tutorial state in line with the version recorded in the profile. A
 * profile without a recorded update version, or with one below 1.14.0, is migrated and stamped
 * with the running version, so that the migration isn't repeated. The check of the two car screens
 * follows in both cases, and pending tutorial blocks are processed last, when the locks are
 * settled.
 */
#include "server/profile/game_features_updater.h"

#include "foundation/text/text.h"
#include "foundation/upward/features.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "schema/types/cars.h"
#include "server/profile/profile.h"
#include "server/upward/tutorial_blocks.h"

namespace zr {

void GameFeaturesUpdater::UpdateFeaturesOnLogin() {
  const schema::ClientProfile& client = Profile::Client();
  LogInfo("GameFeaturesUpdater: profile created for version {0}, features updated for version {1}",
          *client.creationClientVersion, *client.featuresUpdateClientVersion);
  const std::string& updated = client.featuresUpdateClientVersion;
  // A positive result means that 1.14.0 is newer than the stored version: 1.13.2 is migrated,
  // 1.14.0 itself isn't.
  if (updated.empty() || CompareVersion("1.14.0", updated) > 0) {
    LogInfo("GameFeaturesUpdater: update features for profile created before version 1.14.0");
    UpdatePriorTo_1_14();
  } else {
    LogInfo("GameFeaturesUpdater: no update needed!");
  }
  FixUnlocks();
  Upward<TutorialBlocks>::Get().ProcessPendingBlocks();
}

void GameFeaturesUpdater::UpdatePriorTo_1_14() {
  for (const EnumInfo::Member& member : EnumOf<Feature>().Members()) {
    Features().Unlock(static_cast<Feature>(member.value));
    Features().ClearNewUnlock(static_cast<Feature>(member.value));
  }
  Upward<TutorialBlocks>::Get().SkipAll();
  Profile::Client().featuresUpdateClientVersion = std::string(Application::version);
  Profile::Instance()->SaveProfile();
}

bool GameFeaturesUpdater::SlugwardIsAlreadyUpgraded() {
  const auto model = Profile::GetPlayerModelUpgradeInfo(schema::CarModel::Slugward);
  // A model without an upgrade record counts as not upgraded, and so does one at level 1.
  return model && model->level > 1;
}

// Players who have upgraded a car know the two screens, whatever the locks say.
void GameFeaturesUpdater::FixUnlocks() {
  if (Features().IsUnlocked(Feature::CarListScreen) && Features().IsUnlocked(Feature::CarUpgradeScreen))
    return;
  if (!Upward<TutorialBlocks>::Get().IsUpgradeLessonComplete() && !SlugwardIsAlreadyUpgraded()) return;
  LogInfo("GameFeaturesUpdater: FixUnlocks: unlocking CarList and CarUpgrade screens");
  Features().Unlock(Feature::CarListScreen);
  Features().Unlock(Feature::CarUpgradeScreen);
}

}  // namespace zr
