/*
 * Fills the outer cells of a roulette's board and the progress bar at its centre. The shared base
 * classes draw from plain values, and the centre view of each event reads the counts from its
 * controller and passes them down. A centre view needs Init before Repaint, because Repaint reads
 * the controller that Init stores. Both then go through Show, which writes the count and sets the
 * bar with Fill.
 */
#include "ui/screens/global_events/roulette/roulette_cells.h"

#include "meta/global_events/roulette/global_event_roulette.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/animation/tween.h"
#include "platform/core/log.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/global_events/roulette/roulette_fill_popup.h"
#include "ui/widgets/display/ui_stars.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

template struct Registered<HalloweenRouletteCellGlow>;
template struct Registered<GlobalEventRouletteCurrencyView>;
template struct Registered<HalloweenRouletteCurrencyView>;
template struct Registered<GlobalEventRouletteLootboxView>;
template struct Registered<HalloweenRouletteLootboxView>;
template struct Registered<GlobalEventRouletteCenterView>;
template struct Registered<HalloweenRouletteCenterView>;

// Switching the object off first makes the clip start afresh even if the last flash is still on.
void HalloweenRouletteCellGlow::SparkAnim() {
  _tween.Kill();
  _glowAnimation->SetActive(false);
  _glowAnimation->SetActive(true);
}

void HalloweenRouletteCellGlow::Describe(FieldTable& table) {
  table.Field("glowImg", &HalloweenRouletteCellGlow::_glowImg);
  table.Field("glowAnimation", &HalloweenRouletteCellGlow::_glowAnimation);
}

void GlobalEventRouletteCurrencyView::Repaint(const std::string& rewardId, RouletteCell::Rarity rarity) {
  // A reward that yields no item is logged and the currency display keeps what it had, but the
  // stars still follow the rarity.
  if (const auto item = DropItemsInfo::GetOneDropItemInfo(rewardId))
    _currency->Set(item->id, item->count);
  else
    LogError(InvalidItemError());
  _stars->SetActive(rarity == RouletteCell::Rarity::Best);
  if (rarity == RouletteCell::Rarity::Good) _stars->SetActiveStar(_goodStarIndex);
}

void GlobalEventRouletteCurrencyView::Describe(FieldTable& table) {
  using T = GlobalEventRouletteCurrencyView;
  table.Field("stars", &T::_stars)
      .Field("goodStarIndex", &T::_goodStarIndex)
      .Field("currency", &T::_currency);
}

void HalloweenRouletteCurrencyView::Repaint(const RouletteCell& cell,
                                            const IHalloweenRouletteController& controller) {
  _controller = &controller;
  // The qualified name reaches the base overload, which this class's own Repaint hides. A bad item
  // is still reported with this class's text, since InvalidItemError is virtual.
  GlobalEventRouletteCurrencyView::Repaint(cell);
}

void GlobalEventRouletteLootboxView::Repaint(const RouletteCell& cell,
                                             std::shared_ptr<IGlobalEventRoulette> roulette) {
  _controller = std::move(roulette);
  Show(cell);
}

void HalloweenRouletteLootboxView::Repaint(const RouletteCell& cell,
                                           const IHalloweenRouletteController& controller) {
  _controller = &controller;
  Show(cell);
}

void RouletteLootboxView::Show(const RouletteCell& cell) {
  _lootboxIcon->Set(ItemRegistry::GetItemId(cell.reward));
}

void RouletteLootboxView::Describe(FieldTable& table) {
  table.Field("lootboxIcon", &RouletteLootboxView::_lootboxIcon);
}

// The text and the bar can have different limits: shownMax is only written, and max scales the
// bar.
void RouletteCenterView::Show(int current, int max, int shownMax) {
  _countLabel->text = Format(_countText, current, shownMax);
  Fill(float(current), max);
}

void RouletteCenterView::Fill(float attempts, int max) {
  // The floor of 1 avoids a division by zero. 30 draws of 40 give 0.75, which the curve turns into
  // the fill.
  _progress->fillAmount = _curve.Evaluate(attempts / float(std::max(max, 1)));
}

void RouletteCenterView::Describe(FieldTable& table) {
  using T = RouletteCenterView;
  table.Field("progress", &T::_progress)
      .Field("countLabel", &T::_countLabel)
      .Field("countText", &T::_countText);
  table.Field("fillSpeed", &T::_fillSpeed).Field("curve", &T::_curve);
}

void GlobalEventRouletteCenterView::Init(std::shared_ptr<IGlobalEventRoulette> roulette, int rouletteIndex) {
  _controller = std::move(roulette);
  _rouletteIndex = rouletteIndex;
  _prevAttemptsCount = _controller->GetCurrentBestAttemptsCount();
  Repaint();
}

void GlobalEventRouletteCenterView::Repaint() {
  constexpr int highlightedDraws = 10;
  const int current = _controller->GetCurrentBestAttemptsCount(),
            max = _controller->GetMaxBestAttemptsCount();
  // With 40 draws and a limit of 50 the label reads 40/49, the bar stands at 0.8 before the curve,
  // and the effect comes on because 40 + 10 reaches 50.
  Show(current, max, max - 1);
  _fx->SetActive(current + highlightedDraws >= max);
}

void GlobalEventRouletteCenterView::OnEnabled() {
  // The index is read at the tap, so an Init after this call still counts.
  UIHelper::SetAction(_btn, this, [this] { GlobalEventRouletteFillPopup::Open(_rouletteIndex); });
}

void GlobalEventRouletteCenterView::OnDisabled() {
  if (_btn) _btn->onClick.RemoveAll();
}

void GlobalEventRouletteCenterView::Describe(FieldTable& table) {
  RouletteCenterView::Describe(table);
  table.Field("fx", &GlobalEventRouletteCenterView::_fx).Field("btn", &GlobalEventRouletteCenterView::_btn);
}

void HalloweenRouletteCenterView::Init(IHalloweenRouletteController::RouletteCell cell,
                                       const IHalloweenRouletteController& controller, int lastSeenCount) {
  _cell = std::move(cell);
  _controller = &controller;
  _prevAttemptsCount = lastSeenCount;
  Repaint();
}

void HalloweenRouletteCenterView::Repaint() {
  constexpr float moveDuration = 0.5f;  // seconds
  const int current = _controller->GetCurrentBestAttemptsCount(_cell.rouletteType),
            max = _controller->GetMaxAttemptsCount(_cell.rouletteType);
  Show(current, max, max);
  // The label shows the new count at once, and only the bar moves: from 12 to 15 draws of 40 it
  // goes from 0.3 to 0.375 before the curve. The exchange stores the new count straight away, so
  // another Repaint with the same count starts no second move.
  if (const int previous = std::exchange(_prevAttemptsCount, current); previous != current)
    Tween::Run(this, float(previous), float(current), moveDuration,
               [this, max](float attempts) { Fill(attempts, max); });
}

}  // namespace zr
