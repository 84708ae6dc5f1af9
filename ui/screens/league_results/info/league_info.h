#pragma once

#include <string>
#include <vector>

#include "meta/leagues/league_manager.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class Image;
class Label;
class UILootbox;

// A box that a league's races can give. A tap tells what it holds.
class LootboxRewardInfo : public Component {
 public:
  void Repaint(const std::string& id);
  void OnPressed() const;

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  Ref<UILootbox> lootboxIcon;
  Ref<Label> carParts;
  Ref<Button> button;
  std::string lootboxId;
};

// One league with its range of trophies and its boxes. A tap opens its page with the cars that it admits.
class LeagueInfoBlock : public Component {
 public:
  void Repaint(const schema::League& league);
  void ShowRating(const schema::League& league);
  void ShowBoxes(const schema::League& league);
  void AddBox(const std::string& lootboxId);
  static LeaguePtr NextLeague(const schema::League& league) { return LeagueManager::NextLeague(league); }
  void Clear();

  void OnCreated() override;
  void OnDisabled() override { Clear(); }
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<Label> title, ratingRequirements, currentLeagueText;
  Ref<Image> leagueIcon;
  Ref<SceneObject> topList, bottomList;
  Ref<LootboxRewardInfo> boxProto;
  Ref<Button> button;
  std::vector<float> logoShiftByLeague;  // canvas units to the right

  // --- state ---
  std::vector<Ref<LootboxRewardInfo>> boxList;
  float _defaultLogoPos = 0;
};

// All leagues of the configuration with their rewards.
class LeaguesRewardInfoScreen : public SimpleScreen<LeaguesRewardInfoScreen> {
 public:
  void SetupLeaguesList();
  void Clear();

  using SimpleScreen::OnShow;
  void OnShow() override { SetupLeaguesList(); }
  void OnDisabled() override { Clear(); }
  static void Describe(FieldTable& table);

 private:
  Ref<LeagueInfoBlock> proto;  // hidden
  Ref<SceneObject> listContent;
  std::vector<Ref<LeagueInfoBlock>> list;
};

// The icon of the player's league.
class LeaguesLogo : public Component {
 public:
  void OnCreated() override;
  void OnEnabled() override { Repaint(); }
  static void Describe(FieldTable& table);

 private:
  void Repaint();

  Ref<Image> _logoImage;
  std::string _noLeagueId = "league_0";
};

// A badge for the kind of the next reward that waits on the trophy road. Its layout is
// ui/league_results/road_notification, which stands on the top bar's trophies.
class TrophyRoadNotification : public Component {
 public:
  enum class NotificationTypes { None, League, Coins, Vaziruru, Exp, Tickets, UpgradeParts, Cars, Lootbox };

  void SetNotification(NotificationTypes kind);
  void OnCreated() override;
  void OnEnabled() override { Repaint(); }
  static void Describe(FieldTable& table);

 private:
  void Repaint();

  Ref<SceneObject> leagueNotification, coinsNotification, vaziruruNotification, expNotification,
      ticketsNotification, upgradePartsNotification, carsNotification, lootboxNotification;
};

}  // namespace zr
