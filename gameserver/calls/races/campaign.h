#pragma once

#include "gameserver/core/player.h"
#include "schema/types/campaign.h"

namespace zr {

// One player's way through the campaign: what is open, and how far chapters and tiers are done.
class CampaignPath {
 public:
  explicit CampaignPath(Player& player) : _player(player), _progress(player.ledger.campaign.Edit()) {}

  // Null for an unknown id.
  std::shared_ptr<const schema::TCampaignRacePrefab> FindRace(const std::string& id) const;
  std::shared_ptr<const schema::TCampaignChapter> FindChapter(const std::string& id) const;
  std::shared_ptr<const schema::TCampaignTier> FindTier(const std::string& id) const;

  schema::TCampaignRaceProgress& OfRace(const std::string& id);
  schema::TCampaignChapterProgress& OfChapter(const std::string& id);
  schema::TCampaignTierProgress& OfTier(const std::string& id);

  // Over the main races of a chapter.
  struct Tally {
    int races = 0, stars = 0, hiddenObjects = 0, tricks = 0;
  };
  Tally Count(const schema::TCampaignChapter& chapter);
  bool IsWon(const std::string& raceId);
  bool IsComplete(const schema::TCampaignChapter& chapter);  // its last race is won

  // Opens what the player has earned. Returns the whole progress, with a notice for everything that this has opened.
  schema::TCampaignProgress Update();

 private:
  bool IsEarned(const schema::TCampaignChapter& chapter, int allStars);
  void Unlock(schema::Field<bool>& unlocked, schema::TCampaignElement element, const std::string& id);

  Player& _player;
  schema::TCampaignProgress& _progress;
  schema::Field<Rows<schema::TCampaignUnlock>> _notices;
};

}  // namespace zr
