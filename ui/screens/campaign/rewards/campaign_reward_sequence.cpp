/*
 * Picks the next claimable reward into _hotReward, opens its popup, and after the player's consent
 * sends the claim and shows what came of it. Each round starts with ProcessNextReward and ends in
 * the callback given to Init, or in isFinished when nothing is left. A reward's isShown flag moves
 * the sequence on, whatever becomes of the claim. The steps after the popup all read the same
 * _hotReward, so a new round must not begin while a claim is under way. Declined universal parts
 * are remembered outside the sequence, by player and chapter.
 */
#include "ui/screens/campaign/rewards/campaign_reward_sequence.h"

#include <algorithm>
#include <map>
#include <set>

#include "foundation/containers/lists.h"
#include "foundation/text/reward_strings.h"
#include "foundation/time/late_callback.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/rewards/item_handlers.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/core/world_state.h"
#include "schema/enumerations/campaign_calls.h"
#include "schema/types/campaign.h"
#include "schema/types/economy.h"
#include "server/calls/race_calls.h"
#include "server/cars/car_info.h"
#include "server/profile/profile.h"
#include "server/upward/car_unpacking.h"
#include "services/events/economy/analytic_event_income.h"
#include "services/events/progress/analytic_event_objective.h"
#include "ui/screens/campaign/chapter/campaign_chapter_view_model.h"
#include "ui/screens/campaign/rewards/campaign_reward_popups.h"
#include "ui/screens/garage/car_views/car_select_screen.h"
#include "ui/screens/rewards/rewards_screen.h"

namespace zr {

using schema::CampaignProgressRewardType;
using schema::TClaimChapterRewardResponseCode;

// --- the reward in hand ---

bool CampaignRewardSequence::HotReward::IsSkin() const {
  // A car drop whose id CarInfo doesn't know is no skin either, so IsCar is asked before
  // IsBaseSkin.
  return dropItemType == DropType::Car && CarInfo::IsCar(reward) && !CarInfo::IsBaseSkin(reward);
}

// Leaves rewardType as the previous reward set it, so readers must ask IsRewardForStar() before
// they look at the type.
void CampaignRewardSequence::HotReward::SetStarChapterReward(RewardStatus& rewardStatus,
                                                             const std::string& item, int index,
                                                             int targetCount) {
  status = &rewardStatus;
  starRewardIndex = index;
  reward = item;
  dropItemType = DropItemsInfo::GetDropItemType(item);
  taskTargetCount = targetCount;
  isChapterReward = true;
}

void CampaignRewardSequence::HotReward::SetNonStarChapterReward(RewardStatus& rewardStatus,
                                                                const std::string& item,
                                                                CampaignProgressRewardType type,
                                                                int targetCount) {
  // The index -1 makes IsRewardForStar() false. From then on rewardType decides the place, the
  // server call and the name for analytics.
  SetStarChapterReward(rewardStatus, item, -1, targetCount);
  rewardType = type;
}

// --- choosing the next one ---

namespace {

// Parts for any car of a tier wait until the player has one.
bool HasCarFor(const std::string& reward) {
  // Text without an id and a count needs no car, and this test must come first because parts->id
  // is read later. "Gear#1200" parses but is no universal part, so it passes too. "Tier1Parts#15"
  // passes only if the car selection for its tier lists at least one car.
  const std::optional<RewardItem> parts = TryToParseIdCountString(reward);
  return !parts || DropItemsInfo::GetDropItemType(reward) != DropType::UniversalPart ||
         !CarSelectScreenCtrl{UniversalPartHandler::UniversalPartsTierToRegular(parts->id)}.GetCars().empty();
}

// It outlasts the map, which is made anew after each race.
struct DeclinedParts {
  // The numbers come from HotReward::Place(): star rewards use their index, 0 to 2, while a
  // progress type of value 0 becomes -1 and one of value 2 becomes -3. One set can thus hold both
  // kinds.
  std::map<std::pair<std::string, std::string>, std::set<int>> places;  // by the player's tag and the chapter
};

std::set<int>& DeclinedIn(const std::string& chapterId) {
  // A new key gets an empty set, so callers can read, insert or clear without a check. The
  // reference stays valid when other chapters are added, as map nodes don't move.
  return WorldState<DeclinedParts>().places[{*Profile::Instance()->profile.playerTag, chapterId}];
}

}  // namespace

void CampaignRewardSequence::OfferDeclinedAgain(const std::string& chapterId) {
  // Forgets only the refusals. A reward whose isShown is already set stays out of the sequence
  // until Reset().
  DeclinedIn(chapterId).clear();
}

void CampaignRewardSequence::Init(Ref<BaseScreen> mainScreen, CampaignChapterPtr chapter,
                                  CampaignTierPtr tier, std::function<void()> onReceivedOrSkipped,
                                  Mode mode) {
  _mainScreen = mainScreen;
  // The id has to be read before the chapter is moved from, which leaves the parameter null. Init
  // doesn't touch _status, so a new visit also needs Reset().
  _chapterId = chapter ? chapter->Id() : "";
  _chapter = std::move(chapter);
  _tier = std::move(tier);
  _onReceivedOrSkipped = std::move(onReceivedOrSkipped);
  _rewardsMode = mode;
}

void CampaignRewardSequence::ProcessNextReward(const CampaignChapterScreenViewModel& model) {
  // Must be read before the next pick replaces _hotReward. It is false for the first reward and
  // after a declined or failed claim, so quick taps carry on only after a success.
  const bool followsClaim = _hotReward.status && _hotReward.status->isClaimed;
  _rewardsMode == Mode::ChapterAndTierRewards ? ProcessChapterAndTierRewards(model, followsClaim)
                                              : ProcessTierRewards(followsClaim);
}

void CampaignRewardSequence::ProcessChapterAndTierRewards(const CampaignChapterScreenViewModel& model,
                                                          bool followsClaim) {
  // The tier is needed even for chapter rewards, because the progress claim and the analytics id
  // use its Id().
  if (!_chapter || !_tier || !PickChapterReward(model)) return ProcessTierRewards(followsClaim);
  // A skipped reward is marked as shown, so the next pick passes over it. With three stars and
  // three other goals the recursion ends after at most six skips.
  if (SkipDeclined()) return ProcessChapterAndTierRewards(model, followsClaim);
  CampaignChapterRewardPopup::Open(_hotReward, MarkShown(), followsClaim);
}

void CampaignRewardSequence::ProcessTierRewards(bool followsClaim) {
  // Nothing is called back at the end. The owner learns it from Status().isFinished.
  _status.isFinished = !_tier || !PickTierReward();
  if (_status.isFinished) return;
  if (SkipDeclined()) return ProcessTierRewards(followsClaim);
  CampaignTierRewardPopup::Open(_hotReward, MarkShown(), followsClaim);
}

bool CampaignRewardSequence::PickChapterReward(const CampaignChapterScreenViewModel& model) {
  // The smaller size guards the fixed array of three statuses against a longer list in the model.
  // Parts without a suitable car are passed over but not marked as shown, so they can come up as
  // soon as there is a car.
  for (size_t i = 0; i < std::min(model.starsProgress.size(), _status.allStarRewardStatus.size()); ++i) {
    const auto& stars = model.starsProgress[i];
    if (!stars.canBeClaimed || _status.allStarRewardStatus[i].isShown || !HasCarFor(stars.reward)) continue;
    _hotReward.SetStarChapterReward(_status.allStarRewardStatus[i], stars.reward, int(i), stars.targetCount);
    return true;
  }

  // Announces just the first item of the list, and treats an empty list like a reward that can't
  // be claimed.
  const auto pick = [this](const auto& progress, RewardStatus& status, CampaignProgressRewardType type,
                           int target) {
    if (!progress.canBeClaimed || status.isShown || progress.rewards.empty()) return false;
    _hotReward.SetNonStarChapterReward(status, progress.rewards.front(), type, target);
    return true;
  };
  using enum CampaignProgressRewardType;
  // The order of these calls is the order of the popups. The chain stops at the first hit, so a
  // later pick can't overwrite _hotReward.
  return pick(model.hiddenObjectProgress, _status.hiddenRewardStatus, all_hidden,
              model.hiddenObjectProgress.maxCount) ||
         pick(model.tricksProgress, _status.tricksRewardStatus, all_tricks, model.tricksProgress.maxCount) ||
         pick(model.completedReward, _status.chapterCompleteRewardStatus, chapter_complete, 0);
}

bool CampaignRewardSequence::PickTierReward() {
  using enum CampaignProgressRewardType;
  const schema::TCampaignTier& tier = _tier->Prefab();
  // The tuples hold references, so the address of a status taken below points into _status and
  // outlives this local array. The entries must stand in the order of RewardCanBeClaimed(), which
  // is read with the same index.
  const std::tuple<RewardStatus&, const ItemList&, CampaignProgressRewardType> rewards[] = {
      {_status.tierFirstRewardStatus, tier.firstProgressReward, tier_progress_1},
      {_status.tierSecondRewardStatus, tier.secondProgressReward, tier_progress_2},
      {_status.tierThirdRewardStatus, tier.thirdProgressReward, tier_progress_3}};
  for (size_t i = 0; i < std::size(rewards); ++i) {
    const auto& [status, items, type] = rewards[i];
    if (!_tier->RewardCanBeClaimed()[i] || status.isShown || items.empty()) continue;
    // Assigns the whole struct, unlike the setters for chapter rewards. This brings
    // starRewardIndex back to -1 and isChapterReward to false, without which a tier reward that
    // follows a star reward would be claimed as a star.
    _hotReward = {.status = &status,
                  .reward = items.front(),
                  .rewardType = type,
                  .dropItemType = DropItemsInfo::GetDropItemType(items.front()),
                  .tier = tier.carTier};
    return true;
  }
  return false;
}

bool CampaignRewardSequence::SkipDeclined() {
  const bool isDeclined = DeclinedIn(_chapterId).contains(_hotReward.Place());
  // Without this mark the callers would pick the same reward again and recurse without end.
  if (isDeclined) _hotReward.status->isShown = true;
  return isDeclined;
}

std::function<void()> CampaignRewardSequence::MarkShown() {
  // Set on the announcement, not on success, so a failed claim leads to the next reward rather
  // than to the same popup again. The returned function claims whatever _hotReward holds when it
  // runs.
  _hotReward.status->isShown = true;
  return LateCallback<>(this, [this] { ClaimReward(); });
}

// --- claiming ---

void CampaignRewardSequence::SetAcceptInput(bool accept) {
  if (_mainScreen) _mainScreen->SetAcceptInput(accept);
}

void CampaignRewardSequence::ClaimReward() {
  // Input stays blocked until one of the two handlers for a granted claim, or RewardClaimFailed,
  // gives it back. A new way out of a claim has to do the same.
  SetAcceptInput(false);
  _hotReward.IsRewardUVP() ? ClaimUVPReward() : ClaimNonUVPReward();
}

void CampaignRewardSequence::ClaimUVPReward() {
  // "Tier1Parts#15" opens the choice with the id "Tier1Parts" and the count 15.
  const RewardItem parts = TryToParseIdCountString(_hotReward.reward).value_or(RewardItem());
  CarSelectScreen::Open(parts.id, parts.count, UvpConversionTypes::Mail,
                        [self = Ref(this)](bool isChosen, schema::CarModel car) {
                          if (!self) return;
                          if (isChosen) return self->SendClaimRequest(car, true);
                          // The place must be noted before RewardClaimFailed, whose callback may
                          // already put another reward into _hotReward.
                          DeclinedIn(self->_chapterId).insert(self->_hotReward.Place());
                          self->RewardClaimFailed();
                        });
}

void CampaignRewardSequence::SendClaimRequest(schema::CarModel car, bool isUVP) {
  SetAcceptInput(false);  // the choice of a car has given it back
  AnalyticsBeforeClaim();
  const auto onError = [this] { RewardClaimFailed(); };

  // The server knows a star reward by its index in the chapter, and the others by tier, chapter
  // and type. The car is None unless universal parts were converted.
  if (_hotReward.IsRewardForStar())
    server::CampaignClaimChapterReward(
        {.chapterId = _chapterId, .rewardIndex = _hotReward.starRewardIndex, .carForUVP = car})
        .OnResult(this,
                  [=, this](const schema::TClaimChapterRewardResponse& response) {
                    OnStarRewardClaimed(response, isUVP);
                  })
        .OnError(this, onError);
  else
    server::CampaignClaimChapterProgressReward({.tierId = _tier->Id(),
                                                .chapterId = _chapterId,
                                                .rewardType = _hotReward.rewardType,
                                                .carForUVP = car})
        .OnResult(this,
                  [=, this](const schema::TClaimCampaignProgressRewardResponse& response) {
                    OnProgressRewardClaimed(response, isUVP);
                  })
        .OnError(this, onError);
}

void CampaignRewardSequence::OnStarRewardClaimed(const schema::TClaimChapterRewardResponse& response,
                                                 bool isUVP) {
  if (response.code != TClaimChapterRewardResponseCode::ok) {
    LogInfo("Can't claim campaign chapter reward: {0}", *response.code);
    return RewardClaimFailed();
  }

  AnalyticsAfterClaim(response.reward, response.convertibleReward);
  CampaignManager::Instance()->UpdateChapterProgress(response.campaignProgress, _chapter);
  // Given back before anything is shown, because RewardClaimSucceeded, which ends the round after
  // the player has collected, doesn't do it.
  SetAcceptInput(true);
  ShowReceived(response.reward, response.convertibleReward, isUVP);
  LogInfo("Star reward is claimed! Reward is {0}", *response.reward);
}

void CampaignRewardSequence::OnProgressRewardClaimed(
    const schema::TClaimCampaignProgressRewardResponse& response, bool isUVP) {
  if (response.code != TClaimChapterRewardResponseCode::ok) {
    LogInfo("Can't claim campaign progress reward: {0}", *response.code);
    return RewardClaimFailed();
  }

  // Only the first item is shown. An empty list still counts as a successful claim, and then the
  // round ends without a rewards screen.
  const Convertible item = response.reward.empty() ? nullptr : response.reward[0];
  AnalyticsAfterClaim({}, item);
  // PickTierReward asks _tier directly what can be claimed, so the new progress must be in place
  // before the next round.
  CampaignManager::Instance()->UpdateChapterAndTierProgress(response.campaignProgress, _chapter, _tier);
  SetAcceptInput(true);
  if (!item) return RewardClaimSucceeded();

  ShowReceived(item->original, item, isUVP);
  LogInfo("Progress reward is claimed! Reward is {0} (converted reward = {1})", *item->original,
          Join(*item->converted, ", "));
}

void CampaignRewardSequence::RewardClaimSucceeded() {
  // Comes before the callback, because ProcessNextReward reads the flag and then replaces
  // _hotReward.
  _hotReward.status->isClaimed = true;
  if (_onReceivedOrSkipped) _onReceivedOrSkipped();
}

// Serves a declined choice, a refusal by the server and a lost call alike. isClaimed stays false.
void CampaignRewardSequence::RewardClaimFailed() {
  SetAcceptInput(true);
  if (_onReceivedOrSkipped) _onReceivedOrSkipped();
}

// --- showing what was received ---

void CampaignRewardSequence::ShowReceived(const std::string& reward, const Convertible& convertible,
                                          bool isUVP) {
  // The announced type decides, so a car goes to the unboxing even if the server converted it.
  // Universal parts without conversion data fall through to the plain rewards screen.
  if (_hotReward.dropItemType == DropType::Car) return OnClaimCarReward(reward, convertible);
  isUVP&& convertible ? OnUPRewardClaimed(*convertible) : OnNonUPRewardClaimed(reward);
}

void CampaignRewardSequence::OnClaimCarReward(const std::string& reward, const Convertible& convertible) {
  Upward<CarUnpacking>::Get().OpenCarReward(reward, convertible ? *convertible->converted : ItemList(),
                                            OnCollect());
}

void CampaignRewardSequence::OnUPRewardClaimed(const schema::TConvertibleItem& reward) {
  RewardsScreen::Open({.rewards = RewardsManager::GetGainedItems(reward),
                       .rewardType = RewardsScreen::RewardType::Events,
                       .onCollect = OnCollect(),
                       .filterCars = false});
}

void CampaignRewardSequence::OnNonUPRewardClaimed(const std::string& reward) {
  RewardsScreen::Open(
      {.rewards = {reward}, .onCollect = OnCollect(), .filterCars = false, .isAnnounced = true});
}

// The claim counts as finished only when the player has collected, which keeps the next popup from
// covering the reward.
std::function<void()> CampaignRewardSequence::OnCollect() {
  return LateCallback<>(this, [this] { RewardClaimSucceeded(); });
}

// --- analytics ---

void CampaignRewardSequence::AnalyticsBeforeClaim() const {
  AnalyticEventIncome::BeforeIncome();
  if (_hotReward.isChapterReward)
    AnalyticEventObjective::CompleteBefore(AnalyticEventObjective::ObjectiveType::Chapter_Task_Completed,
                                           GetChapterObjectiveId());
}

void CampaignRewardSequence::AnalyticsAfterClaim(const std::string& reward,
                                                 const Convertible& convertible) const {
  // Tier rewards must leave here: the objective id below reads _chapter, which may be null when
  // only tier rewards are handed out.
  if (!_hotReward.isChapterReward) return;
  AnalyticEventObjective::Complete(AnalyticEventObjective::ObjectiveType::Chapter_Task_Completed);
  AnalyticEventIncome::LogOnReward(
      AnalyticEventIncome::SourceType::ChapterTaskCompleted, GetChapterObjectiveId(),
      convertible ? RewardsManager::GetGainedItems(*convertible) : ItemList{reward});
}

std::string CampaignRewardSequence::GetChapterObjectiveId() const {
  const std::vector<CampaignTierPtr>& tiers = CampaignManager::Instance()->Tiers();
  // Needs both _tier and _chapter. The first tier has index 0 and gives "t1"; a tier that isn't in
  // the list would give the size of the list plus one.
  const auto tierIndex = std::ranges::find(tiers, _tier->Id(), &ActiveCampaignTier::Id) - tiers.begin();
  return Format("chapter_task_t{0}_{1}_{2}", tierIndex + 1, _chapter->Class(), GetTargetTypeForAnalytics());
}

std::string CampaignRewardSequence::GetTargetTypeForAnalytics() const {
  return _hotReward.isChapterReward ? GetChapterTargetTypeForAnalytics() : "";
}

std::string CampaignRewardSequence::GetChapterTargetTypeForAnalytics() const {
  // Stars are asked for first, since their rewardType may be left over from an earlier reward.
  if (_hotReward.IsRewardForStar()) return StarRewardTargetType(_hotReward.starRewardIndex);
  switch (_hotReward.rewardType) {
    case CampaignProgressRewardType::chapter_complete: return "last_race_finished";
    case CampaignProgressRewardType::all_tricks: return "tricks";
    case CampaignProgressRewardType::all_hidden: return "hidden";
    default: return "unknown_goal";
  }
}

std::string CampaignRewardSequence::StarRewardTargetType(int index) {
  static constexpr const char* names[] = {"stars_first_goal", "stars_second_goal", "stars_third_goal"};
  // The cast turns a negative index into a huge number, so one comparison covers both ends: 1
  // gives "stars_second_goal", while -1 and 3 give the fallback.
  return size_t(index) < std::size(names) ? names[index] : "stars_unkonwn_goal";
}

}  // namespace zr
