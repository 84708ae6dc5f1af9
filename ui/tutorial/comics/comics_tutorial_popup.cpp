/*
 * Leads the player through a comic and, on OK, collects its one-time reward before the caller
 * hears that it is over. Show leaves the comic and the callback in the popup, UpdateView copies
 * the settings into the view model, and the view paints from that model. Clicks come back through
 * the functions given to the view, and either change the page and repaint, or leave.
 */
#include "ui/tutorial/comics/comics_tutorial_popup.h"

#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/leagues.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/economy/analytic_event_income.h"

namespace zr {

template struct Registered<ComicsTutorialPopup>;

void ComicsTutorialViewModelHelper::UpdateModel(ComicsTutorialViewModel& model,
                                                DynamicTutorialComicsType comicsType, bool isTutorialStep,
                                                float delayShowTutorialFingerSeconds,
                                                float delayButtonOkAnimateSeconds,
                                                float durationButtonOkAnimateSeconds) {
  // This goes back to page 1, so turning a page must not come through here; it uses
  // UpdatePageNumber.
  InitModel(model);
  model.comicsType = comicsType;
  model.isTutorialStep = isTutorialStep;
  model.delayShowTutorialFingerSeconds = delayShowTutorialFingerSeconds;
  model.delayButtonOkAnimateSeconds = delayButtonOkAnimateSeconds;
  model.durationButtonOkAnimateSeconds = durationButtonOkAnimateSeconds;
}

Ref<ComicsTutorialPopup> ComicsTutorialPopup::Show(ComicsType comicsType, bool isTutorialStep,
                                                   std::function<void()> onComplete) {
  const auto popup = ScreenController::Instance().GetScreen<ComicsTutorialPopup>();
  // These have to be set before the popup opens, because OnEnabled and OnShow copy them into the
  // model.
  popup->_comicsType = comicsType;
  popup->_isTutorialStep = isTutorialStep;
  popup->_onComplete = std::move(onComplete);
  return OpenAsync({}, false, false);
}

// --- painting ---

void ComicsTutorialPopup::OnEnabled() {
  // UpdateView would throw the reader back to the first page.
  if (IsRepaint()) return;
  UpdateView();
  StartRepaintAsync();
}

void ComicsTutorialPopup::OnDisabled() {
  if (_view) _view->ResetView();
}

void ComicsTutorialPopup::UpdateView() {
  _view->Init([this](int page) { OnClickLeft(page); }, [this](int page) { OnClickRight(page); },
              [this] { OnClickOk(); }, [this] { OnClickClose(); });
  ComicsTutorialViewModelHelper::UpdateModel(_model, _comicsType, _isTutorialStep,
                                             _delayShowTutorialFingerSeconds, _delayButtonOkAnimateSeconds,
                                             _durationButtonOkAnimateSeconds);
}

Routine ComicsTutorialPopup::RepaintAsync() { co_return _view->Repaint(_model); }

// Takes the page to go to, not the one shown: a click on the right of page 2 arrives as 3. The
// other values of the model stay.
void ComicsTutorialPopup::TurnTo(int page) {
  ComicsTutorialViewModelHelper::UpdatePageNumber(_model, page);
  StartRepaintAsync();
}

// --- leaving ---

void ComicsTutorialPopup::TryAddOneTimeRewardAndExit() {
  // The same ID is looked up in the profile and among the reward groups, so a group's id must be
  // the prefix followed by the comic's type.
  const std::string rewardId = Format("{0}{1}", OneTimeRewardPrefix, _model.comicsType);
  if (Profile::HasOneTimeReward(rewardId)) {
    LogInfo("ComicsTutorialPopup: TryAddOneTimeRewardAndExit -> already received reward '{0}' -> Exit",
            rewardId);
    return Exit();
  }
  const auto group =
      FindRecord(RemotePrefabsManager::Prefabs().oneTimeRewards, &schema::TLeagueRewardGroup::id, rewardId);
  // Without a reward the comic still ends normally, so a lesson that waits for the callback goes
  // on.
  if (!group) {
    LogError("ComicsTutorialPopup: TryAddOneTimeRewardAndExit -> can`t find reward '{0}' -> Exit", rewardId);
    return Exit();
  }
  // The popup closes at once, while the callback waits for the answer.
  Hide();
  AnalyticEventIncome::BeforeIncome();
  // The answer takes the callback along: by the time it comes, the popup may show another comic or be gone.
  Profile::Instance()->CollectOneTimeReward(
      rewardId, [rewardId, group, onComplete = std::exchange(_onComplete, {})](bool isCollected) {
        if (isCollected)
          AnalyticEventIncome::LogOnTutorial(rewardId, *group->rewardPool);
        else
          LogError("ComicsTutorialPopup: TryAddOneTimeRewardAndExit -> exception adding reward '{0}' -> Exit",
                   rewardId);
        // This runs after a failure as well, so a reward that wasn't collected doesn't hold up the
        // caller.
        if (onComplete) onComplete();
      });
}

void ComicsTutorialPopup::Exit() {
  Hide();
  RunOnComplete();
}

void ComicsTutorialPopup::RunOnComplete() {
  // The field is emptied before the call, so a callback that shows another comic can store a new
  // one there without losing it.
  if (const auto onComplete = std::exchange(_onComplete, {})) onComplete();
}

void ComicsTutorialPopup::HandleBackPressed(std::function<void()> onComplete) {
  if (!_isTutorialStep) return SimpleScreen::HandleBackPressed(std::move(onComplete));
  // As a step of a lesson the popup stays open. The function called here belongs to the back
  // press; the popup's own callback is kept for the end of the comic.
  if (onComplete) onComplete();
}

void ComicsTutorialPopup::Describe(FieldTable& table) {
  using Self = ComicsTutorialPopup;
  // The comic, the step flag and the callback are not listed, because Show sets them each time.
  BaseScreen::Describe(table);
  table.Field("view", &Self::_view);
  table.Field("delayShowTutorialFingerSeconds", &Self::_delayShowTutorialFingerSeconds);
  table.Field("delayButtonOkAnimateSeconds", &Self::_delayButtonOkAnimateSeconds);
  table.Field("durationButtonOkAnimateSeconds", &Self::_durationButtonOkAnimateSeconds);
}

}  // namespace zr
