/*
 * Runs a popup with a repeating preview of a roulette's good and best prizes, and with bars and a
 * text that count down to the next guarantee. Open looks up the roulette, opens the screen, hands
 * it the controller and the index, and only then calls Repaint, which needs both. The right side
 * picks the two prize cells and starts the preview, which loops until it is stopped, and the left
 * side reuses the cells.
 */
#include "ui/screens/global_events/roulette/roulette_fill_popup.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/animation_extensions.h"
#include "meta/global_events/roulette/global_event_roulette.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/global_events/roulette/global_event_roulette_view.h"
#include "ui/screens/global_events/roulette/roulette_cells.h"

namespace zr {

template struct Registered<GlobalEventRouletteFillPopup>;

void GlobalEventRouletteFillPopup::Open(int rouletteIndex) {
  std::shared_ptr<IGlobalEventRoulette> roulette = RunningEventRoulette(rouletteIndex);
  // A board with no cells opens nothing, since the right side needs a best and a good cell to
  // show.
  if (!roulette || roulette->GetRouletteCells().empty()) return;
  const Ref<GlobalEventRouletteFillPopup> popup = SimpleScreen::Open();
  popup->_controller = std::move(roulette);
  popup->_rouletteIndex = rouletteIndex;
  popup->Repaint();
}

void GlobalEventRouletteFillPopup::Repaint() {
  // This goes first because it sets _bestCell and _goodCell, one of which the left side shows.
  RepaintRightSide();
  RepaintLeftSide();
}

auto GlobalEventRouletteFillPopup::ShowImage(const Data& side) const -> const FilledImage& {
  for (const FilledImage& image : side.images) image.root->SetActive(false);
  // A roulette index without an image throws here, when all the images are already off.
  const FilledImage& shown = side.images.at(size_t(_rouletteIndex));
  shown.root->SetActive(true);
  return shown;
}

void GlobalEventRouletteFillPopup::RepaintRightSide() {
  const std::vector<RouletteCell> cells = _controller->GetRouletteCells();
  _bestCell = *FindEntry(cells, &RouletteCell::cellRarity, RouletteCell::Rarity::Best);
  _goodCell = *FindEntry(cells, &RouletteCell::cellRarity, RouletteCell::Rarity::Good);
  ShowImage(_maxReward);
  // Without the stop, a second Repaint would leave two routines changing the same prize and
  // animator.
  _showcase.Stop();
  _showcase = StartRoutine(Showcase());
}

Routine GlobalEventRouletteFillPopup::Showcase() {
  constexpr float shareBeforeBest = 0.35f;  // of the second clip
  for (;;) {
    _maxReward.reward->Repaint(_goodCell);
    _anim->Play(RoulettePopUp_50);
    co_await Seconds(GetDurationClip(_anim, RoulettePopUp_50));

    const float seconds = GetDurationClip(_anim, RoulettePopUp_100);
    _anim->Play(RoulettePopUp_100);
    // The prize changes partway through the clip: if it lasts 2 s, the good prize stays for 0.7 s
    // and the best one has the other 1.3 s.
    co_await Seconds(shareBeforeBest * seconds);
    _maxReward.reward->Repaint(_bestCell);
    co_await Seconds((1 - shareBeforeBest) * seconds);
  }
}

void GlobalEventRouletteFillPopup::RepaintLeftSide() {
  const int best = _controller->GetCurrentBestAttemptsCount(),
            maxBest = _controller->GetMaxBestAttemptsCount();
  const int untilGood = _controller->GetMaxGoodAttemptsCount() - _controller->GetCurrentGoodAttemptsCount();
  // The nearer guarantee is shown, and a tie goes to the best prize. At 30 of 50 draws with 6 left
  // to the good prize, 36 is below 50, so the good one is next, the bars fill to 0.6 and 0.72, and
  // the text says 6. At 45 draws the sum is 51, so the best one is next with 5 left, and the solid
  // bar is full.
  const bool goodIsNext = best + untilGood < maxBest;
  const int left = goodIsNext ? untilGood : maxBest - best;

  _nextReward.counterLabel->text = Format(Localize(_nextReward.counterText), best, maxBest - 1);
  _nextReward.reward->Repaint(goodIsNext ? _goodCell : _bestCell);
  const FilledImage& image = ShowImage(_nextReward);
  const float window = float(std::max(maxBest, 1));
  image.fillImage->fillAmount = float(best) / window;
  image.fillSolid->fillAmount = float(best + left) / window;
  _nextPrizeLabel->text = Format(Localize(_nextPrizeText), left);
}

void GlobalEventRouletteFillPopup::OnEnabled() { UIHelper::SetAction(_closeButtons, this, Hide); }

void GlobalEventRouletteFillPopup::OnDisabled() {
  for (const Ref<Button>& button : _closeButtons)
    if (button) button->onClick.RemoveAll();
}

void GlobalEventRouletteFillPopup::FilledImage::Describe(FieldTable& table) {
  table.Field("root", &FilledImage::root);
  table.Field("fillSolid", &FilledImage::fillSolid, "none")
      .Field("fillImage", &FilledImage::fillImage, "none");
}

void GlobalEventRouletteFillPopup::Data::Describe(FieldTable& table) {
  table.Field("counterLabel", &Data::counterLabel, "none").Field("counterText", &Data::counterText);
  table.Field("reward", &Data::reward).Field("images", &Data::images);
}

void GlobalEventRouletteFillPopup::Describe(FieldTable& table) {
  using T = GlobalEventRouletteFillPopup;
  BaseScreen::Describe(table);
  table.Field("closeButtons", &T::_closeButtons).Field("anim", &T::_anim);
  table.Field("nextPrizeLabel", &T::_nextPrizeLabel).Field("nextPrizeText", &T::_nextPrizeText);
  table.Field("nextReward", &T::_nextReward).Field("maxReward", &T::_maxReward);
}

}  // namespace zr
