/*
 * Runs the campaign's main screen: decides which tier stands open, turns the campaign's state into
 * one view model and answers taps. The Open overloads set the opened tier and then open the
 * screen; RepaintAsync gives the view its callbacks and paints what GetViewModel returns. A tap on
 * an unlocked tier changes the opened tier and repaints. Building the model also clears the marks
 * of newly unlocked tiers and chapters, so whatever depends on them has to be read before
 * GetChapters runs. Tiers are passed around as positions in Tiers(), with none standing for no
 * tier.
 */
#include "ui/screens/campaign/tiers/campaign_main_screen.h"

#include <algorithm>

#include "meta/campaign/campaign_manager.h"
#include "meta/tutorial/tutorial_manager.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/types/campaign.h"
#include "server/cars/car_limitations.h"
#include "server/profile/profile.h"
#include "ui/features/feature_handlers.h"
#include "ui/framework/popups/notifications.h"
#include "ui/screens/campaign/chapter/campaign_chapter_screen.h"
#include "ui/screens/campaign/tiers/campaign_block_view.h"
#include "ui/screens/campaign/tiers/campaign_main_screen_view.h"

namespace zr {

template struct Registered<CampaignMainScreen>;

namespace {

using MainModel = CampaignMainScreenViewModel;

// Kept in the world state and not in the screen, so that the Open functions can set it before the
// screen paints.
struct OpenedCampaignTier {
  int index = MainModel::none;
};

int& OpenedTier() { return WorldState<OpenedCampaignTier>().index; }

// A reference to the manager's own list. Indexes taken from it hold only until the campaign is
// rebuilt, so check them again when they come back later.
const std::vector<CampaignTierPtr>& Tiers() { return CampaignManager::Instance()->Tiers(); }

// The position of a tier or a chapter in its list.
template <class Part>
int IndexById(const std::vector<std::shared_ptr<Part>>& parts, std::string_view id) {
  const auto found = std::ranges::find(parts, id, &Part::Id);
  return found == parts.end() ? MainModel::none : int(found - parts.begin());
}

// Searches by chapter id through all tiers and gives none if no tier has the chapter.
int TierIndexOf(const ActiveCampaignChapter& chapter) {
  const auto found = std::ranges::find_if(
      Tiers(), [&](const CampaignTierPtr& tier) { return tier->GetChapterById(chapter.Id()) != nullptr; });
  return found == Tiers().end() ? MainModel::none : int(found - Tiers().begin());
}

// Takes the id of a chapter, not of a tier: true if an unlocked tier contains it.
bool IsTierUnlocked(std::string_view chapterId) {
  return std::ranges::any_of(Tiers(), [&](const CampaignTierPtr& tier) {
    return tier->IsUnlocked() && tier->GetChapterById(chapterId);
  });
}

// The latest, since a player may have put off looking at the ones before.
int GetUnlockedTier() {
  const CampaignUnlocks::Ids ids = CampaignManager::Instance()->NewTiers();
  return ids.empty() ? MainModel::none : IndexById(Tiers(), ids.back());
}

// A tier that was unlocked just now goes before any chapter.
void GetUnlockedChapter(int& tierIndex, int& chapterIndex) {
  chapterIndex = MainModel::none;
  const CampaignUnlocks::Ids ids = CampaignUnlocks::RecentlyUnlockedChapters();
  if (tierIndex != MainModel::none || ids.empty() || !IsTierUnlocked(ids.front())) return;

  for (size_t i = 0; i < Tiers().size() && chapterIndex == MainModel::none; ++i) {
    chapterIndex = IndexById(Tiers()[i]->Chapters(), ids.front());
    if (chapterIndex != MainModel::none) tierIndex = int(i);
  }
}

// The first locked tier in list order, or null once all are unlocked.
CampaignTierPtr GetNextTier() {
  const auto found = std::ranges::find(Tiers(), false, &ActiveCampaignTier::IsUnlocked);
  return found == Tiers().end() ? nullptr : *found;
}

// Adds up count over the main races of all tiers, locked ones included. A count that returns bool
// adds 1 for each race where it is true.
template <class Count>
int SumOverMainRaces(Count count) {
  int sum = 0;
  for (const CampaignTierPtr& tier : Tiers())
    for (const CampaignChapterPtr& chapter : tier->Chapters())
      for (const CampaignRacePtr& race : chapter->Races())
        if (race->IsMainRace()) sum += std::invoke(count, *race);
  return sum;
}

int GetStarsCount() {
  return SumOverMainRaces([](const ActiveCampaignRace& race) { return race.Progress().numStars; });
}
int GetTricksCount() { return SumOverMainRaces(&ActiveCampaignRace::IsTricksGoalCompleted); }
int GetHiddenObjectCount() {
  return SumOverMainRaces(&ActiveCampaignRace::IsHiddenObjecGoalAlreadyCompleted);
}
// Sums IsMainRace over the main races, which is simply their number, as each has one tricks goal
// and one hidden object goal to count. With 40 main races this gives 40, and GetMaxStarsCount
// gives 120.
int GetMaxTricksOrHiddenObjectCount() { return SumOverMainRaces(&ActiveCampaignRace::IsMainRace); }
int GetMaxStarsCount() { return 3 * GetMaxTricksOrHiddenObjectCount(); }

// Takes the chapter's mark as newly unlocked.
MainModel::Chapter GetChapterData(const ActiveCampaignChapter& chapter, schema::CarTier carTier) {
  // Has to be read before the next line clears the mark, or the unlock effect would not play.
  const bool isNew = std::ranges::count(CampaignUnlocks::RecentlyUnlockedChapters(), chapter.Id()) > 0;
  CampaignUnlocks::ClearUnlockedChapter(chapter.Id());
  return {.id = chapter.Id(),
          .carClass = chapter.Class(),
          .backSprite = ToText(carTier) + "_" + ToText(chapter.Class()),
          .starsCount = chapter.CurrentStars(),
          .maxStarsCount = ActiveCampaignChapter::maxStars,
          .tricksCount = chapter.CurrentTricks(),
          .maxTricksCount = ActiveCampaignChapter::maxTricks,
          .hiddenObjectCount = chapter.CurrentHiddenObjects(),
          .maxHiddenObjectCount = ActiveCampaignChapter::maxHiddenObjects,
          .unlocked = chapter.IsUnlocked(),
          .unlockEffect = chapter.IsUnlocked() && isNew,
          .chapterNum = chapter.Number(),
          .notification = CampaignMainScreen::ChapterHasNotification(chapter),
          .chapterCarTier = carTier};
}

}  // namespace

// --- opening ---

void CampaignMainScreen::Open() {
  const CampaignRacePtr next = CampaignFeatureHandler::GetNextRace();
  // Prefers the tier of the next race and falls back on the one saved in the profile.
  OpenedTier() = next ? TierIndexOf(*next->Chapter()) : LastOpenedCampaignTier();
  OpenAsync();
}

void CampaignMainScreen::Open(int tierIndex, const std::string& chapterId, const std::string& raceId) {
  // Set before opening, since GetViewModel reads it to tell the view which tier to show open.
  OpenedTier() = tierIndex;
  OpenAsync();
  raceId.empty() ? CampaignChapterScreen::Open(chapterId) : CampaignChapterScreen::Open(chapterId, raceId);
}

void CampaignMainScreen::Open(const CampaignChapterPtr& chapter) {
  // A null chapter, such as one whose id was not found, opens the main screen alone.
  chapter ? Open(TierIndexOf(*chapter), chapter->Id()) : Open();
}

void CampaignMainScreen::Open(const CampaignRacePtr& race) {
  const CampaignChapterPtr chapter = race ? race->Chapter() : nullptr;
  chapter ? Open(TierIndexOf(*chapter), chapter->Id(), race->Id()) : Open();
}

void CampaignMainScreen::OpenChapter(const std::string& chapterId) {
  CampaignRewardSequence::OfferDeclinedAgain(chapterId);
  Open(CampaignManager::Instance()->GetChapterById(chapterId));
}

void CampaignMainScreen::OpenRace(const std::string& raceId, bool selectCar) {
  const CampaignRacePtr race = CampaignManager::Instance()->GetActiveRaceById(raceId);
  // The car is chosen before the race's screen opens. A null race is passed on as well:
  // SelectCarForRace ignores it and Open falls back on the main screen.
  if (selectCar) SelectCarForRace(race);
  Open(race);
}

void CampaignMainScreen::SelectCarForRace(const CampaignRacePtr& race) {
  const CampaignChapterPtr chapter = race ? race->Chapter() : nullptr;
  if (chapter) SelectAllowedCar(chapter->CarLimitation());
}

int CampaignMainScreen::LastOpenedCampaignTier() { return *Profile::Client().lastOpenedCampaignTier; }

// Saves the profile at once, so call it for a real change of tier and not on each repaint.
void CampaignMainScreen::SetLastOpenedCampaignTier(int index) {
  Profile::Client().lastOpenedCampaignTier = index;
  Profile::Instance()->SaveProfile();
}

int CampaignMainScreen::CurrentTierOpened() { return OpenedTier(); }

// --- badges ---

int CampaignMainScreen::GetNotificationsCount() {
  int count = 0;
  for (const CampaignTierPtr& tier : Tiers()) count += GetTierNotificationsCount(*tier);
  return count;
}

// Counts chapters, not rewards: a chapter with three things to claim adds 1. A locked tier adds
// nothing, whatever its chapters hold.
int CampaignMainScreen::GetTierNotificationsCount(const ActiveCampaignTier& tier) {
  if (!tier.IsUnlocked()) return 0;
  return int(std::ranges::count_if(
      tier.Chapters(), [](const CampaignChapterPtr& chapter) { return ChapterHasNotification(*chapter); }));
}

bool CampaignMainScreen::ChapterHasNotification(const ActiveCampaignChapter& chapter) {
  return ChapterHasRewardsForClaim(chapter) || ChapterHasNonRewardNotifications(chapter) ||
         ChapterOffersTierReward(chapter);
}

bool CampaignMainScreen::ChapterHasRewardsForClaim(const ActiveCampaignChapter& chapter) {
  return std::ranges::any_of(chapter.StarRewards(), &ActiveCampaignChapter::StarReward::CanBeClaimed) ||
         chapter.CanClaimAllHiddenObjectsReward() || chapter.CanClaimAllTricksReward() ||
         chapter.CanClaimChapterCompletedReward();
}

// Each chapter's map hands out what its tier owes.
bool CampaignMainScreen::ChapterOffersTierReward(const ActiveCampaignChapter& chapter) {
  const CampaignTierPtr tier = chapter.Tier();
  return tier && chapter.IsUnlocked() && std::ranges::count(tier->RewardCanBeClaimed(), true) > 0;
}

// An unlocked chapter keeps its mark until its id is among the visited ones.
bool CampaignMainScreen::ChapterHasNonRewardNotifications(const ActiveCampaignChapter& chapter) {
  return chapter.IsUnlocked() && std::ranges::count(CampaignUnlocks::VisitedChapters(), chapter.Id()) == 0;
}

// --- taps ---

void CampaignMainScreen::OnSelectChapter(int tierIndex, const std::string& lockedMessage) {
  LogInfo("Select chapter::{0}", tierIndex);
  // A locked tier only shows its message; neither the opened tier nor the visited list changes.
  if (!lockedMessage.empty()) return NotificationService::Instance()->ShowMessage(lockedMessage, true);
  // The cast also turns a negative index into a huge one, so this single test covers both ends.
  if (size_t(tierIndex) >= Tiers().size()) return;  // the campaign was rebuilt since the repaint

  CampaignUnlocks::AddTierToVisited(Tiers()[size_t(tierIndex)]->Id());
  // Tapping the open tier closes it, which leaves none open.
  OpenedTier() = tierIndex == OpenedTier() ? Model::none : tierIndex;
  // Closing a tier doesn't touch the profile, so the last one opened is still remembered.
  if (OpenedTier() != Model::none) SetLastOpenedCampaignTier(tierIndex);
  StartRoutine(_view->Repaint(GetViewModel()));
}

void CampaignMainScreen::OnSelectSmallChapter(const std::string& chapterId,
                                              const std::string& lockedMessage) {
  // An empty text means the tile was painted as unlocked; the lock is not looked up again here.
  if (lockedMessage.empty()) {
    CampaignRewardSequence::OfferDeclinedAgain(chapterId);
    CampaignChapterScreen::Open(chapterId);
  } else {
    NotificationService::Instance()->ShowMessage(lockedMessage, true);
  }
  LogInfo("Select small chapter::{0}", chapterId);
}

// --- painting ---

void CampaignMainScreen::OnCreate() {
  SimpleScreen::OnCreate();
  // If the campaign tutorial can launch, the screen starts with no tier open, whatever Open had
  // chosen. A newly unlocked tier or chapter found by GetViewModel still takes precedence.
  if (!TutorialManager::IsCanLaunchCampaignTutorial()) return;
  OpenedTier() = Model::none;
  _closedBlocks = true;
}

Routine CampaignMainScreen::RepaintAsync() {
  // The callbacks have to be in place before the repaint, which makes the tiers ready for taps.
  _view->Init(std::bind_front(&CampaignMainScreen::OnSelectChapter, this),
              std::bind_front(&CampaignMainScreen::OnSelectSmallChapter, this));
  co_await _view->Repaint(GetViewModel());
}

// Returns a pointer to _model, which the screen owns and the next call overwrites, so don't keep
// it as a snapshot.
IScreenEntityViewModel* CampaignMainScreen::GetViewModel() {
  _model = {};
  // Both lookups read the marks that GetChapters clears further down, so they can't be moved below
  // it.
  _model.unlockedTier = GetUnlockedTier();
  GetUnlockedChapter(_model.unlockedTier, _model.unlockedChapter);
  // Something newly unlocked overrides the tier that was open. With its mark cleared by this
  // painting, a later tap can choose freely.
  if (_model.unlockedTier != Model::none) {
    OpenedTier() = _model.unlockedTier;
    _closedBlocks = _model.unlockedChapter == Model::none;
  }
  _model.chapters = GetChapters();

  _model.starsCount = GetStarsCount();
  _model.maxStarsCount = GetMaxStarsCount();
  _model.tricksCount = GetTricksCount();
  _model.hiddenObjectCount = GetHiddenObjectCount();
  _model.maxTricksCount = _model.maxHiddenObjectCount = GetMaxTricksOrHiddenObjectCount();

  // With every tier unlocked, these fields keep the defaults from the reset above.
  if (const CampaignTierPtr next = GetNextTier()) {
    _model.startsToNextTier = *next->Prefab().unlockParam;
    // 45 stars of 60 give 0.75. A requirement of 0 counts as fulfilled and avoids dividing by
    // zero.
    _model.progress =
        _model.startsToNextTier > 0 ? float(_model.starsCount) / float(_model.startsToNextTier) : 1;
    _model.nextTier = *next->Prefab().carTier;
    _model.nextTierComplexityIcon = next->GetComplexityIcon();
  }
  _model.openedChapter = OpenedTier();
  return &_model;
}

std::vector<MainModel::Block> CampaignMainScreen::GetChapters() {
  if (Tiers().empty()) LogError("CampaignManager.Tiers is null!");

  std::vector<Model::Block> blocks;
  for (const CampaignTierPtr& tier : Tiers()) {
    blocks.push_back(GetCampaignTierData(*tier));
    // The block's position in the list, which comes back as tierIndex in OnSelectChapter.
    blocks.back().index = int(blocks.size()) - 1;
  }
  return blocks;
}

// Takes the marks of the tier and its chapters as newly unlocked, so that their effects play once.
MainModel::Block CampaignMainScreen::GetCampaignTierData(const ActiveCampaignTier& tier) {
  constexpr float barFill = 0.15f;  // the card's bar is an ornament
  const schema::TCampaignTier& record = tier.Prefab();
  // Stays 0 for a tier that is unlocked by something other than stars, so that another kind of
  // value is not shown as stars.
  const int stars = record.unlockType == schema::TTierUnlockType::Stars ? *record.unlockParam : 0;

  Model::Block block{
      .carTier = *record.carTier,
      .backSprite = record.bkgImage.empty() ? "Tier1" : *record.bkgImage,
      .progress = barFill,
      .unlocked = tier.IsUnlocked(),
      .icon = ToText(*record.carImage),
      .unlockValue = stars,
      .closedOnStart = std::exchange(_closedBlocks, false),
      .notification = TierHasNotification(tier),
      .unlockEffect = std::ranges::count(CampaignManager::Instance()->NewTiers(), tier.Id()) > 0,
      .starsToUnlock = stars,
      .sectionIcon = tier.GetComplexityIcon()};
  // Cleared only after the block has taken the mark into unlockEffect.
  if (block.unlockEffect) CampaignUnlocks::ClearUnlockedTier(tier.Id());

  for (const CampaignChapterPtr& chapter : tier.Chapters())
    block.smallChapters.push_back(GetChapterData(*chapter, block.carTier));
  return block;
}

void CampaignMainScreen::Describe(FieldTable& table) {
  // The base class describes its own fields in the same table.
  BaseScreen::Describe(table);
  table.Field("view", &CampaignMainScreen::_view);
}

}  // namespace zr
