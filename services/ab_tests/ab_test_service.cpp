/*
 * Picks one A/B test from the configuration, keeps it in the world state and decides by it which
 * offers the player sees. Init reads the configured list, so the configuration has to be loaded
 * first. The split-test check does not use the active test but asks RemoteABTesting for features.
 */
#include "services/ab_tests/ab_test_service.h"

#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/types/offers.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/ab_tests/remote_ab_testing.h"

namespace zr {

bool ABTest::IsGroupA() { return Profile::IsGroupA(); }
std::string ABTest::CurrentGroup() { return IsGroupA() ? "A" : "B"; }
std::string ABTest::GetTestName() const { return ToText(_type); }

std::string ABTest::GetGroupName() const {
  if (IsType(schema::TABTestType::Intro)) return IsGroupA() ? "ShowIntro" : "SkipIntro";
  return CurrentGroup();
}

const ABTest& ABTestService::GetActiveTest() { return WorldState<ABTest>(); }
void ABTestService::Reset() { WorldState<ABTest>() = ABTest(); }

void ABTestService::Init() {
  // Without this, a test that the new configuration has dropped or disabled would stay active.
  Reset();
  const auto& tests = RemotePrefabsManager::Prefabs().aBTests;
  for (size_t i = 0; i < tests.size(); i++) {
    const auto type = ParseEnum<schema::TABTestType>(tests[i]->id).value_or(schema::TABTestType::None);
    if (type == schema::TABTestType::None) {
      LogError("Undefined AB Test data index={0} id='{1}' !", i, tests[i]->id);
    } else if (tests[i]->isEnabled) {
      WorldState<ABTest>() = ABTest(type);
      return;
    }
  }
}

bool ABTestOffers::IsActiveOffer(const schema::TOffer& offer) {
  const ABTest& test = ABTestService::GetActiveTest();
  // Outside an Offers test everybody counts as group A, so offers for B stay hidden even from
  // players in B.
  return offer.testGroup.empty() ||
         *offer.testGroup == (test.IsType(schema::TABTestType::Offers) ? test.GetGroupName() : "A");
}

bool ABTestOffers::IsSkipBySplitTest(const schema::TOfferStatus& status, const schema::TOffer& offer) {
  // An offer in any other state is not held back, whatever the split group.
  if (status.state != schema::TOfferState::available) return false;
  if (offer.type == schema::TOfferType::grow_invest_pack)
    return !RemoteABTesting::IsSplitFeatureActive(schema::FeatureTest::GrowInvestPack);
  return offer.type == schema::TOfferType::daily_hc &&
         !RemoteABTesting::IsSplitFeatureActive(schema::FeatureTest::DailyVaziruru);
}

}  // namespace zr
