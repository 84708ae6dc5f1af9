/*
 * Runs the main menu: it copies the feature locks into a model, has the view paint it, and lets
 * the starter open something afterwards. OnShow refreshes the model, starts a repaint and counts
 * the visit. RepaintAsync first gives the tutorial a chance to lead elsewhere.
 */
#include "ui/screens/garage/menu/garage_screen.h"

#include "meta/features/features_locker.h"
#include "meta/tutorial/tutorial_manager.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/session/flow/race_end_controller.h"
#include "ui/framework/common/lent_car.h"
#include "ui/screens/garage/menu/garage_offer_unlocker.h"
#include "ui/screens/garage/menu/garage_starter.h"
#include "ui/screens/garage/menu/garage_view.h"

namespace zr {

template struct Registered<GarageScreen>;

void GarageViewModelHelper::UpdateModel(GarageViewModel& model) {
  model.isDailyRewardsUnlocked = FeaturesLocker::IsUnlocked(Feature::DailyRewards);
  model.isCollectionsUnlocked = FeaturesLocker::IsUnlocked(Feature::Collections);
  model.isNewUserTasksUnlocked = FeaturesLocker::IsUnlocked(Feature::NewUserTasks);
  model.isInboxUnlocked = FeaturesLocker::IsUnlocked(Feature::InboxButton);
  model.isDailyLogin7DaysUnlocked = FeaturesLocker::IsUnlocked(Feature::DailyLogin7);
  model.isAdsButtonUnlocked = FeaturesLocker::IsUnlocked(Feature::AdsButton);
  model.isLeagueBoxUnlocked = FeaturesLocker::IsUnlocked(Feature::LeagueBox);
  model.isCarListUnlocked = FeaturesLocker::IsUnlocked(Feature::CarListScreen);
}

bool GarageScreen::IsShownAndStable() {
  constexpr double settleSeconds = 0.5;
  // With another screen on top, or none, the cast gives null and the answer is no.
  const auto* garage = dynamic_cast<GarageScreen*>(ScreenController::Instance().Top().Get());
  return garage && Time::RealNow() - garage->_lastShowTimestamp > settleSeconds;
}

bool GarageScreen::HasAutoOpenOffers() const { return _starter->HasAutoOpenOffers(); }

void GarageScreen::RepaintWidgetsActivity() {
  // The view paints from _model, so the locks are read anew first.
  UpdateView();
  _view->RepaintWidgetsActivity(_model);
}

void GarageScreen::SetPlatformAndCamera(bool immediate) { _view->SetPlatformAndCamera(immediate); }

// The counter has to see whether the garage was started before, so it goes ahead of the starter.
void GarageScreen::OnCreate() {
  SimpleScreen::OnCreate();
  GarageOfferUnlocker::FirstUpdateOpenCounter();
  _starter->OnCreateGarage(*this);
}

// What a lesson has set for its race is not for the next one, also when that race never began.
static void ClearUpAfterLesson() {
  // A running lesson still needs its settings and its lent car, so they stay until it is over.
  if (TutorialManager::IsRunning()) return;
  RaceEndController::GetAdditionalRaceSettings().Reset();
  LentCar::TakeBack();
}

void GarageScreen::OnShow() {
  ClearUpAfterLesson();
  UpdateView();
  // RepaintAsync doesn't read the locks itself, so UpdateView has to come before it.
  if (!IsRepaint()) StartRepaintAsync();
  GarageOfferUnlocker::IncreaseOpenCounter();
}

Routine GarageScreen::RepaintAsync() {
  // After a redirect nothing is painted, no popup opens, and the time stays that of the last real
  // repaint.
  if (_tutorial->TryHandle().isRedirected) co_return;
  // IsShownAndStable counts its half second from here, so each repaint makes the garage unstable
  // again for that long.
  _lastShowTimestamp = Time::RealNow();
  _view->Repaint(_model);
  _starter->TryAutoOpenScreenOrPopup();
}

void GarageScreen::HandleBackPressed(OnComplete onComplete) {
  WarningPopup::Open(_quitQuestion.Localized(), [] {
    LogInfo("Application quit");
    // Agreeing only sets a flag; the program doesn't end inside this callback.
    Application::quitRequested = true;
  });
  // The caller is told at once that the key was handled, whatever the player answers.
  if (onComplete) onComplete();
}

void GarageScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &GarageScreen::_view).Field("starter", &GarageScreen::_starter);
  table.Field("tutorial", &GarageScreen::_tutorial).Field("quitQuestion", &GarageScreen::_quitQuestion);
}

}  // namespace zr
