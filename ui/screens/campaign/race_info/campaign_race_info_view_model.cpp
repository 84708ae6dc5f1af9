/*
 * Turns the selected chapter and race, the player's profile and the offers into the plain values
 * that the popup paints. Init() takes the pair once, and each UpdateModel() refreshes the race's
 * progress and then derives status, goals, car, rewards and prices from it. Without a valid pair
 * the model is emptied instead. The order inside UpdateModel() matters, since later steps fill
 * fields that earlier ones overwrite.
 */
#include "ui/screens/campaign/race_info/campaign_race_info_view_model.h"

#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "meta/bonuses/bonus_manager.h"
#include "meta/campaign/active_campaign_tier.h"
#include "meta/offers/offers_helper.h"
#include "platform/core/log.h"
#include "schema/types/campaign.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/screens/garage/car_list/car_list_descriptions.h"

namespace zr {

using UICampaignRaceInfoPopUp::RewardsViewModel;

void CampaignRaceInfoPopUpViewModelHelper::Init(CampaignChapterPtr chapter, CampaignRacePtr race) {
  // A failed Init() counts too: until Reset(), later calls are ignored and the model stays empty.
  if (std::exchange(_isInitialized, true)) return;
  _campaignChapter = std::move(chapter);
  _campaignRace = std::move(race);
  _isValid = _campaignChapter && _campaignRace;

  if (!_campaignChapter)
    LogError("[CampaignRaceInfoPopUpViewModelHelper] Init - _campaignChapter is null!");
  else if (!_campaignRace)
    LogError("[CampaignRaceInfoPopUpViewModelHelper] Init - _campaignRace null of chapter '{0}'!",
             _campaignChapter->Id());
}

void CampaignRaceInfoPopUpViewModelHelper::UpdateModel(Model& model) {
  if (!_isValid) return ResetModel(model);

  // First, so that everything below sees the tries of a day that has just begun.
  _campaignRace->UpdateProgress();
  // Replaces the rewards model as a whole, so the tries must be written after it or they would be
  // lost.
  InitModel(model);
  UpdateRewardsModelTodayTries(model.rewardsViewModel);
  UpdateCostInTickets(model);
  UpdateCostInAutoTickets(model);
}

// The goals helper gets its part of the model before the assignment wipes everything.
void CampaignRaceInfoPopUpViewModelHelper::ResetModel(Model& model) {
  _mainGoalsViewModelHelper.ResetModel(model.mainGoalsViewModel);
  model = {};
}

void CampaignRaceInfoPopUpViewModelHelper::InitModel(Model& model) {
  const ActiveCampaignRace& race = *_campaignRace;
  model.raceNumberText = race.RaceSerialId();
  model.raceName = Localize(*race.Prefab().nameInGame);
  model.isMainRace = race.IsMainRace();
  model.currentStatus = GetStatus(model.isMainRace, race.Progress());
  InitGoals(model);
  InitCarViewModel(model.carViewModel);
  InitRewardsModel(model.rewardsViewModel);

  // The limit on replays applies to main races only; an optional race is open at any time.
  model.isRaceAvaliable = !model.isMainRace || race.CanBeReplayed();
  model.requiredAutoRaceStars = GameplaySettings::AutoRace().campaignMinStarsCount;
  // With 3 required stars, a race with 2 stays locked for auto racing and one with 3 is open.
  model.isAutoRaceAvaliable = race.Progress().numStars >= model.requiredAutoRaceStars;
  model.chapterNumber = _campaignChapter->Number();
  // A chapter may have no tier, and None is reported then.
  const CampaignTierPtr tier = _campaignChapter->Tier();
  model.campaignTier = tier ? *tier->Prefab().carTier : schema::CarTier::None;
}

// For a main race, 3 stars with both extra goals give AllClear, and 3 stars with only the hidden
// goal give Great. One star alone, or one extra goal without a star, gives Good. The result is
// never None, which is left to an empty model.
CampaignRaceInfoPopUpViewModel::Status CampaignRaceInfoPopUpViewModelHelper::GetStatus(
    bool isMainRace, const CampaignRaceProgress& progress) {
  using enum Model::Status;
  // An optional race has a single goal, so there is nothing between New and AllClear.
  if (!isMainRace) return progress.additionalGoalReached ? AllClear : New;

  const bool hasStar = progress.numStars > 0,
             hasExtra = progress.hiddenGoalReached || progress.tricksGoalReached;
  if (progress.numStars == 3 && progress.hiddenGoalReached && progress.tricksGoalReached) return AllClear;
  if (hasStar && hasExtra) return Great;
  return hasStar || hasExtra ? Good : New;
}

// The model is reused between repaints, so the goals of the other kind are reset and nothing old
// stays in them.
void CampaignRaceInfoPopUpViewModelHelper::InitGoals(Model& model) {
  if (model.isMainRace) {
    _mainGoalsViewModelHelper.Init(_campaignRace);
    _mainGoalsViewModelHelper.UpdateModel(model.mainGoalsViewModel);
    CampaignGoalViewModelHelper::ResetModel(model.additionalGoalModel);
  } else {
    _mainGoalsViewModelHelper.ResetModel(model.mainGoalsViewModel);
    CampaignGoalViewModelHelper::InitModel(&_campaignRace->GetKeyGoal(), model.additionalGoalModel);
  }
}

void CampaignRaceInfoPopUpViewModelHelper::InitCarViewModel(RaceInfoPlayerCarViewModel& model) const {
  RaceInfoPlayerCarViewModelHelper::Set(model,
                                        {.raceMode = schema::TRaceMode::Campaign,
                                         .recommendedCarRank = *_campaignRace->Prefab().recommendedRank,
                                         .recommendedCarRankRaceType = RankDeltaSettings::RaceType::Campaign,
                                         .classFilter = _campaignChapter->Class()});
}

void CampaignRaceInfoPopUpViewModelHelper::InitRewardsModel(RewardsViewModel& model) const {
  const bool hasStars = _campaignRace->Progress().numStars > 0;
  // The two flags exclude each other, and both are false for an optional race. A main race without
  // stars is a first completion; from the first star on it may drop rewards.
  model = {.isMainRaceFirstCompletion = _campaignRace->IsMainRace() && !hasStars,
           .isMainRaceMayDrop = _campaignRace->IsMainRace() && hasStars,
           .rewards = _campaignRace->GetCurrentRewards()};

  // The bonus manager adds to the rewards of replays only, the offer only to those of a first
  // completion.
  if (model.isMainRaceMayDrop)
    model.rewards = BonusManager::Instance().AddBonusToRewards(std::move(model.rewards));
  if (model.isMainRaceFirstCompletion) InitOfferGrowInvestPackRewardsModel(model);
}

// Appends the offer's bonus rewards to the normal ones and records where they lie. With 3 rewards
// and 2 bonus ones, startIdx is 3, the entries get the indices 3 and 4, and endIdx is 5 - 1 = 4,
// so the range includes both ends.
void CampaignRaceInfoPopUpViewModelHelper::InitOfferGrowInvestPackRewardsModel(RewardsViewModel& model) {
  UICampaignRaceInfoPopUp::BonusRewardsData& bonus = model.bonusRewardsData;
  bonus.offerType = schema::TOfferType::grow_invest_pack;
  OfferPtr offer = OffersHelper::GetPurchasedOfferByType(bonus.offerType);
  // Noted before the fallback below, which may supply an offer that has not been bought.
  bonus.isPurchased = offer != nullptr;
  if (!offer) offer = OffersHelper::GetOfferByType(bonus.offerType);
  // Type and purchase flag are already set at this point, but no range is written and the rewards
  // stay as they were.
  if (!offer || offer->GetOneBonusRewards().empty()) return;

  DropItemsInfo::Counts remaining = DropItemsInfo::GetItemsFromDrop(offer->GetRemainBonusRewards());
  bonus.startIdx = int(model.rewards.size());
  for (const std::string& reward : offer->GetOneBonusRewards()) {
    // The size before the push is the index that this reward is about to get, so this line has to
    // stay ahead of the next.
    bonus.allRewardData.push_back({int(model.rewards.size()), remaining[DropItemsInfo::GetItemId(reward)]});
    model.rewards.push_back(reward);
  }
  bonus.endIdx = int(model.rewards.size()) - 1;
}

void CampaignRaceInfoPopUpViewModelHelper::UpdateRewardsModelTodayTries(RewardsViewModel& model) const {
  // Never below zero: 3 tries a day and 5 replays would give -2, which becomes 0.
  model.todayTriesLeftCount =
      std::max(*_campaignRace->Prefab().oneStarGoalTimesPerDay - _campaignRace->Progress().replaysToday, 0);
  // A race without a refresh time gets a default DateTime.
  model.todayTriesRefreshTicks = _campaignRace->ReplaysPerDayRefreshTime().value_or(DateTime());
}

void CampaignRaceInfoPopUpViewModelHelper::UpdateCostInTickets(Model& model) const {
  model.costInTickets = *_campaignRace->Prefab().costInTickets;
  // True for the moment of the repaint only; the popup counts the tickets again when the player
  // taps to race.
  model.isEnoughTickets = Profile::Instance()->Tickets().Current() >= model.costInTickets;
}

void CampaignRaceInfoPopUpViewModelHelper::UpdateCostInAutoTickets(Model& model) const {
  model.costInAutoTickets = *_campaignRace->Prefab().costInAutoTickets;
  model.isEnoughAutoTickets =
      Profile::GetCashByType(schema::TCashType::AutoraceTicket) >= model.costInAutoTickets;
}

}  // namespace zr
