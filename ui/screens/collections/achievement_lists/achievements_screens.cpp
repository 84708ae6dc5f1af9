/*
 * Shows the active achievements on two screens, with those already reached at the top.
 * AchievementsScreen reuses its rows and repaints whenever the controller's list is updated.
 * RaceAchievementsScreen builds rows with collect buttons, keeps its list in one order while it is
 * shown, and follows the profile for the coins. GotoGarage picks where the player goes after the
 * race.
 */
#include "ui/screens/collections/achievement_lists/achievements_screens.h"

#include "foundation/scenes/deep_link_manager.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "meta/achievements/achievement_controller.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_events_manager.h"
#include "race/session/scene/race.h"
#include "schema/types/events.h"
#include "server/profile/profile.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/events/details/event_details_screen.h"
#include "ui/screens/events/list/events_screen.h"
#include "ui/screens/garage/cards/achievement_record.h"

namespace zr {

template struct Registered<AchievementsScreen>;
template struct Registered<RaceAchievementsScreen>;

// Rows are added when there are too few and switched off when there are too many, but not
// destroyed. With 3 rows and 5 achievements 2 are copied; if 4 achievements remain later, the
// fifth row is hidden.
void AchievementsScreen::Repaint() {
  const ChainAchievements achievements = ActiveAchievementsReachedFirst();
  // The layout has to supply at least one row, as the first serves as the pattern for the copies.
  std::vector<Ref<AchievementRecord>> rows = _achievementList->GetAllInChildren<AchievementRecord>(true);
  while (rows.size() < achievements.size()) rows.push_back(Copy(rows.at(0), _achievementList));
  for (size_t i = 0; i < rows.size(); i++) {
    if (i < achievements.size()) rows[i]->SetAchievement(*achievements[i]);
    rows[i]->Object().SetActive(i < achievements.size());
  }
}

void AchievementsScreen::OnEnabled() {
  AchievementController::Instance()->onUpdateAchievementList.Add(this, &AchievementsScreen::Repaint);
}

void AchievementsScreen::OnDisabled() {
  // The controller may already be gone when the screen is switched off, so it is checked before
  // the handler is taken away.
  if (const Ref<AchievementController> controller = AchievementController::Instance())
    controller->onUpdateAchievementList.Remove(this, &AchievementsScreen::Repaint);
}

void AchievementsScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("achievementList", &AchievementsScreen::_achievementList);
}

// --- after a race ---

void RaceAchievementsScreen::OnShow() {
  // Asks RepaintAchievements below for a fresh list, so it has to be set before that call.
  _sort = true;
  // The item in the layout is just the pattern for the rows and must not show as one itself.
  _achievementListItem->Object().SetActive(false);
  UIHelper::SetAction(_btnContinue, this, [this] { Continue(); });
  RepaintAchievements();
  // Profile updates repaint the coins later; this call fills the label for the time before the
  // first of them.
  RepaintCoins();
}

void RaceAchievementsScreen::OnEnabled() {
  Profile::onProfileUpdate.Add(this, &RaceAchievementsScreen::RepaintCoins);
  // The back button does the same as the continue button.
  CommonScreensManager::Instance()->onAndroidBackPressed.Add(this, &RaceAchievementsScreen::Continue);
}

void RaceAchievementsScreen::OnDisabled() {
  Profile::onProfileUpdate.Remove(this, &RaceAchievementsScreen::RepaintCoins);
  if (const Ref<CommonScreensManager> common = CommonScreensManager::Instance())
    common->onAndroidBackPressed.Remove(this, &RaceAchievementsScreen::Continue);
  if (_btnContinue) _btnContinue->onClick.RemoveAll();
}

void RaceAchievementsScreen::RepaintAchievements() {
  constexpr float listStart = -25;  // canvas units
  // The list is fetched and ordered once per show. Later repaints use the kept one, so rows don't
  // jump about as achievements are reached or collected.
  if (std::exchange(_sort, false)) _list = ActiveAchievementsReachedFirst();
  RebuildAchievementRows(_achievementItemsPool, _achievementListItem, _list, this,
                         [this] { RepaintAchievements(); });
  // Rebuilding the rows also takes the list back to its start.
  _achievementsScroll->content->anchoredPosition.y = listStart;
}

void RaceAchievementsScreen::RepaintCoins() {
  _coinsLabel->text = UIFontSprite::GetSpriteTag(UIFontSprite::GoldCurrency) +
                      UIColor::GetColoredOswaldString(UIColor::White, Profile::Coins());
}

Routine RaceAchievementsScreen::GotoGarage() {
  // The screen has to be left before another scene or screen is opened.
  co_await CommonScreensManager::LeaveTopScreen();
  if (!Race::IsEvent()) co_return LoadingSceneManager::StartLoading(SceneName::Garage_new);

  const GameEventsManager& events = *GameEventsManager::Instance();
  const int goalsLeft = events.GetActiveEventTasksLeftToComplete();
  // With no goals left, a campaign leads to the list of events, which is told what was completed.
  // Any other event, or one with goals left, leads back to its details.
  if (goalsLeft == 0 && events.CurrentEvent() &&
      events.CurrentEvent()->EventPrefab()->eventType == schema::TGameEventType::Campaign) {
    DeepLinkManager::OpenScreenAndScene("EventsScreen");
    EventsScreen::CompletedCampaignEvent() = events.CurrentEvent();
  } else {
    // The offer is meant for a player who still has goals to reach; with 0 left the details open
    // without asking for it.
    if (goalsLeft > 0) EventDetailsScreen::NeedToShowOfferPopup() = true;
    DeepLinkManager::OpenScreenAndScene("EventDetailsScreen");
  }
}

void RaceAchievementsScreen::Describe(FieldTable& table) {
  using T = RaceAchievementsScreen;
  BaseScreen::Describe(table);
  table.Field("btnContinue", &T::_btnContinue).Field("achievementListItem", &T::_achievementListItem);
  table.Field("achievementsScroll", &T::_achievementsScroll).Field("coinsLabel", &T::_coinsLabel);
}

}  // namespace zr
