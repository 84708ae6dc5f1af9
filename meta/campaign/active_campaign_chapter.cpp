/*
 * Builds a campaign chapter from its configured record and works out how far the player has come
 * in it. Create finds the record, reads the star rewards, makes the races and then takes in the
 * progress. UpdateProgress can be called again later; it sums up the main races and spreads their
 * stars over the three rewards in order. Faulty star rewards are logged and disabled, and faulty
 * race entries are logged and skipped, so the rest of the chapter remains usable.
 */
#include "meta/campaign/active_campaign_chapter.h"

#include <algorithm>
#include <ranges>

#include "foundation/text/text.h"
#include "platform/core/log.h"
#include "schema/enumerations/common.h"
#include "schema/rows.h"
#include "schema/types/campaign.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {
namespace {

// "5#Gear#100" or "5#Slugward_V04": the chapter's stars that it takes, then the reward.
ActiveCampaignChapter::StarReward ParseStarReward(const std::string& text) {
  const std::vector<std::string_view> pieces = Split(text, "#");
  // Two pieces are enough only for a car, which needs no amount. The reward is all that follows
  // the first "#": "5#Gear#100" gives 5 stars and "Gear#100". A count that isn't a number becomes
  // -1, which InitStarRewards catches.
  if (pieces.size() == 3 || (pieces.size() == 2 && ParseEnum<schema::CarBaseId>(pieces[1])))
    return {.reward = text.substr(pieces[0].size() + 1), .stars = ParseInt(pieces[0]).value_or(-1)};
  LogError("Reward string is wrong (num tokens != 3): {0}", text);
  return {};
}

}  // namespace

CampaignChapterPtr ActiveCampaignChapter::Create(const std::string& chapterId, int number,
                                                 std::weak_ptr<ActiveCampaignTier> tier) {
  const auto& records = RemotePrefabsManager::Prefabs().campaignChapters;
  auto chapter = std::make_shared<ActiveCampaignChapter>();
  chapter->_prefab = FindRow(records, &schema::TCampaignChapter::id, chapterId);
  if (!chapter->_prefab) {
    LogError(records.empty()
                 ? "[CAMPAIGN] ActiveCampaignChapter.InitPrefab: campaign chapters prefab is null or empty!"
                 : "[CAMPAIGN] ActiveCampaignChapter.InitPrefab: chapter with id {0} NOT found in prefab!",
             chapterId);
    return nullptr;
  }
  chapter->_chapterNumber = number;
  chapter->_tier = std::move(tier);
  // CarLimitation() and Class() read the front of this list, so it must never be empty.
  chapter->_carLimitations = {InternalCarLimitation::ForClass(chapter->_prefab->carClass)};
  // The order matters: the races take the chapter number set above, and UpdateProgress needs both
  // the rewards and the races. The races get only a weak reference to the chapter, as it owns them
  // and a shared one would keep both alive forever.
  chapter->InitStarRewards();
  chapter->InitRaces(chapter);
  chapter->UpdateProgress();
  return chapter;
}

const std::string& ActiveCampaignChapter::Id() const { return _prefab->id; }

void ActiveCampaignChapter::InitStarRewards() {
  const std::vector<std::string>& texts = _prefab->normalRewards;
  // Surplus texts are ignored; a missing one leaves its reward at -1 stars.
  for (size_t i = 0; i < std::min(texts.size(), _starRewards.size()); i++)
    _starRewards[i] = ParseStarReward(texts[i]);

  // The texts count all stars so far; the model keeps the steps between them.
  int starsBefore = 0;
  // Totals of 5, 12 and 21 become steps of 5, 7 and 9. A missing, unreadable or falling total
  // makes a step negative: 5, 12 and -1 end in -13.
  for (StarReward& reward : _starRewards) reward.stars -= std::exchange(starsBefore, reward.stars);
  if (std::ranges::all_of(_starRewards, [](const StarReward& reward) { return reward.stars >= 0; })) return;

  LogError(texts.size() < _starRewards.size()
               ? "ActiveCampaignChapter: wrong number of normal rewards in prefab for chapter {0}"
               : "ActiveCampaignChapter: wrong number of stars for normal rewards in prefab for chapter {0}",
           _prefab->name);
  // One bad step spoils the others, so all three are disabled: at -1 the progress stays 0 and
  // nothing can be claimed.
  for (StarReward& reward : _starRewards) reward.stars = -1;
}

void ActiveCampaignChapter::InitRaces(const std::weak_ptr<ActiveCampaignChapter>& self) {
  ActiveCampaignRace::Numbers numbers{.chapter = _chapterNumber};
  for (const std::string& id : _prefab->normalRaces) {
    if (id.empty()) {
      LogError("[CAMPAIGN] ActiveCampaignChapter.InitRaces(): raceId is null or empty!");
      continue;
    }
    auto record =
        FindRow(RemotePrefabsManager::Prefabs().campaignRacesPrefab, &schema::TCampaignRacePrefab::id, id);
    if (!record) {
      LogError("[CAMPAIGN] ActiveCampaignChapter.InitRaces() race with id {0} NOT found in prefab!", id);
      continue;
    }
    const bool isMain = record->raceType == schema::TCampaignRaceType::Main;
    // A main race starts the count of optional ones anew: main, optional, optional, main in
    // chapter 2 become 2.1, 2.1.1, 2.1.2 and 2.2. Entries skipped above use up no number.
    numbers.main += isMain;
    numbers.additional = isMain ? 0 : numbers.additional + 1;
    _races.push_back(std::make_shared<ActiveCampaignRace>(record, self, numbers));
  }
}

void ActiveCampaignChapter::UpdateProgress() {
  _progress = CampaignChapterProgress::GetProgress(Id());
  _starRewards[0].isReceived = _progress.firstRewardReceived;
  _starRewards[1].isReceived = _progress.secondRewardReceived;
  _starRewards[2].isReceived = _progress.thirdRewardReceived;

  _currentStars = _currentHiddenObjects = _currentTricks = 0;
  for (const CampaignRacePtr& race : _races) {
    // Optional races have no stars, hidden object or tricks goal to count.
    if (!race->IsMainRace()) continue;
    _currentStars += race->Progress().numStars;
    _currentHiddenObjects += race->Progress().hiddenGoalReached;
    _currentTricks += race->Progress().tricksGoalReached;
  }

  // Each reward uses up its step before the next one gets any stars. With steps of 5, 7 and 9, 8
  // stars give 1, then 3/7, then 0, because by then starsLeft is -4. A step of 0 counts as full
  // and is never divided by.
  int starsLeft = _currentStars;
  for (StarReward& reward : _starRewards) {
    if (reward.stars < 0 || starsLeft < 0)
      reward.progress01 = 0;
    else
      reward.progress01 = starsLeft >= reward.stars ? 1 : float(starsLeft) / float(reward.stars);
    starsLeft -= reward.stars;
  }
}

CampaignRacePtr ActiveCampaignChapter::GetRaceById(std::string_view id) const {
  auto found = std::ranges::find(_races, id, &ActiveCampaignRace::Id);
  return found == _races.end() ? nullptr : *found;
}

CampaignRacePtr ActiveCampaignChapter::GetRaceByName(std::string_view name) const {
  auto found =
      std::ranges::find_if(_races, [&](const CampaignRacePtr& race) { return race->Prefab().name == name; });
  return found == _races.end() ? nullptr : *found;
}

CampaignRacePtr ActiveCampaignChapter::GetLastNotFinishedRace() const {
  // Searches from the end, so the furthest race wins. The daily tries are asked of main races
  // only; an optional race just has to be unlocked and not yet won.
  for (const CampaignRacePtr& race : _races | std::views::reverse)
    if (race->Progress().isUnlocked && !race->AlreadyWon() && (!race->IsMainRace() || race->CanBeReplayed()))
      return race;
  return nullptr;
}

}  // namespace zr
