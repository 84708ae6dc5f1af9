/*
 * Paints the announcement and passes the two buttons on to the handlers given in Init. The model
 * has one optional part for each kind of content, and a part's presence decides whether its view
 * is active. Campaign blocks, chapters and league slots have data and paint themselves in routines
 * of their own; the other kinds are only switched on or off.
 */
#include "ui/screens/unlock/unlock_screen_view.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "ui/screens/campaign/tiers/campaign_block_view.h"
#include "ui/screens/campaign/tiers/campaign_chapter_view.h"
#include "ui/screens/leagues/modes/league_mode_view.h"

namespace zr {

template struct Registered<UnlockCampaignBlockView>;
template struct Registered<UnlockCampaignChapterView>;
template struct Registered<UnlockLeagueSlotView>;
template struct Registered<UnlockChallengeModeView>;
template struct Registered<UnlockLeagueModeView>;
template struct Registered<UnlockWeeklyChallengeView>;
template struct Registered<UnlockRacePassView>;
template struct Registered<UnlockScreenView>;

void UnlockCampaignBlockView::Repaint(const std::optional<UnlockCampaignBlockViewModel>& model) {
  Object().SetActive(model.has_value());
  if (!model) return;
  // The block gets no handlers here, as it is only on display.
  _blockView->Init({}, {});
  StartRoutine(_blockView->Repaint(model->desc, true));
}

void UnlockCampaignBlockView::Describe(FieldTable& table) {
  table.Field("blockView", &UnlockCampaignBlockView::_blockView);
}

void UnlockCampaignChapterView::Repaint(const std::optional<UnlockCampaignChapterViewModel>& model) {
  Object().SetActive(model.has_value());
  if (model) StartRoutine(_chapterView->Repaint(model->desc));
}

void UnlockCampaignChapterView::Describe(FieldTable& table) {
  table.Field("chapterView", &UnlockCampaignChapterView::_chapterView);
}

void UnlockLeagueSlotView::Repaint(const std::optional<UnlockLeagueSlotViewModel>& model) {
  Object().SetActive(model.has_value());
  // The current state goes first and the previous one second; swapping them would still compile.
  if (model) StartRoutine(_modeView->Repaint(model->descCurrent, model->descPrev));
}

void UnlockLeagueSlotView::Describe(FieldTable& table) {
  table.Field("modeView", &UnlockLeagueSlotView::_modeView);
}

// Must come before the first tap, because the button handlers call both functions without checking
// for empty ones.
void UnlockScreenView::Init(std::function<void()> onGo, std::function<void()> onLater) {
  _onGo = std::move(onGo);
  _onLater = std::move(onLater);
}

// The model is taken by value, so the coroutine keeps its own copy across the wait.
Routine UnlockScreenView::Repaint(UnlockScreenViewModel model) {
  constexpr float secondsForPictures = 0.2f;
  _title->text = Localize(model.title);
  // Views are switched off as well as on, so that a repaint for another mode leaves nothing of the
  // previous one.
  SetActiveSafe(_unlockLeagueModeView, model.leagueMode.has_value());
  SetActiveSafe(_unlockChallengeModeView, model.challenge.has_value());
  SetActiveSafe(_unlockWeeklyChallengeView, model.weeklySlot.has_value());
  SetActiveSafe(_unlockRacePassView, model.racePass.has_value());

  _unlockCampaignBlockView->Repaint(model.campaignBlock);
  _unlockCampaignChapterView->Repaint(model.campaignChapter);
  _unlockLeagueSlotView->Repaint(model.leagueSlot);
  // The routines started by the three repaints above are not awaited; this pause gives them time
  // before the painting counts as done.
  co_await Seconds(secondsForPictures);
}

void UnlockScreenView::OnEnabled() {
  // The member is read at the tap and not copied here, so Init may follow enabling or replace the
  // handlers later.
  _laterButton->onClick.Add(this, [this] { _onLater(); });
  _goNowButton->onClick.Add(this, [this] { _onGo(); });
}

void UnlockScreenView::OnDisabled() {
  // The listeners are added at every enabling, so they must go here or one tap would answer twice.
  // A button may already be gone by this time.
  for (const Ref<Button>& button : {_laterButton, _goNowButton})
    if (button) button->onClick.RemoveAll();
}

void UnlockScreenView::Describe(FieldTable& table) {
  using Self = UnlockScreenView;
  // The tests look for the buttons and views under these same names, so a renamed field has to be
  // renamed there too.
  table.Field("title", &Self::_title);
  table.Field("unlockLeagueModeView", &Self::_unlockLeagueModeView);
  table.Field("unlockChallengeModeView", &Self::_unlockChallengeModeView);
  table.Field("unlockLeagueSlotView", &Self::_unlockLeagueSlotView);
  table.Field("unlockCampaignChapterView", &Self::_unlockCampaignChapterView);
  table.Field("unlockCampaignBlockView", &Self::_unlockCampaignBlockView);
  table.Field("unlockWeeklyChallengeView", &Self::_unlockWeeklyChallengeView);
  table.Field("unlockRacePassView", &Self::_unlockRacePassView);
  table.Field("laterButton", &Self::_laterButton).Field("goNowButton", &Self::_goNowButton);
}

}  // namespace zr
