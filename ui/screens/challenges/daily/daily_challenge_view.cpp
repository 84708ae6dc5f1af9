/*
 * Draws the daily challenge and hands taps back through the callbacks in _actions. Init stores
 * them and wires the fixed buttons, and it has to come before Repaint, which binds copies of them
 * to the difficulty cards and class buttons. Repaint writes the model into the widgets. While it
 * fills the row of cards it notes the selected one, and a routine then scrolls that card to the
 * middle once the layout is known.
 */
#include "ui/screens/challenges/daily/daily_challenge_view.h"

#include <algorithm>

#include "foundation/localization/label_localizator.h"
#include "meta/features/features_locker.h"
#include "meta/modes/content_disabler.h"
#include "ui/framework/lists/pooled_rows.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/rewards/ui_helper.h"

namespace zr {

template struct Registered<DailyChallengeView>;

void DailyChallengeView::Init(Actions actions) {
  _actions = std::move(actions);
  // Read from _actions, because the parameter has been moved from by now.
  _onTimeEnds = _actions.onTimeEnds;
  InitRace(_actions.goToCars, _actions.onCollectionBonucesCityInfo, _actions.onRace, _actions.onLockedRace);
  if (_tutorialContentDisabler)
    FeaturesLocker::IsNewUnlock(Feature::Events) ? _tutorialContentDisabler->DisableContent()
                                                 : _tutorialContentDisabler->EnableContent();
  InitPoolOnce(_difficultyViewPool, _difficultyViewProto);
  UIHelper::SetAction(_autoRaceButton, this, _actions.onAutoRace);
  UIHelper::SetAction(_lockedAutoRaceButton, this, _actions.onLockedAutoRace);
}

void DailyChallengeView::Repaint(const DailyChallengeViewModel& model) {
  _analyticsContext.Reset();
  _analyticsContext.InitForDailyChallenge(model.enoughTickets, model.carViewModel.isAvailable);
  RepaintRace(model, model.carViewModel);
  RepaintDifficulties(model.difficulties);
  RepaintClassButtons(model);
  RepaintPrice(*_autoTicketsLabel, model.autoraceTicketsCount, model.enoughAutoraceTickets);
  _carClassLabel->text = Localize(ToText(model.selectedClass));
  _autoRaceButton->interactable = model.isAutoRaceAvaliable;
  SetActiveSafe(_lockedAutoRaceButton, !model.isAutoRaceAvaliable);
  _infoPopupLabel->SetText(model.rewardRacesMaxCount);
}

void DailyChallengeView::RepaintDifficulties(const std::vector<DifficultyViewModel>& rows) {
  RepaintRows(_difficultyViewPool, _difficultyViewProto->Object().Parent(), rows,
              [&](DailyChallangeDifficultyView& card, const DifficultyViewModel& row) {
                // bind_front copies both the callback and the race id, so a later tap doesn't
                // depend on the row still being alive.
                card.Repaint(row, _actions.onCollectionBonucesRewardInfo, _actions.onLockedDifficulty,
                             std::bind_front(_actions.onSelectDifficulty, row.raceId));
                // Noted while the cards are drawn, so that StartScrolling below already has its
                // target.
                if (row.isSelected) _selectedCard = card.Get<AnchoredRect>();
              });
  StartScrolling();
}

void DailyChallengeView::StartScrolling() {
  // The earlier run is stopped first, or two routines could pull the same scroll towards different
  // cards. An inactive view starts none; OnEnabled makes up for it.
  _scrolling.Stop();
  if (_selectedCard && IsActiveAndEnabled()) _scrolling = StartRoutine(ScrollToSelected());
}

// The row's width is known only after the first layout.
Routine DailyChallengeView::ScrollToSelected() {
  CenterOnOptions toMiddle{.isHorizontal = true};
  for (; toMiddle.skipFrames > 0; toMiddle.skipFrames--) co_await NextFrame();
  // Half the viewport's width: 800 wide gives a shift of 400. It is read after the wait, and the
  // countdown has left skipFrames at 0, so CenterOn is not asked to skip the same frames again.
  toMiddle.shift.x = _difficultiesScroll->Viewport().Size().x / 2;
  co_await UIHelper::CenterOn(_difficultiesScroll, _selectedCard, toMiddle);
}

void DailyChallengeView::RepaintClassButtons(const DailyChallengeViewModel& model) {
  for (const ClassButtonData& entry : _classButtons) {
    const bool isSelected = entry.carClass == model.selectedClass;
    // When not all classes are open, the selected class keeps its toggle and the others show the
    // button that calls onLockedClass.
    const bool canRace = isSelected || model.allClassesAvaliable;
    SetActiveSafe(entry.button, !canRace);
    SetActiveSafe(entry.toggle, canRace);
    UIHelper::SetAction(entry.button, this, std::bind_front(_actions.onLockedClass, entry.carClass));
    entry.toggle->SetIsOn(isSelected);
    // It has to hold exactly a CarClass, since the listener takes its data back with any_cast,
    // which throws on another type.
    entry.toggle->ToggleData = entry.carClass;
    // Repaint runs many times on the same toggles. Without this, one tap would call onSelectClass
    // once for each repaint so far.
    entry.toggle->OnToggle.RemoveAll();
    if (model.allClassesAvaliable)
      entry.toggle->OnToggle.Add(this, [this](bool, const std::any& data) {
        _actions.onSelectClass(std::any_cast<schema::CarClass>(data));
      });
  }
}

void DailyChallengeView::ClassButtonData::Describe(FieldTable& table) {
  using T = ClassButtonData;
  table.Field("carClass", &T::carClass).Field("button", &T::button).Field("toggle", &T::toggle);
}

void DailyChallengeView::Describe(FieldTable& table) {
  using T = DailyChallengeView;
  ChallengeView::Describe(table);
  table.Field("carClassLabel", &T::_carClassLabel)
      .Field("tutorialContentDisabler", &T::_tutorialContentDisabler, "none");
  table.Field("difficultyViewProto", &T::_difficultyViewProto)
      .Field("difficultiesScroll", &T::_difficultiesScroll);
  table.Field("classButtons", &T::_classButtons).Field("infoPopupLabel", &T::_infoPopupLabel);
  table.Field("autoTicketsLabel", &T::_autoTicketsLabel).Field("autoRaceButton", &T::_autoRaceButton);
  table.Field("lockedAutoRaceButton", &T::_lockedAutoRaceButton);
}

}  // namespace zr
