#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/settings/score_settings.h"
#include "foundation/startup/singletons.h"

namespace zr {

class RaceEventsMediator;

// Turns race events into short announcements and keeps them until the HUD takes them. There are two queues: one for the
// player's own feats and a common one for everything else. Texts, priorities and waiting times come from the race
// events settings; a kind that isn't listed there is never announced.
class GameplayNotifications : public SingletonDestructible<GameplayNotifications> {
 public:
  using Type = GameplayNotificationType;

  struct Announcement {
    Type type = Type::None;
    std::string message;  // rich text; in a queue a key or a finished text, translated when it is taken
    std::string name;     // a second line in plain text: a participant's name or a bonus
    Color color;
    int priority = 0;    // higher ones come first
    float maxDelay = 0;  // seconds that it may wait
    bool isPositive = false;
    bool disableBlackStrip = false;  // the HUD shows it without its background
    double lifeTimeEnd = 0;          // seconds of game time

    bool IsObsolete() const;
  };

  std::optional<Announcement> TryPopPlayerNotification() { return TryPop(_collectionPlayer); }
  std::optional<Announcement> TryPopCommonNotification() { return TryPop(_collectionCommon); }
  const std::vector<Announcement>& CollectionPlayer() const { return _collectionPlayer; }
  const std::vector<Announcement>& CollectionCommon() const { return _collectionCommon; }
  // Goes before those of equal and lower priority.
  void AddNotification(Announcement announcement);

  bool Mute() const { return _mute; }
  void SetMute(bool mute) { _mute = mute; }  // nothing new is announced; what is queued stays

  void LateInit() override;

 private:
  static std::optional<Announcement> TryPop(std::vector<Announcement>& queue);
  void Announce(std::optional<Announcement> announcement);
  // Drops those of its kind that still wait: another leader, or the other team that was about to win.
  void AnnounceLatest(std::optional<Announcement> announcement);
  void AnnounceTakedowns(RaceEventsMediator& bus);
  void AnnounceStandings(RaceEventsMediator& bus);
  void AnnounceTraps(RaceEventsMediator& bus);
  void AnnounceRaceFlow(RaceEventsMediator& bus);
  void OnTeamScoreCriticalStateChanged(int team, bool isCritical);
  void OnPlayerGate(int comboCount);

  std::vector<Announcement> _collectionPlayer, _collectionCommon;  // highest priority first
  bool _mute = false;
};

}  // namespace zr
