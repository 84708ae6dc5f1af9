/*
 * Keeps the server's progress record and, beside it, a model of tiers, chapters and races made
 * from the configuration. A new record is stored first and the parts it concerns are refreshed
 * after that, because progress is read back through the static CampaignProgress. A fetch from the
 * server also rebuilds the model, while records that come with a claim or a race result leave its
 * objects in place. Lookups walk the tiers in order and hand out shared pointers, so a caller can
 * hold a part longer than the model does.
 */
#include "meta/campaign/campaign_manager.h"

#include <algorithm>

#include "foundation/text/text.h"
#include "schema/rows.h"
#include "schema/types/campaign.h"
#include "schema/types/campaign_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/race_calls.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

template struct Registered<CampaignManager>;

namespace {

// The first thing that `find` finds in a chapter.
template <class Find>
CampaignRacePtr FindInChapters(const std::vector<CampaignTierPtr>& tiers, Find find) {
  // The search stops at the first match in tier and chapter order, so a race listed in two
  // chapters is found in the earlier one.
  for (const CampaignTierPtr& tier : tiers)
    for (const CampaignChapterPtr& chapter : tier->Chapters())
      if (CampaignRacePtr race = find(*chapter)) return race;
  return nullptr;
}

// The configuration's name of a race leads to its id, and that into the model.
CampaignRacePtr FindByRecordName(const CampaignManager& campaign, std::string_view name) {
  // Null has two causes here: the configuration has no such name, or it has one whose id isn't in
  // the model. GetActiveRaceByName skips this table and asks the chapters themselves.
  auto record = FindRow(RemotePrefabsManager::Prefabs().campaignRacesPrefab,
                        &schema::TCampaignRacePrefab::name, std::string(name));
  return record ? campaign.GetActiveRaceById(record->id) : nullptr;
}

}  // namespace

void CampaignManager::Init() {
  SingletonDontdestroy::Init();
  // Offered under both interfaces, so that code which knows just one of them can reach the
  // campaign without this class.
  Upward<CampaignState>::Offer(this);
  Upward<CampaignRaces>::Offer(this);
}

// --- progress ---

const schema::TCampaignProgress& CampaignManager::CampaignProgress() {
  // Static, because a reference to it is returned and has to outlive the call.
  static const schema::TCampaignProgress none;
  return _instance && _instance->_campaignProgress ? *_instance->_campaignProgress : none;
}

void CampaignManager::GetProgressFromServer() {
  LogInfo("[CampaignManager] GetProgressFromServer called!");
  server::GetCampaignProgress().OnResult(this, [this](const schema::TGetCampaignProgressResponse& reply) {
    LogInfo("[CampaignManager]: OnGetProgress.");
    // A reply without a record keeps the one held before, and the model is still rebuilt.
    if (reply.campaignProgress) _campaignProgress = reply.campaignProgress;
    // The rebuild goes first: unlocks are looked up by id and must refresh the new objects, not
    // the ones being replaced.
    InitCampaign();
    ProcessProgress();
  });
}

void CampaignManager::InitCampaign() {
  _tiers.clear();
  for (const auto& record : RemotePrefabsManager::Prefabs().campaignTiers)
    _tiers.push_back(ActiveCampaignTier::Create(record));
  // The current parts move to their successors with the same id. One that the configuration no
  // longer has becomes null, which is why the code that ends a race checks for it.
  if (_currentTier) _currentTier = GetTierById(_currentTier->Id());
  if (_currentChapter) _currentChapter = GetChapterById(_currentChapter->Id());
  if (_currentRace) _currentRace = GetActiveRaceById(_currentRace->Id());
}

void CampaignManager::SetProgress(ProgressPtr progress) {
  if (!progress) return;
  _campaignProgress = std::move(progress);
  ProcessProgress();
}

void CampaignManager::ProcessProgress() {
  // After this the current race, its chapter and its tier are up to date, and so is what the
  // unlocks lead to; other parts keep the progress they had. The current ones are reached by
  // pointer, since a race from RunCheatRace may be missing from the model.
  if (_currentRace) _currentRace->UpdateProgress();
  if (_currentChapter) _currentChapter->UpdateProgress();
  if (_currentTier) _currentTier->UpdateProgress();

  auto refreshRace = [this](const std::string& id) {
    CampaignRacePtr race = GetActiveRaceById(id);
    if (!race) return LogError("UpdateProgressForRace: Can't find race with id {0}", id);
    race->UpdateProgress();
    LogInfo("Race progress updated: {0} ({1}).", race->Prefab().name, id);
  };
  auto refreshChapter = [this](const std::string& id) {
    if (CampaignChapterPtr chapter = GetChapterById(id)) return chapter->UpdateProgress();
    LogError("Can't update chapter progress: chapter with id {0} NOT found!", id);
  };
  auto refreshTier = [this](const std::string& id) {
    if (CampaignTierPtr tier = GetTierById(id)) return tier->UpdateProgress();
    LogError("Can't update tier progress: tier with id {0} NOT found!", id);
  };
  // The three functions run within this call. Without any record the list is empty, which still
  // clears the last unlocked race.
  _unlocksProcessor.ProcessUnlocks(CampaignProgress().unlocks, refreshRace, refreshChapter, refreshTier);
}

void CampaignManager::UpdateChapterProgress(ProgressPtr progress, const CampaignChapterPtr& chapter) {
  UpdateChapterAndTierProgress(std::move(progress), chapter, nullptr);
}

void CampaignManager::UpdateChapterAndTierProgress(ProgressPtr progress, const CampaignChapterPtr& chapter,
                                                   const CampaignTierPtr& tier) {
  if (!progress) return;
  // Stored before the refreshes, which need the new record. Its unlocks aren't processed on this
  // path, so no markers are set.
  _campaignProgress = std::move(progress);
  // The page that has claimed may hold parts from before a login. Its badge and the next visit read their successors.
  if (chapter) {
    chapter->UpdateProgress();
    // If the model hasn't been rebuilt, the successor is the same object and is refreshed twice.
    if (const CampaignChapterPtr successor = GetChapterById(chapter->Id())) successor->UpdateProgress();
  }
  if (tier) {
    tier->UpdateProgress();
    if (const CampaignTierPtr successor = GetTierById(tier->Id())) successor->UpdateProgress();
  }
}

void CampaignManager::UpdateChapterAndRacesProgress(std::string_view chapterId, ProgressPtr progress) {
  if (!progress) return;
  _campaignProgress = std::move(progress);
  // An unknown id still leaves the new record in place; the refresh is what gets skipped.
  CampaignChapterPtr chapter = GetChapterById(chapterId);
  if (!chapter) return;
  for (const CampaignRacePtr& race : chapter->Races()) race->UpdateProgress();
  chapter->UpdateProgress();
}

// --- the model ---

CampaignUnlocks::Ids CampaignManager::NewTiers() const {
  CampaignUnlocks::Ids ids = CampaignUnlocks::RecentlyUnlockedTiers();
  // This filters a copy, so a tier that is left out keeps its saved marker. With tiers A and B
  // marked and every chapter of B locked, the result is A; once a chapter of B opens, B is listed
  // too.
  std::erase_if(ids, [this](const std::string& id) {
    const CampaignTierPtr tier = GetTierById(id);
    return !tier || std::ranges::none_of(tier->Chapters(), &ActiveCampaignChapter::IsUnlocked);
  });
  return ids;
}

CampaignTierPtr CampaignManager::GetTierById(std::string_view id) const {
  auto found = std::ranges::find(_tiers, id, &ActiveCampaignTier::Id);
  return found == _tiers.end() ? nullptr : *found;
}

CampaignChapterPtr CampaignManager::GetChapterById(std::string_view id) const {
  for (const CampaignTierPtr& tier : _tiers)
    if (CampaignChapterPtr chapter = tier->GetChapterById(id)) return chapter;
  return nullptr;
}

CampaignRacePtr CampaignManager::GetActiveRaceById(std::string_view id) const {
  return FindInChapters(_tiers,
                        [&](const ActiveCampaignChapter& chapter) { return chapter.GetRaceById(id); });
}

CampaignRacePtr CampaignManager::GetActiveRaceByName(std::string_view name) const {
  return FindInChapters(_tiers,
                        [&](const ActiveCampaignChapter& chapter) { return chapter.GetRaceByName(name); });
}

bool CampaignManager::IsRaceAlreadyWon(std::string_view id) const {
  CampaignRacePtr race = GetActiveRaceById(id);
  return race && race->AlreadyWon();
}

bool CampaignManager::IsRaceWithNameAlreadyWon(std::string_view name) const {
  CampaignRacePtr race = GetActiveRaceByName(name);
  return race && race->AlreadyWon();
}

bool CampaignManager::IsRaceWithNameComplete(std::string_view name) const {
  CampaignRacePtr race = FindByRecordName(*this, name);
  return race && race->AlreadyWon();
}

bool CampaignManager::RaceWasPlayedBefore(std::string_view id) {
  if (!_instance) return false;
  // The race counts from the moment it is made current, before any record mentions it. Case is
  // ignored here, while the lookup below gets the id as given.
  if (_instance->_currentRace && ToLower(_instance->_currentRace->Id()) == ToLower(id)) return true;
  CampaignRacePtr race = _instance->GetActiveRaceById(id);
  return race && race->Progress().wasPlayedBefore;
}

// Reads the record alone, so a last race that has since left the configuration still counts.
bool CampaignManager::AnyRaceWasPlayedBefore() { return !CampaignProgress().lastRaceId.empty(); }

bool CampaignManager::RaceCanBeStarted(std::string_view raceId, const CampaignChapterPtr& chapter) {
  if (!chapter) {
    LogError("RaceCanBeStarted: returning false: chapter is null!");
    return false;
  }
  // Just this chapter is searched, so a race that belongs to another one is refused and logged.
  CampaignRacePtr race = chapter->GetRaceById(raceId);
  if (!race) LogError("RaceCanBeStarted: race {0} not found in chapter {1}!", raceId, chapter->Id());
  // A main race may be driven again after a win; any other closes once it is won.
  return race && race->Progress().isUnlocked && (race->IsMainRace() || !race->AlreadyWon());
}

std::string CampaignManager::GetRaceSerialIdByName(std::string_view name) const {
  if (CampaignRacePtr race = FindByRecordName(*this, name)) return race->RaceSerialId();
  LogError("The campaign has no race named {0}", name);
  return {};
}

}  // namespace zr
