/*
 * Turns the server's answer to a campaign race into a list of reward pages and fills the screen's
 * model from the current one. Init builds the pages once, the TrySwitch methods move on, and each
 * move reaches the model at the next UpdateModel. SwitchToFailState is the exception: it changes
 * the model directly as well. Without a race or its response the helper stays invalid, builds no
 * pages and leaves the model at its defaults.
 */
#include "ui/screens/campaign/result/campaign_result_view_model.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "meta/campaign/active_campaign_race.h"
#include "meta/offers/offers_helper.h"
#include "meta/upgrades/upgrade_manager.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "race/car/rating/rating_influence.h"
#include "schema/types/campaign.h"
#include "schema/types/campaign_calls.h"
#include "server/profile/fleet.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/results/common/race_result_locale_data.h"

namespace zr {

template struct Registered<CampaignResultLocalization>;

namespace {

constexpr schema::TOfferType bonusPack = schema::TOfferType::grow_invest_pack;

// Kept in WorldState and not in the helper, so that the helper's Reset between races does not make
// the offer appear again.
struct BonusPackPage {
  bool isShownPerAppStart = false;
};

}  // namespace

std::string CampaignResultLocalization::RewardBonusGrowInvestDescription() const {
  return Localize(_rewardBonusGrowInvestDescription);
}

void CampaignResultLocalization::Describe(FieldTable& table) {
  table.Field("rewardBonusGrowInvestDescription",
              &CampaignResultLocalization::_rewardBonusGrowInvestDescription);
}

void CampaignResultScreenViewModelHelper::Init(CampaignRacePtr race,
                                               std::shared_ptr<RaceResultLocaleData> raceResultLocaleData,
                                               std::shared_ptr<CampaignResultLocalization> localization) {
  if (std::exchange(_isInitialized, true)) return;
  _campaignRace = std::move(race);
  _raceResultLocaleData = std::move(raceResultLocaleData);
  _localization = std::move(localization);

  // The other methods rely on this flag: if it is true, there is a race, a response and at least
  // one page.
  _isValid = _campaignRace && _campaignRace->resultResponse;
  if (_isValid)
    GenerateRewardsDataStates();
  else
    LogError(
        "[CampaignResultScreenViewModelHelper] Init - _campaignRace is null or ResultResponse is not set!");
}

// The order of the calls is the order of the pages: hidden object, tricks, bonus, main goal. With
// no hidden rewards, one tricks reward and two first-time rewards there are two pages: ExtraGoal
// at index 0 and MainGoal at index 1.
void CampaignResultScreenViewModelHelper::GenerateRewardsDataStates() {
  using enum Model::RewardsState;
  using schema::TRaceGoalType;
  const schema::TCampaignRaceResultResponse& response = *_campaignRace->resultResponse;
  const auto add = [this](Model::RewardsData page) {
    // A page without rewards is dropped here, so the player never taps through a blank one.
    if (!page.rewards.empty()) _allRewardsData.push_back(std::move(page));
  };
  // A goal can be null, for which the page gets an empty description.
  const auto objective = [](const ActiveCampaignRace::Goal& goal) {
    return goal ? goal->raceGoal.ObjectiveText() : "";
  };

  add({ExtraGoal, ToText(TRaceGoalType::CollectHiddenObject), objective(_campaignRace->HiddenObjectGoal()),
       *response.hiddenRewards});
  add({ExtraGoal, ToText(TRaceGoalType::None), objective(_campaignRace->TricksGoal()),
       *response.tricksRewards});
  add({BonusOffer, ToText(bonusPack), _localization->RewardBonusGrowInvestDescription(),
       *response.bonusGrowInvestRewards});

  // Three lists become one page. They are joined end to end, so an item found in two of them is
  // listed twice and not summed.
  ItemList goalRewards;
  for (const ItemList& rewards :
       {*response.firstTimeRewards, *response.replayRewards, *response.additionalRewards})
    goalRewards.insert(goalRewards.end(), rewards.begin(), rewards.end());
  add({.state = MainGoal, .rewards = goalRewards});

  // Keeps the list from being empty, so that index 0 is valid and UpdateModel can dereference the
  // current page.
  if (_allRewardsData.empty()) _allRewardsData.push_back({.state = Empty});
  _currentRewardsStateIdx = 0;
}

// --- the model ---

void CampaignResultScreenViewModelHelper::UpdateModel(Model& model) {
  // Wipes the model and sets what stays the same for the whole race, once. The rest is worked out
  // again on each call, since tickets, upgrades and the page can change while the screen is open.
  if (!std::exchange(_isModelInitialized, true)) InitModel(model);
  if (!_isValid) return;

  // A copy, so ad results set on the helper's page show up in the model after another UpdateModel.
  model.currentRewardsData = *CurrentPage();
  model.isWin = _campaignRace->IsOneStarOrAdditionalGoalReached();
  model.showGetGrowInvest = _showGetGrowInvest;
  if (_showGetGrowInvest) UpdateGetGrowInvestModel(model.currentGetGrowInvestModel);

  model.resultDescription = _raceResultLocaleData->GetCampaignMainGoalText(*_campaignRace, true);
  model.costInTickets = *_campaignRace->Prefab().costInTickets;
  model.isEnoughTickets = Profile::Instance()->Tickets().Current() >= model.costInTickets;
  const OwnedCar& car = *Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  model.isUpgradeOfUse =
      RatingInfluence::CalculateDeltaRating(*_campaignRace->Prefab().recommendedRank) <= 0 &&
      UpgradeManager::IsAnyUpgradeLeft(car);
  model.canUpgradeCar = UpgradeScreen::CanBeOpened() && UpgradeManager::IsAnyUpgradesAvailable(car);
  model.isMainRace = _campaignRace->IsMainRace();
  UpdateGoals(model);
}

void CampaignResultScreenViewModelHelper::InitModel(Model& model) const {
  model = {};
  if (!_isValid) return;

  model.raceGoalResult = _raceResultLocaleData->GetCampaignMainGoalText(*_campaignRace, true);
  model.isStarsEnable = _campaignRace->IsMainRace();
  const schema::TCampaignRaceResultResponse& response = *_campaignRace->resultResponse;
  if (model.isStarsEnable)
    model.starsCount = *response.threeStarsReached ? 3
                       : *response.twoStarsReached ? 2
                       : *response.oneStarReached  ? 1
                                                   : 0;
}

// Reads the goals directly, so a main race must have all five of its goals and an optional race
// its additional one.
void CampaignResultScreenViewModelHelper::UpdateGoals(Model& model) const {
  const ActiveCampaignRace& race = *_campaignRace;
  const auto fill = [](const ActiveCampaignRace::Goal& goal, bool& isCompleted, std::string& description) {
    isCompleted = goal->isCompleted;
    description = goal->raceGoal.ObjectiveText();
  };

  if (!race.IsMainRace()) {
    fill(race.AdditionalRaceGoal(), model.isAdditionalGoalCompleted, model.additionalGoalDesc);
    model.additionalGoalIcon = ToText(race.AdditionalRaceGoal()->raceGoal.type);
    return;
  }
  fill(race.OneStarGoal(), model.isOneStarCompleted, model.oneStarGoalDesc);
  fill(race.TwoStarGoal(), model.isTwoStarCompleted, model.twoStarGoalDesc);
  fill(race.ThreeStarGoal(), model.isThreeStarCompleted, model.threeStarGoalDesc);
  fill(race.HiddenObjectGoal(), model.isHiddenObjectCompleted, model.hiddenObjectGoalDesc);
  fill(race.TricksGoal(), model.isTricksCompleted, model.tricksGoalDesc);
  // Makes a lost race count as a win state while its reward pages are shown. Once
  // SwitchToFailState has set _isHiddenObjectShown, it stays false in later updates, too.
  model.isHiddenObjectCompletedDuringRace =
      !_isHiddenObjectShown && race.HiddenObjectGoal()->raceGoal.IsReached();
}

void CampaignResultScreenViewModelHelper::UpdateGetGrowInvestModel(Model::GetGrowInvestModel& model) {
  const OfferPtr offer = OffersHelper::GetOfferByType(bonusPack);
  model = {.offerType = bonusPack};
  // The model then has its offer type, but an empty title and no rewards.
  if (!offer) return LogError("Can`t find offer '{0}' for UpdateGetGrowInvestModel", bonusPack);
  model.title = offer->Name();
  model.rewards = offer->GetOneBonusRewards();
}

// --- the pages ---

CampaignResultScreenViewModel::RewardsData* CampaignResultScreenViewModelHelper::CurrentPage() {
  // The initial index of -1 becomes the largest size_t, so this one comparison rejects it as well
  // as an index past the end.
  return size_t(_currentRewardsStateIdx) < _allRewardsData.size()
             ? &_allRewardsData[size_t(_currentRewardsStateIdx)]
             : nullptr;
}

// With two pages, index 0 moves to 1 and returns true; at index 1 the test 2 >= 2 returns false
// and the last page stays current.
bool CampaignResultScreenViewModelHelper::TrySwitchRewardsState() {
  if (_currentRewardsStateIdx + 1 >= std::ssize(_allRewardsData)) return false;
  ++_currentRewardsStateIdx;
  return true;
}

// Needs a won main race and an offer whose bonus has at least one item with a count of 1 or more.
// A refusal changes nothing, so a later race in the same run can still show the offer.
bool CampaignResultScreenViewModelHelper::TrySwitchGetGrowInvestState() {
  bool& isShownPerAppStart = WorldState<BonusPackPage>().isShownPerAppStart;
  if (isShownPerAppStart || _showGetGrowInvest || !_isValid || !_campaignRace->IsMainRace() ||
      !_campaignRace->IsOneStarOrAdditionalGoalReached())
    return false;

  const OfferPtr offer = OffersHelper::GetOfferByType(bonusPack);
  if (!offer || !offer->IsAutoOpenedEver() ||
      std::ranges::none_of(DropItemsInfo::GetItemsFromDrop(offer->GetOneBonusRewards()),
                           [](const auto& item) { return item.second >= 1; }))
    return false;

  // Both are set together: the first shows the offer until Reset, the second rules it out for the
  // rest of the run.
  _showGetGrowInvest = isShownPerAppStart = true;
  return true;
}

// With isWin false, clearing the last flag makes ShowFailState true at once, without an
// UpdateModel. _isHiddenObjectShown keeps the next update from undoing that.
void CampaignResultScreenViewModelHelper::SwitchToFailState(Model& model) {
  _isHiddenObjectShown = true;
  model.isHiddenObjectCompleted = true;
  model.isHiddenObjectCompletedDuringRace = false;
}

void CampaignResultScreenViewModelHelper::SetCurrentStateAdSuccessShown() {
  if (Model::RewardsData* page = CurrentPage()) page->isAdSuccessShown = true;
}

// The ad's items come first, then the page's own: one ad item and two page items give three.
// Assigning before appending means a second call starts afresh instead of doubling the list.
void CampaignResultScreenViewModelHelper::SetCurrentStateAdRewards(const ItemList& adRewards) {
  Model::RewardsData* page = CurrentPage();
  if (!page) return;
  page->adRewards = adRewards;
  page->adRewards.insert(page->adRewards.end(), page->rewards.begin(), page->rewards.end());
}

}  // namespace zr
