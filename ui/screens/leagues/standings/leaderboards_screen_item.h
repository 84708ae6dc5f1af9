/*
 * Declares a standings row that keeps the player it shows, so that painting, the tap and the
 * menu's choice all work from one record. Set is the way in and Repaint draws what is stored,
 * while the menu's items and actions are left to PlayerMenuItems.
 */
#pragma once

#include <string>

#include "ui/screens/leagues/party/player_menu.h"
#include "ui/screens/leagues/standings/leaderboards_screen.h"

namespace zr {

// One row of the leaderboard. A tap on another player's opens a small menu.
class LeaderboardsScreenItem : public Component {
 public:
  void Set(const Color& stickColor, LeaderboardsScreen::LeaderboardPlayer player);
  void Repaint();
  const std::string& GetCupColor(int64_t position) const;
  // Static, so the same cup and number can be written without a row.
  static std::string GetFormatRating(int64_t trophies, const std::string& cupColor,
                                     const std::string& numberColor);
  void OnClick();
  std::vector<UIContextMenu::Item> GetFriendContextMenu() const {
    return contextMenuItems.GetFriendContextMenu();
  }
  std::vector<UIContextMenu::Item> GetStrangerContextMenu() const {
    return contextMenuItems.GetStrangerContextMenu();
  }
  void OnMenu(const std::string& itemId) const {
    PlayerMenuItems::OnMenu(leaderboardPlayer.profileId, itemId);
  }

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  // --- settings; colours are "#RRGGBB" ---
  Ref<Image> _stickImage, _bkgImage, _leagueIcon;
  Ref<Label> _positionLabel, _playerNameLabel, _raitingLabel;
  Ref<UIContextMenu> contextMenu;
  Ref<Button> contextMenuBtn;  // a row without it has no menu
  PlayerMenuItems contextMenuItems;
  std::string _otherBkgColor = "#24408F";
  // _playerBkgColor is also the text colour of the other players' rows and their cup colour from
  // the fourth place on, so a change here reaches those too.
  std::string _playerBkgColor = "#FFFFFF", _playerLabelColor = "#00315A", _playerStickColor = "#E7329D";
  std::string _colorGold = "#FFCA3E", _colorSilver = "#AFB3B4", _colorBronze = "#C15A22";

  // --- state ---
  Color color;
  LeaderboardsScreen::LeaderboardPlayer leaderboardPlayer;
};

}  // namespace zr
