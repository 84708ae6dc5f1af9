/*
 * Fills the rows of a race's result table: podium places, single racers and teammates. The Repaint
 * methods go through TryPaint, which fills the common labels and returns false if the same racer
 * is already shown; the extra parts are then left alone too. RepaintEmpty clears that mark and
 * shows the waiting state, so the next row is painted in full. Repainting the same racer therefore
 * does not restart the appear animation.
 */
#include "ui/screens/league_results/standings/league_result_rows.h"

#include "foundation/localization/label_localizator.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "platform/animation/animator.h"
#include "platform/canvas/text/label.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/kit/car_badges.h"

namespace zr {

template struct Registered<LeagueResultWinnerView>;
template struct Registered<LeagueResultOneView>;
template struct Registered<LeagueResultTeammateView>;

bool LeagueResultRacerView::TryPaint(const Row& row, bool raceByTime) {
  // The id alone decides, so a changed place or score of a racer already shown is not drawn until
  // RepaintEmpty or another racer comes between. The separate flag is needed because _racerId
  // keeps its old value when the row is emptied.
  if (_isPainted && _racerId == row.id) return false;
  _isPainted = true;
  _racerId = row.id;
  _playerContent->SetActive(true);
  _loadingIndicator->SetActive(false);

  const AdditionalLocalizedIds& texts = GameplaySettings::AdditionalLocalized();
  _placeText->text = std::to_string(row.place);
  // Rich text tags in a player's name would otherwise format the label instead of being shown as
  // text.
  _nameText->text = EscapeRichText(row.name);
  // The time comes as ready text and the points as a number; each gets its own localized suffix.
  _scoreText->text = raceByTime ? row.time + Localize(texts.timeScoreText)
                                : std::to_string(row.pts) + Localize(texts.pointScoreText);
  _carRankView->Set({.rank = row.rank});
  return true;
}

void LeagueResultRacerView::RepaintEmpty() {
  _isPainted = false;
  _playerContent->SetActive(false);
  // Once the server is lost, the indicator would promise a result that is not coming.
  _loadingIndicator->SetActive(!RaceEndController::IsServerLost());
}

void LeagueResultRacerView::Describe(FieldTable& table) {
  table.Field("placeText", &LeagueResultRacerView::_placeText);
  table.Field("nameText", &LeagueResultRacerView::_nameText);
  table.Field("scoreText", &LeagueResultRacerView::_scoreText);
  table.Field("bgPanel", &LeagueResultRacerView::_bgPanel);
  table.Field("carRankView", &LeagueResultRacerView::_carRankView);
  table.Field("playerContent", &LeagueResultRacerView::_playerContent);
  table.Field("loadingIndicator", &LeagueResultRacerView::_loadingIndicator);
}

// --- the podium ---

void LeagueResultWinnerView::Repaint(const Row& row, bool raceByTime) {
  if (!TryPaint(row, raceByTime)) return;
  _placeText2->text = RaceEndUtils::GetPlacePostfix(row.place);
  _mvpIcon->SetActive(row.isMvp);
}

// The base knows nothing of the icon and the image, so they are switched off here.
void LeagueResultWinnerView::RepaintEmpty() {
  LeagueResultRacerView::RepaintEmpty();
  _mvpIcon->SetActive(false);
  SetActiveSafe(_carImage, false);
}

// The name is left out and keeps its own color.
void LeagueResultWinnerView::ApplyColor(const Color& color) {
  _placeText->color = _placeText2->color = _scoreText->color = _bgPanel->color = color;
}

void LeagueResultWinnerView::Describe(FieldTable& table) {
  LeagueResultRacerView::Describe(table);
  table.Field("ourPlayerWinnerColor", &LeagueResultWinnerView::_ourPlayerWinnerColor);
  table.Field("rivalColor", &LeagueResultWinnerView::_rivalColor);
  table.Field("placeText2", &LeagueResultWinnerView::_placeText2);
  table.Field("mvpIcon", &LeagueResultWinnerView::_mvpIcon);
  table.Field("carImage", &LeagueResultWinnerView::_carImage);
}

// --- lines ---

bool LeagueResultLineView::TryPaintLine(const Row& row, bool raceByTime) {
  if (!TryPaint(row, raceByTime)) return false;
  // Reached only for a newly painted racer, so a repeated repaint does not play it again. The
  // animation is optional.
  if (_appearAnimation) _appearAnimation->Play();
  SetActiveSafe(_placePanel, true);
  return true;
}

void LeagueResultLineView::RepaintEmpty() {
  LeagueResultRacerView::RepaintEmpty();
  SetActiveSafe(_placePanel, false);
}

void LeagueResultLineView::SetCurrentColors(const Colors& colors) {
  _framePanel->color = colors.framePanel;
  _bgPanel->color = colors.bgPanel;
  _placePanel->color = colors.placePanel;
  _nameText->color = colors.nameText;
  _placeText->color = colors.placeText;
  _scoreText->color = colors.scoreText;
}

LeagueResultLineView::Colors LeagueResultLineView::GetCurrentColors() const {
  // The values are matched by position with the members of Colors. All are colors, so a swapped
  // pair would still compile, and SetCurrentColors would then mix up the parts.
  return {_framePanel->color, _bgPanel->color,   _placePanel->color,
          _nameText->color,   _placeText->color, _scoreText->color};
}

void LeagueResultLineView::Colors::Describe(FieldTable& table) {
  table.Field("framePanel", &Colors::framePanel);
  table.Field("bgPanel", &Colors::bgPanel);
  table.Field("placePanel", &Colors::placePanel);
  table.Field("nameText", &Colors::nameText);
  table.Field("placeText", &Colors::placeText);
  table.Field("scoreText", &Colors::scoreText);
}

void LeagueResultLineView::Describe(FieldTable& table) {
  LeagueResultRacerView::Describe(table);
  table.Field("ourPlayerColors", &LeagueResultLineView::_ourPlayerColors);
  table.Field("framePanel", &LeagueResultLineView::_framePanel);
  table.Field("placePanel", &LeagueResultLineView::_placePanel);
  table.Field("appearAnimation", &LeagueResultLineView::_appearAnimation, "none");
}

void LeagueResultOneView::Repaint(const Row& row, bool raceByTime) {
  // The icon follows the same rule as the labels: it is redrawn only when the racer is new to this
  // line.
  if (TryPaintLine(row, raceByTime)) _carIcon->Repaint(row.car, false);
}

void LeagueResultOneView::Describe(FieldTable& table) {
  LeagueResultLineView::Describe(table);
  table.Field("rivalColors", &LeagueResultOneView::_rivalColors);
  table.Field("carIcon", &LeagueResultOneView::_carIcon);
}

void LeagueResultTeammateView::Repaint(const Row& row, bool raceByTime, bool showPlace) {
  if (!TryPaintLine(row, raceByTime)) return;
  // A changed showPlace takes effect only when the row is newly painted, because of the return
  // above.
  SetActiveSafe(_placeText, showPlace);
  // Replaces the plain number from TryPaint. Places start at 1 and the position texts at 0, so
  // place 3 takes text 2.
  if (showPlace) _placeText->text = GameplaySettings::AdditionalLocalized().GetPositionText(row.place - 1);
  _mvpIcon->SetActive(row.isMvp);
}

void LeagueResultTeammateView::RepaintDriving(int bestPlace, bool showPlace) {
  // This also clears the painted mark, so the teammate's result is later painted in full and with
  // its animation, even for the same id.
  RepaintEmpty();
  SetActiveSafe(_bestPlaceText, showPlace);
  // The text is set even while hidden, with the same shift: a best place of 1 asks for text 0.
  _bestPlaceText->SetText(GameplaySettings::AdditionalLocalized().GetPositionText(bestPlace - 1));
}

void LeagueResultTeammateView::Describe(FieldTable& table) {
  LeagueResultLineView::Describe(table);
  table.Field("bluePlayerColors", &LeagueResultTeammateView::_bluePlayerColors);
  table.Field("orangePlayerColors", &LeagueResultTeammateView::_orangePlayerColors);
  table.Field("mvpIcon", &LeagueResultTeammateView::_mvpIcon);
  table.Field("bestPlaceText", &LeagueResultTeammateView::_bestPlaceText);
}

}  // namespace zr
