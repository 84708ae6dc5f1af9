/*
 * Fills one standings row from a player's record and a stick colour, then answers the tap that
 * opens its menu. Set stores both values before Repaint reads them, so a later Repaint alone draws
 * the last record again. The tap is listened for between OnEnabled and OnDisabled, and the item
 * chosen in the menu comes back through OnMenu.
 */
#include "ui/screens/leagues/standings/leaderboards_screen_item.h"

#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/screens/social/friends/friend_list.h"

namespace zr {

template struct Registered<LeaderboardsScreenItem>;

void LeaderboardsScreenItem::Set(const Color& stickColor, LeaderboardsScreen::LeaderboardPlayer player) {
  color = stickColor;
  leaderboardPlayer = std::move(player);
  Repaint();
}

// Rows are reused, so every colour is set for other players too.
void LeaderboardsScreenItem::Repaint() {
  const LeaderboardsScreen::LeaderboardPlayer& player = leaderboardPlayer;
  // The two kinds of row swap their colours: by default the player's has #00315A text on #FFFFFF,
  // the others #FFFFFF text on #24408F.
  const std::string& textColor = player.isPlayer ? _playerLabelColor : _playerBkgColor;
  _stickImage->color = color;
  // The player's own row gives up the place's colour that was just set.
  if (player.isPlayer) UIColor::SetColor(_stickImage, _playerStickColor);
  UIColor::SetColor(_bkgImage, player.isPlayer ? _playerBkgColor : _otherBkgColor);

  // An unknown place, -1, is shown as a dash.
  _positionLabel->text = player.position < 0 ? "-" : std::to_string(player.position);
  // Escaped, so that markup within a name can't restyle the label.
  _playerNameLabel->text = EscapeRichText(player.name);
  UIColor::SetColor(_positionLabel, textColor);
  UIColor::SetColor(_playerNameLabel, textColor);
  // In the player's own row the cup takes the label's colour even in the first three places.
  _raitingLabel->text = GetFormatRating(
      player.trophies, player.isPlayer ? _playerLabelColor : GetCupColor(player.position), textColor);
  IconManager::GetLeagueIconAsync(player.league, _leagueIcon);
}

// Every place but the first three gets the fallback, the unknown -1 too. The result refers to a
// field of this row and must not outlive it.
const std::string& LeaderboardsScreenItem::GetCupColor(int64_t position) const {
  return position == 1   ? _colorGold
         : position == 2 ? _colorSilver
         : position == 3 ? _colorBronze
                         : _playerBkgColor;
}

std::string LeaderboardsScreenItem::GetFormatRating(int64_t trophies, const std::string& cupColor,
                                                    const std::string& numberColor) {
  return UIFontSprite::GetSpriteTag(UIFontSprite::Cup, cupColor) + " " +
         UIColor::GetColoredOswaldString(numberColor, std::to_string(trophies));
}

void LeaderboardsScreenItem::OnClick() {
  if (leaderboardPlayer.isPlayer || !contextMenu) return;

  const bool isFriend = FriendList::GetFriendByProfileId(leaderboardPlayer.profileId) != nullptr;
  contextMenu->Setup(isFriend ? GetFriendContextMenu() : GetStrangerContextMenu(),
                     _playerNameLabel->Get<AnchoredRect>(), [self = Ref(this)](const std::string& itemId) {
                       if (self) self->OnMenu(itemId);
                     });
}

void LeaderboardsScreenItem::OnEnabled() {
  if (contextMenuBtn) contextMenuBtn->onClick.Add(this, &LeaderboardsScreenItem::OnClick);
}

void LeaderboardsScreenItem::OnDisabled() {
  // Clears the button's whole list, so enabling the row again doesn't leave OnClick in it twice.
  if (contextMenuBtn) contextMenuBtn->onClick.RemoveAll();
}

void LeaderboardsScreenItem::Describe(FieldTable& table) {
  using Self = LeaderboardsScreenItem;
  table.Field("stickImage", &Self::_stickImage).Field("bkgImage", &Self::_bkgImage);
  table.Field("positionLabel", &Self::_positionLabel).Field("playerNameLabel", &Self::_playerNameLabel);
  table.Field("raitingLabel", &Self::_raitingLabel).Field("leagueIcon", &Self::_leagueIcon);
  table.Field("contextMenu", &Self::contextMenu, "none")
      .Field("contextMenuBtn", &Self::contextMenuBtn, "none");
  table.Field("contextMenuItems", &Self::contextMenuItems).Field("otherBkgColor", &Self::_otherBkgColor);
  table.Field("playerBkgColor", &Self::_playerBkgColor).Field("playerLabelColor", &Self::_playerLabelColor);
  table.Field("playerStickColor", &Self::_playerStickColor).Field("colorGold", &Self::_colorGold);
  table.Field("colorSilver", &Self::_colorSilver).Field("colorBronze", &Self::_colorBronze);
}

}  // namespace zr
