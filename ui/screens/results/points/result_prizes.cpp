/*
 * Presents won prizes one after another in a strip and makes sure they are collected. The list
 * turns its active children into hidden prototypes by prize type, then a routine copies the
 * fitting one for each prize, scrolls to it, lets it play and collects the prize. Whatever the
 * routine didn't reach is collected when the list is destroyed.
 */
#include "ui/screens/results/points/result_prizes.h"

#include "foundation/localization/label_localizator.h"
#include "platform/animation/animator.h"
#include "platform/canvas/rectangle.h"
#include "platform/content/fields.h"
#include "platform/controls/scroll_view.h"
#include "ui/widgets/reward_data/prize.h"

namespace zr {

// The test makes this harmless to repeat, which matters because a screen and its list may hold the
// same prizes.
void CollectRemainingPrizes(const Prizes& prizes) {
  for (const auto& prize : prizes)
    if (!prize->Collected()) prize->CollectPrize();
}

Routine ResultPrizeGears::Setup(std::shared_ptr<IPrize> prize) {
  StartFx();
  // A prize of another type still plays the effect but leaves the label unchanged.
  if (const auto* gears = dynamic_cast<const PrizeGears*>(prize.get()))
    _coinsCountLabel->SetText(gears->data);
  co_await Seconds(pause);
}

Routine ResultPrizeLootBox::Setup(std::shared_ptr<IPrize>) {
  StartFx();
  co_await Seconds(pause);
}

void ResultPrizeList::OnCreated() {
  for (SceneObject* child : _content->Object().Children()) {
    const Ref<IResultPrize> box = child->Get<IResultPrize>();
    // Children that are switched off never become prototypes. If two active ones share a type, the
    // later one wins.
    if (!box || !child->IsActive()) continue;
    _prizesPrototypeBoxes[box->PrizeType()] = box;
    child->SetActive(false);
  }
}

void ResultPrizeList::OnDestroyed() { CollectRemainingPrizes(_prizesList); }

void ResultPrizeList::SetupPrizes(Prizes prizes) {
  _prizesList = std::move(prizes);
  ShowPrizeAnim();
}

void ResultPrizeList::ShowPrizeAnim() {
  // Only one presentation may run, or two would move the strip and show the same prizes. An
  // inactive list starts none, and its prizes wait for OnDestroyed.
  _presentation.Stop();
  if (IsActiveAndEnabled()) _presentation = StartRoutine(Present(_prizesList));
}

// Takes the collection by value, so replacing _prizesList can't disturb a routine that is
// suspended halfway.
Routine ResultPrizeList::Present(Prizes prizes) {
  for (const std::shared_ptr<IPrize>& prize : prizes) {
    const IPrize& won = *prize;
    // typeid on the reference gives the prize's actual class, the key used in OnCreated. A prize
    // without a prototype is skipped uncollected.
    const Ref<IResultPrize> box = won.Collected() ? nullptr : GetNewPrizeBox(typeid(won));
    if (!box) continue;
    co_await SelectItem(box);
    co_await box->Setup(prize);
    // Collected only after its box has finished, so stopping earlier leaves it to a later pass.
    prize->CollectPrize();
  }
}

Ref<IResultPrize> ResultPrizeList::GetNewPrizeBox(std::type_index prizeType) {
  const auto prototype = _prizesPrototypeBoxes.find(prizeType);
  if (prototype == _prizesPrototypeBoxes.end()) return {};
  const Ref<IResultPrize> box = Copy(prototype->second, _content->Object());
  box->Object().SetActive(true);
  return box;
}

Routine ResultPrizeList::SelectItem(Ref<IResultPrize> item) {
  // The new box gets its place from the layout, so its position is read a frame later. A box 200
  // wide at 700 then moves the strip to 100 - 700 = -600.
  co_await NextFrame();
  const AnchoredRect& box = *item->Get<AnchoredRect>();
  // The strip only moves sideways, and its layout counts a box's height from the upper edge.
  _scroll->content->anchoredPosition.x = box.Size().x / 2 - box.anchoredPosition.x;
}

void ResultPrizeGears::Describe(FieldTable& table) {
  ResultPrize::Describe(table);
  table.Field("coinsCountLabel", &ResultPrizeGears::_coinsCountLabel);
}
template struct Registered<ResultPrizeGears>;
template struct Registered<ResultPrizeLootBox>;
void ResultPrizeList::Describe(FieldTable& table) {
  table.Field("content", &ResultPrizeList::_content).Field("scroll", &ResultPrizeList::_scroll);
}
template struct Registered<ResultPrizeList>;

}  // namespace zr
