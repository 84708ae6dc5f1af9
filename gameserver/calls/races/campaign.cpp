/*
 * Works out from a player's recorded race goals what is open in the campaign and how far each tier
 * is done. Update drives it: it sums the stars of the whole campaign, walks tiers, chapters and
 * races in the configured order, and writes flags, star counts and percentages straight into the
 * ledger through the OfTier, OfChapter and OfRace references. A caller that changes a race's goals
 * must therefore run Update afterwards to see the effect. Each flag that turns true leaves a
 * notice, which Update hands out once.
 */
#include "gameserver/calls/races/campaign.h"

#include "schema/enumerations/campaign.h"

namespace zr {
namespace {

using schema::TCampaignElement;

constexpr int goalsPerMainRace = 5;  // three stars, the hidden object and the trick

}  // namespace

std::shared_ptr<const schema::TCampaignRacePrefab> CampaignPath::FindRace(const std::string& id) const {
  return FindRecord(_player.prefabs.campaignRacesPrefab, &schema::TCampaignRacePrefab::id, id);
}

std::shared_ptr<const schema::TCampaignChapter> CampaignPath::FindChapter(const std::string& id) const {
  return FindRecord(_player.prefabs.campaignChapters, &schema::TCampaignChapter::id, id);
}

std::shared_ptr<const schema::TCampaignTier> CampaignPath::FindTier(const std::string& id) const {
  return FindRecord(_player.prefabs.campaignTiers, &schema::TCampaignTier::id, id);
}

schema::TCampaignRaceProgress& CampaignPath::OfRace(const std::string& id) {
  return EntryFor(_progress.racesProgress, id);
}
schema::TCampaignChapterProgress& CampaignPath::OfChapter(const std::string& id) {
  return EntryFor(_progress.chaptersProgress, id);
}
schema::TCampaignTierProgress& CampaignPath::OfTier(const std::string& id) {
  return EntryFor(_progress.tiersProgress, id);
}

// Every id in normalRaces must have a race prefab, as the lookup is used unchecked. A main race
// with two stars and the hidden object but no trick adds 1 race, 2 stars, 1 hidden object and 0
// tricks.
CampaignPath::Tally CampaignPath::Count(const schema::TCampaignChapter& chapter) {
  Tally tally;
  for (const std::string& id : chapter.normalRaces) {
    if (FindRace(id)->raceType != schema::TCampaignRaceType::Main) continue;
    const schema::TCampaignRaceProgress& race = OfRace(id);
    tally.races++;
    // The flags of lower stars may be set too, so the highest one alone decides: three stars count
    // 3, not 1 + 2 + 3.
    tally.stars += race.threeStarsGoalReached ? 3
                   : race.twoStarsGoalReached ? 2
                   : race.oneStarGoalReached  ? 1
                                              : 0;
    tally.hiddenObjects += race.hiddenGoalReached;
    tally.tricks += race.tricksGoalReached;
  }
  return tally;
}

bool CampaignPath::IsWon(const std::string& raceId) {
  // Main races are won by their first star and the others by their additional goal. Testing both
  // flags spares a lookup of the race type.
  return OfRace(raceId).oneStarGoalReached || OfRace(raceId).additionalGoalReached;
}

bool CampaignPath::IsComplete(const schema::TCampaignChapter& chapter) {
  // The test for an empty list comes first, because back() needs an element. A chapter without
  // races is never complete.
  return !chapter.normalRaces.empty() && IsWon(chapter.normalRaces->back());
}

// The unlock type decides which field of the chapter is read. An id that names no known chapter or
// race keeps the chapter closed, while a type without a case here opens it.
bool CampaignPath::IsEarned(const schema::TCampaignChapter& chapter, int allStars) {
  using enum schema::TChapterUnlockType;
  switch (chapter.unlockType) {
    case Stars: return allStars >= chapter.unlockParam;
    case CarClassObtained:
      return bool(FindRecord(_player.Server().cars, &schema::TPlayerCar::carClass, chapter.unlockClass));
    case ChapterComplete:
      return FindChapter(chapter.unlockEntityId) && IsComplete(*FindChapter(chapter.unlockEntityId));
    case RaceComplete: return FindRace(chapter.unlockEntityId) && IsWon(chapter.unlockEntityId);
    default: return true;
  }
}

void CampaignPath::Unlock(schema::Field<bool>& unlocked, TCampaignElement element, const std::string& id) {
  using enum schema::TCampaignUnlockType;
  // The exchange sets the flag and returns its old value, so an element that is open already gives
  // no second notice.
  if (std::exchange(unlocked.Edit(), true)) return;
  auto type = element == TCampaignElement::Tier      ? TierUnlock
              : element == TCampaignElement::Chapter ? ChapterUnlock
                                                     : RaceUnlock;
  AddRow(_notices, {.campaignElement = element, .elementId = id, .unlockType = type});
}

// A tier opens by the stars of the whole campaign, a chapter of an open tier by its own rule, and a race of an open
// chapter when the main race before it is won.
schema::TCampaignProgress CampaignPath::Update() {
  // Must be read before the loop, which goes through OfTier for every tier.
  bool isFirstUpdate = _progress.tiersProgress.empty();
  int allStars = 0;
  // The sum has to be finished before the first tier is looked at, since stars from later tiers
  // count towards it as well.
  for (const auto& chapter : _player.prefabs.campaignChapters) allStars += Count(*chapter).stars;

  for (const auto& tier : _player.prefabs.campaignTiers) {
    schema::TCampaignTierProgress& ofTier = OfTier(tier->id);
    if (allStars >= tier->unlockParam) Unlock(ofTier.unlocked, TCampaignElement::Tier, tier->id);
    int goals = 0, reached = 0;
    for (const std::string& chapterId : tier->chapterIds) {
      const schema::TCampaignChapter& chapter = *FindChapter(chapterId);
      schema::TCampaignChapterProgress& ofChapter = OfChapter(chapterId);
      // Only the opening depends on the rule. A chapter that is open stays open, even if its rule
      // no longer holds.
      if (ofTier.unlocked && IsEarned(chapter, allStars))
        Unlock(ofChapter.unlocked, TCampaignElement::Chapter, chapterId);
      bool isReached = ofChapter.unlocked;
      for (const std::string& raceId : chapter.normalRaces) {
        schema::Field<bool>& unlocked = OfRace(raceId).unlocked;
        if (isReached) Unlock(unlocked, TCampaignElement::Race, raceId);
        // Other races leave isReached as it is. With main A, optional B and main C, winning A
        // opens both B and C, and whatever follows C waits for C.
        if (FindRace(raceId)->raceType == schema::TCampaignRaceType::Main) isReached = IsWon(raceId);
      }
      Tally tally = Count(chapter);
      ofChapter.numStarsReceived = tally.stars;
      goals += tally.races * goalsPerMainRace;
      reached += tally.stars + tally.hiddenObjects + tally.tricks;
    }
    ofTier.numGoalsAchieved = reached;
    // Multiplying first keeps the integer division useful: 13 of 40 goals give 1300 / 40 = 32. A
    // tier without main races stays at 0 instead of dividing by zero.
    ofTier.progress = goals ? reached * 100 / goals : 0;
  }

  schema::TCampaignProgress whole = _progress;
  // Emptying the list keeps a second Update on the same object from repeating these notices. They
  // go into the returned copy, not into the ledger's progress.
  Rows<schema::TCampaignUnlock> notices = std::exchange(_notices.Edit(), {});
  if (isFirstUpdate) notices.clear();  // what is open from the start is no news
  whole.unlocks = notices;
  return whole;
}

}  // namespace zr
