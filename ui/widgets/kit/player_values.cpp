/*
 * Shows a player's counts, level, helmet, league and season end in labels and images.
 * UIPlayerContextValue and UIPlayerValue paint a number on enabling and again when their Source()
 * notifies. UIPlayerInfo does the same for changes of experience, and LeagueSeasonEndWidget for a
 * new league status. The cups are read once, at the start.
 */
#include "ui/widgets/kit/player_values.h"

#include "meta/leagues/league_manager.h"
#include "platform/canvas/layout.h"
#include "platform/controls/slider.h"
#include "platform/core/log.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_stats.h"
#include "schema/types/leagues.h"
#include "schema/types/leagues_calls.h"
#include "server/profile/player_level_system.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

void UIPlayerContextValue::OnEnabled() {
  Repaint();
  Source().Add(this, &UIPlayerContextValue::Repaint);
}

Notification<>& UIPlayerContextValue::Source() const { return PlayerContext::onFoundsChange; }
void UIPlayerContextValue::Repaint() { Show(RaceStats::GetValueByAllCars(PlayerContext::PlayerId(), type)); }

void UIPlayerContextValue::Show(int value) {
  // The layout is rebuilt only when the number of characters changes: 99 to 100 rebuilds it, 100
  // to 250 doesn't.
  const size_t lengthBefore = textMesh->text.size();
  textMesh->text = std::to_string(value);
  if (const Ref<AnchoredRect> area = Get<AnchoredRect>(); area && textMesh->text.size() != lengthBefore)
    LayoutGroup::Rebuild(*area);
}

// The source has to match what Repaint reads, or the number would go stale.
Notification<>& UIPlayerValue::Source() const {
  return updateFromProfile ? Profile::onProfileUpdate : UIPlayerContextValue::Source();
}

// The profile serves two types here, Coin and Gear; for another type an error is logged and the
// old text stays.
void UIPlayerValue::Repaint() {
  if (!updateFromProfile)
    UIPlayerContextValue::Repaint();
  else if (type == RaceStatsType::Coin)
    Show(Profile::Coins());
  else if (type == RaceStatsType::Gear)
    Show(Profile::Gears());
  else
    LogError("Profile doesn't support {0}", type);
}

void UIPlayerInfo::OnEnabled() {
  Repaint();
  Profile::onChangedCash.Add(this, &UIPlayerInfo::OnChangedCash);
}

void UIPlayerInfo::OnDisabled() { Profile::onChangedCash.Remove(this, &UIPlayerInfo::OnChangedCash); }

// Experience is the one type that this widget shows, so changes of other types need no repaint.
void UIPlayerInfo::OnChangedCash(schema::TCashType type) {
  if (type == schema::TCashType::Exp) Repaint();
}

void UIPlayerInfo::Repaint() {
  if (!Profile::IsServerProfileExists()) return;
  const PlayerLevelSystem::LevelInfo levels = PlayerLevelSystem::GetPlayerLevelInfo();
  nameLabel->text = EscapeRichText(*Profile::Server().name);
  levelLabel->text = std::to_string(levels.current.number);
  // At the highest level the next one isn't above the current, and the bar stays at 0 without
  // dividing. Below it, 150 points of 600 needed give 0.25.
  const bool isHighest = levels.next.number <= levels.current.number;
  // The experience counts from the last level-up.
  progressBar->SetValue(isHighest ? 0 : float(PlayerLevelSystem::CurrentExp()) / levels.next.experience);
}

void PlayerHelmetIcon::Setup(std::string_view helmetId) { IconManager::GetHelmetIconAsync(helmetId, _image); }

// Only a widget marked with playerIcon fills itself; another one waits for a call of Setup.
void PlayerHelmetIcon::OnEnabled() {
  if (playerIcon) Setup(*Profile::Server().iconId);
}

void UILeagueCups::OnStarted() { Get<Label>()->text = std::to_string(LeagueManager::Cups()); }

// Checks once a frame until the manager exists. Without a current league the image keeps its
// sprite.
Routine UILeagueSmallIcon::Load() {
  while (!LeagueManager::Instance()) co_await NextFrame();
  if (const auto league = LeagueManager::CurrentLeague())
    IconManager::GetLeagueIconAsync(*league->smallIconId, Get<Image>());
}

// The page may open before a game that has only just started knows the status, and stay open over the season's end.
void LeagueSeasonEndWidget::OnEnabled() {
  // Subscribing comes before the early return, so a widget opened without a manager or a status
  // still gets painted when a status arrives.
  LeagueManager::onUpdateLeagueStatus.Add(this, &LeagueSeasonEndWidget::Repaint);
  if (!LeagueManager::Instance()) return;
  if (const auto& status = LeagueManager::Instance()->LeagueStatus()) Repaint(*status);
}

void LeagueSeasonEndWidget::OnDisabled() {
  LeagueManager::onUpdateLeagueStatus.Remove(this, &LeagueSeasonEndWidget::Repaint);
}

// Turns the end time into a remaining span: an end at 1000 with the clock at 940 starts the timer
// at 60 seconds. Each new status sets the time anew.
void LeagueSeasonEndWidget::Repaint(const schema::TLeagueStatusResponse& status) {
  _labelTimer->Init(std::chrono::seconds(*status.endsAtSeconds - UnbiasedTime::ToUnixSeconds()));
}

void LeagueSeasonEndWidget::Describe(FieldTable& table) {
  table.Field("labelTimer", &LeagueSeasonEndWidget::_labelTimer);
}
template struct Registered<LeagueSeasonEndWidget>;

template struct Registered<UILeagueCups>;
template struct Registered<UILeagueSmallIcon>;
void UIPlayerContextValue::Describe(FieldTable& table) {
  table.Field("type", &UIPlayerContextValue::type);
  table.Field("textMesh", &UIPlayerContextValue::textMesh);
}
template struct Registered<UIPlayerContextValue>;

// The base fields come first, so type and textMesh can be set for this widget too.
void UIPlayerValue::Describe(FieldTable& table) {
  UIPlayerContextValue::Describe(table);
  table.Field("updateFromProfile", &UIPlayerValue::updateFromProfile);
}
template struct Registered<UIPlayerValue>;

void UIPlayerInfo::Describe(FieldTable& table) {
  table.Field("nameLabel", &UIPlayerInfo::nameLabel);
  table.Field("levelLabel", &UIPlayerInfo::levelLabel);
  table.Field("progressBar", &UIPlayerInfo::progressBar);
}
template struct Registered<UIPlayerInfo>;

void PlayerHelmetIcon::Describe(FieldTable& table) {
  table.Field("image", &PlayerHelmetIcon::_image);
  table.Field("playerIcon", &PlayerHelmetIcon::playerIcon);
}
template struct Registered<PlayerHelmetIcon>;

}  // namespace zr
