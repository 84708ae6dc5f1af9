/*
 * Shows the old and the new league side by side and plays the move between them, to one side for a
 * promotion and to the other for a demotion. Open lets the screen appear and hands the leagues to
 * Repaint, which fills both views and starts the delayed animation. Skip plays the same animator
 * state as the routine, so Repaint has to choose it before either runs.
 */
#include "ui/screens/leagues/home/league_promotion_screen.h"

#include "foundation/localization/localization.h"
#include "meta/leagues/league_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/core/format.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/leagues/home/league_screen.h"

namespace zr {

template struct Registered<LeaguePromotionScreen>;

void LeaguePromotionScreen::Open(bool isPromotion, const std::string& leagueId,
                                 const std::string& prevLeagueId) {
  // The base's Open is named in full because the Open with three arguments hides it.
  if (ScreenController::Instance().IsTop<LeagueScreenV4>())
    SimpleScreen::Open()->Repaint(isPromotion, leagueId, prevLeagueId);
}

void LeaguePromotionScreen::Repaint(bool isPromotion, const std::string& leagueId,
                                    const std::string& prevLeagueId) {
  // The first view takes the previous league and the second the new one, whichever way the player
  // has moved. Both ids must be known, since the leagues are used without a check.
  RepaintLeagueView(_leagueView1, *LeagueManager::GetLeague(LeagueManager::GetLeagueIndexById(prevLeagueId)));
  RepaintLeagueView(_leagueView2, *LeagueManager::GetLeague(LeagueManager::GetLeagueIndexById(leagueId)));
  _titleLabel->text = Localize(isPromotion ? _leaguePromotion : _leagueDemotion);
  _animHash = isPromotion ? LeagueUpHash : LeagueDownHash;

  // A start still waiting out its delay is dropped, so a second Repaint doesn't lead to two starts
  // of the animation.
  _animation.Stop();
  _animation = StartRoutine(PlayAnimation(_animationDelay));
}

void LeaguePromotionScreen::RepaintLeagueView(const LeagueView& view, const schema::League& league) const {
  IconManager::GetLeagueIconAsync(*league.id, view.leagueIcon);
  view.leagueLabel->text = Localize(league.leagueName);

  const LeaguePtr next = LeagueManager::NextLeague(league);
  // A league from 1000 with the next one from 1500 gives "1000-1500"; the last league has no upper
  // end and gives "1000+". The result is then put into the format from the settings.
  view.cupLabel->text = Format(_ratingFormat, next ? Format("{0}-{1}", *league.rating, *next->rating)
                                                   : Format("{0}+", *league.rating));
}

Routine LeaguePromotionScreen::PlayAnimation(float delaySeconds) {
  co_await Seconds(delaySeconds);
  _animator->Play(_animHash);
}

void LeaguePromotionScreen::Skip() { _animator->Play(_animHash, 1); }

void LeaguePromotionScreen::OnEnabled() {
  _btnContinue->onClick.Add(this, [] { Close(); });
  _btnSkip->onClick.Add(this, &LeaguePromotionScreen::Skip);
}

void LeaguePromotionScreen::OnDisabled() {
  // Enabling adds the listeners each time, so they must go here, or a second showing would run
  // each action twice.
  for (const Ref<Button>& button : {_btnContinue, _btnSkip})
    if (button) button->onClick.RemoveAll();
}

void LeaguePromotionScreen::LeagueView::Describe(FieldTable& table) {
  table.Field("leagueIcon", &LeagueView::leagueIcon).Field("leagueLabel", &LeagueView::leagueLabel);
  table.Field("cupLabel", &LeagueView::cupLabel);
}

void LeaguePromotionScreen::Describe(FieldTable& table) {
  using Self = LeaguePromotionScreen;
  BaseScreen::Describe(table);
  table.Field("titleLabel", &Self::_titleLabel).Field("btnContinue", &Self::_btnContinue);
  table.Field("btnSkip", &Self::_btnSkip).Field("animator", &Self::_animator);
  table.Field("leagueView1", &Self::_leagueView1).Field("leagueView2", &Self::_leagueView2);
  table.Field("leaguePromotion", &Self::_leaguePromotion).Field("leagueDemotion", &Self::_leagueDemotion);
  table.Field("ratingFormat", &Self::_ratingFormat).Field("animationDelay", &Self::_animationDelay);
}

}  // namespace zr
