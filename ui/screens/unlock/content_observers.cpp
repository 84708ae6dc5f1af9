/*
 * Finds league slots, campaign chapters and tiers that are new since an earlier look, and opens
 * the unlock screen for them. Their observers compare the present state with a remembered one and
 * hold a find until its announcement is closed, so they can be asked repeatedly. The race pass
 * observer keeps no state and goes by the feature's mark as new. IsNewContentUnlocked has to come
 * before ShowNotification, because it picks the chapter or tier to announce.
 */
#include "ui/screens/unlock/content_observers.h"

#include <algorithm>
#include <utility>

#include "foundation/containers/lists.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/features/features_locker.h"
#include "meta/leagues/league_slot_manager.h"
#include "meta/seasons/seasons_manager.h"

namespace zr {

// The screen may outlast the observer, hence the checked ref. The flag is cleared before onClose
// runs, so that a caller who looks for more content there doesn't get the answered one again.
void ContentObserver::Announce(UnlockScreen::Mode mode, std::string param, std::function<void()> onClose) {
  UnlockScreen::Open(mode, std::move(param), [self = Ref(this), onClose = std::move(onClose)] {
    if (self) self->_isUnlocked = false;
    if (onClose) onClose();
  });
}

// --- league slots ---

int UnlockLeagueSlotObserver::GetAvailableSlot() {
  // Goes down from the top, so the first hit is the highest. If slots 1 and 2 of 3 are available,
  // the result is 2. noSlot is below every slot, so gaining the first one counts as a rise too.
  for (int slot = LeagueSlotManager::GetMaximumSlots(); slot >= 1; slot--)
    if (LeagueSlotManager::IsSlotAvailable(slot)) return slot;
  return noSlot;
}

// Slots that are available now become the baseline and aren't announced.
void UnlockLeagueSlotObserver::Init() {
  _unlockedSlotIndex = GetAvailableSlot();
  _isUnlocked = false;
}

bool UnlockLeagueSlotObserver::IsNewContentUnlocked() {
  // The baseline moves with every look, downwards too, so a slot that is lost and regained is
  // reported again. A rise from 1 to 2 is seen only once, which is why the flag has to carry it
  // through later looks.
  const int previous = std::exchange(_unlockedSlotIndex, GetAvailableSlot());
  _isUnlocked = _isUnlocked || previous < _unlockedSlotIndex;
  return _isUnlocked;
}

void UnlockLeagueSlotObserver::ShowNotification(std::function<void()> onClose) {
  Announce(UnlockScreen::Mode::LeagueSlot, {}, std::move(onClose));
}

// --- campaign chapters ---

bool UnlockCampaignChapterObserver::IsNewContentUnlocked() {
  // Has to come first, since ProcessNewUnlocks dereferences the list. Chapters found at the first
  // look count as known.
  TryInitialize();
  if (!_isUnlocked) ProcessNewUnlocks();
  return _isUnlocked;
}

void UnlockCampaignChapterObserver::TryInitialize() {
  if (!_unlockedChapters) _unlockedChapters = CampaignUnlocks::RecentlyUnlockedChapters();
}

void UnlockCampaignChapterObserver::ProcessNewUnlocks() {
  for (const std::string& id : CampaignUnlocks::RecentlyUnlockedChapters()) {
    // A chapter whose tier is locked or still new is passed over without being remembered, so it
    // can be announced later.
    if (Contains(*_unlockedChapters, id) || !IsChapterUnlocked(id)) continue;
    _unlockedChapter = id;
    _isUnlocked = true;
    _unlockedChapters->push_back(id);
    // Stops at one; further chapters wait until this announcement has been closed.
    return;
  }
}

bool UnlockCampaignChapterObserver::IsChapterUnlocked(const std::string& chapterId) {
  const CampaignUnlocks::Ids newTiers = CampaignManager::Instance()->NewTiers();  // these announce theirs
  return std::ranges::any_of(CampaignManager::Instance()->Tiers(), [&](const CampaignTierPtr& tier) {
    return tier->IsUnlocked() && !Contains(newTiers, tier->Id()) && tier->GetChapterById(chapterId);
  });
}

void UnlockCampaignChapterObserver::ShowNotification(std::function<void()> onClose) {
  Announce(UnlockScreen::Mode::CampaignChapter, _unlockedChapter, std::move(onClose));
}

// --- campaign tiers ---

bool UnlockCampaignBlockObserver::IsNewContentUnlocked() {
  const std::vector<std::string> current = CampaignManager::Instance()->NewTiers();
  if (!_unlockedBlocks) _unlockedBlocks = current;
  // Returns before comparing, so a tier that arrives while another waits to be announced is still
  // new afterwards.
  if (_isUnlocked) return true;

  const auto fresh = std::ranges::find_if(
      current, [this](const std::string& id) { return !Contains(*_unlockedBlocks, id); });
  if (fresh == current.end()) return false;
  _unlockedBlock = *fresh;
  // Takes over the whole list, not just the announced id. With A known and A, B and C current, B
  // is announced and C counts as known from then on.
  _unlockedBlocks = current;
  _isUnlocked = true;
  return true;
}

void UnlockCampaignBlockObserver::ShowNotification(std::function<void()> onClose) {
  Announce(UnlockScreen::Mode::CampaignBlock, _unlockedBlock, std::move(onClose));
}

// --- the race pass ---

bool UnlockSeasonPassPopupObserver::IsTutorialBlockComplete() {
  return SeasonsManager::IsSeasonTutorialComplete();
}

// The feature stays new until the player has answered the announcement, so that "later" holds for good. Whoever has found
// the pass by himself and had its lesson there needs no announcement any more.
bool UnlockSeasonPassPopupObserver::IsNewContentUnlocked() {
  return FeaturesLocker::IsNewUnlock(Feature::Seasons) && !IsTutorialBlockComplete() &&
         SeasonsManager::IsSeasonActiveAndUnlocked();
}

void UnlockSeasonPassPopupObserver::ShowNotification(std::function<void()> onClose) {
  // The mark is cleared on closing, not on opening, so an announcement that is never closed comes
  // up again.
  UnlockScreen::Open(UnlockScreen::Mode::RacePass, {}, [onClose = std::move(onClose)] {
    FeaturesLocker::ClearNewUnlock(Feature::Seasons);
    if (onClose) onClose();
  });
}

}  // namespace zr
