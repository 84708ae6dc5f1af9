/*
 * Shows what the collector level about to be claimed will bring: its bonuses, the car rank it adds
 * and its reward cards. GetDescription builds the model from the level's record, and RepaintAsync
 * passes it to the view, which fills a fixed set of bonus places and copies a card for each
 * reward. A click travels from the button through the view's callback to the screen's, and from
 * there to whoever opened it. Both callbacks are emptied when the screen leaves the stack.
 */
#include "ui/screens/collections/levels/level_up_screen.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/maths/approximately.h"
#include "foundation/objects/object_extensions.h"
#include "meta/bonuses/bonus_lists.h"
#include "meta/bonuses/bonus_texts.h"
#include "meta/collections/collections_manager.h"
#include "schema/types/collections.h"
#include "ui/screens/collections/profile/profile_shield_view.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/card_holders.h"

namespace zr {

template struct Registered<CollectionsScreenBonusRewardView>;
template struct Registered<CollectionsProfileLevelUpView>;
template struct Registered<CollectionsProfileLevelUpScreen>;

void CollectionsScreenBonusRewardView::Repaint(const BonusViewModel* bonus) {
  // Null hides the place and returns before anything is read from the bonus.
  Object().SetActive(bonus != nullptr);
  if (!bonus) return;
  _shieldView->Repaint(bonus->category, 0, 0);
  _newBonusVfx->SetActive(bonus->isNew);
  _bonuseLabel->SetText(Localize(bonus->name), bonus->GetImproveBonus(false));
}

void CollectionsScreenBonusRewardView::Describe(FieldTable& table) {
  using T = CollectionsScreenBonusRewardView;
  table.Field("shieldView", &T::_shieldView).Field("bonuseLabel", &T::_bonuseLabel);
  table.Field("newBonusVfx", &T::_newBonusVfx);
}

// --- the view ---

Routine CollectionsProfileLevelUpView::Repaint(CollectionsProfileLevelUpViewModel model) {
  // Both lines start hidden, and CreateRewardCard shows a line when it puts a card there, so an
  // empty line takes no part.
  _firstLineRewardsHolder->SetActive(false);
  _secondLineRewardsHolder->SetActive(false);
  // Must come before the new cards are made, since the size of this list decides which line a card
  // goes to.
  DestroyAndClear(_items);

  _levelLabel->text = std::to_string(model.level);
  _rankLabel->text = Format(Localize(_rankText), model.rank);
  SetActiveSafe(_rankLabel, model.rank > 0);
  // Places without a bonus get null and hide: with three places and two bonuses, the third
  // disappears.
  for (size_t i = 0; i < _bonusRewards.size(); i++)
    _bonusRewards[i]->Repaint(i < model.bonuses.size() ? &model.bonuses[i] : nullptr);
  CreateRewardCards(model);
  co_await NextFrame();
}

void CollectionsProfileLevelUpView::CreateRewardCards(const CollectionsProfileLevelUpViewModel& model) {
  // Up to three cards are split as one above the rest, more as two above the rest: 3 gives 1 and
  // 2, 4 gives 2 and 2, 5 gives 2 and 3. Common rewards are added first, so they take the first
  // line before the subscriber ones.
  const size_t cardsInFirstLine = model.rewards.size() + model.subscriptionRewards.size() < 4 ? 1 : 2;
  for (const std::string& reward : model.rewards)
    CreateRewardCard(_commonCardPrototype, reward, cardsInFirstLine);
  for (const std::string& reward : model.subscriptionRewards)
    CreateRewardCard(_subscriberCardPrototype, reward, cardsInFirstLine);
}

void CollectionsProfileLevelUpView::CreateRewardCard(Ref<UICurrencyCardHolder> prototype,
                                                     const std::string& reward, size_t cardsInFirstLine) {
  // The size still counts only the earlier cards, so the line has to be chosen before the new card
  // is added. With two in the first line, the cards that find 0 or 1 before them go there, and the
  // next goes to the second.
  const Ref<SceneObject> line =
      _items.size() < cardsInFirstLine ? _firstLineRewardsHolder : _secondLineRewardsHolder;
  const Ref<UICurrencyCardHolder> card = _items.emplace_back(Copy(prototype, line));
  card->Object().SetActive(true);
  card->IconCurrency()->Set(reward);
  line->SetActive(true);
}

void CollectionsProfileLevelUpView::OnClickNext() {
  if (const auto onClickNext = _onClickNext) onClickNext();  // a copy: it may reset the view
}

void CollectionsProfileLevelUpView::OnEnabled() {
  // Paired with OnDisabled: without the removal there, each new enabling would add the handler
  // again and one click would count several times.
  _button->onClick.Add(this, &CollectionsProfileLevelUpView::OnClickNext);
}

void CollectionsProfileLevelUpView::OnDisabled() {
  if (_button) _button->onClick.RemoveAll();
}

void CollectionsProfileLevelUpView::Describe(FieldTable& table) {
  using T = CollectionsProfileLevelUpView;
  table.Field("bonusRewards", &T::_bonusRewards).Field("rankLabel", &T::_rankLabel);
  table.Field("levelLabel", &T::_levelLabel).Field("button", &T::_button);
  table.Field("firstLineRewardsHolder", &T::_firstLineRewardsHolder);
  table.Field("secondLineRewardsHolder", &T::_secondLineRewardsHolder);
  table.Field("commonCardPrototype", &T::_commonCardPrototype);
  table.Field("subscriberCardPrototype", &T::_subscriberCardPrototype).Field("rankText", &T::_rankText);
}

// --- the screen ---

void CollectionsProfileLevelUpScreen::Open(std::function<void()> onClickNext) {
  // The view gets a lambda that looks this callback up at the time of the click, so storing it
  // after the push is early enough.
  if (const Ref<CollectionsProfileLevelUpScreen> screen = OpenAsync())
    screen->_onClickNext = std::move(onClickNext);
}

CollectionsProfileLevelUpViewModel CollectionsProfileLevelUpScreen::GetDescription() {
  CollectionsProfileLevelUpViewModel model;
  model.level = CollectionsManager::Instance().CollectorLevels().CollectorLevel() + 1;
  const auto record = CollectorLevelManager::GetCollectorLevelByLevel(model.level);
  // Beyond the last level there is no record; the model then carries just the level number.
  if (!record) return model;

  const BonusManager& bonuses = BonusManager::Instance();
  const std::vector<BonusViewData> totals = CollectionsUtils::GetBonusViewDataAtLevelTotal(model.level);
  for (const BonusViewData& bonus : CollectionsUtils::GetBonusViewDataAtLevel(model.level)) {
    const BonusViewData* total = FindEntry(totals, &BonusViewData::id, bonus.id);
    // Rounded for the text alone: 0.127 becomes 0.13. The test for a new bonus and the rank below
    // use the exact value.
    const float twoDecimals = float(RoundToInt(bonus.value * 100)) * 0.01f;
    model.bonuses.push_back({.category = bonus.category,
                             .name = bonus.description,
                             .currentBonus = BonusTexts::GetUIStringForBonus(bonus, twoDecimals),
                             .nextBonus = {},
                             .isNew = total && Approximately(total->value, bonus.value)});
    // The rank is rounded up for the sum of all bonuses of a kind, so another one may bring none.
    const float sum = bonuses.GetBonus(bonus.id);
    // The sum doesn't hold this level's bonus yet, as the level is still unclaimed. If the gain
    // rounds up from 1.2 before and 1.8 after, both give 2 and the bonus adds 0; with 2.1 after it
    // gives 3 and adds 1.
    model.rank +=
        bonuses.GetBonusCarRankGain(bonus.id, sum + bonus.value) - bonuses.GetBonusCarRankGain(bonus.id, sum);
  }
  model.rewards = *record->rewards;
  model.subscriptionRewards = *record->subscriberRewards;
  return model;
}

Routine CollectionsProfileLevelUpScreen::RepaintAsync() {
  co_await NextFrame();
  // Repeated at each repaint, because OnHide empties the view's callback.
  _view->Init([this] { OnClickNext(); });
  co_await _view->Repaint(GetDescription());
}

void CollectionsProfileLevelUpScreen::OnClickNext() {
  if (const auto onClickNext = _onClickNext) onClickNext();  // a copy: it may close the screen
}

// As on other pages with a reward, the button is the only way on.
void CollectionsProfileLevelUpScreen::HandleBackPressed(OnComplete onComplete) {
  if (onComplete) onComplete();
}

void CollectionsProfileLevelUpScreen::OnHide() {
  if (InStack()) return;  // it is only covered, and needs its button again
  // Lets go of whatever the caller's callback holds, and a late click finds nothing to call.
  _onClickNext = {};
  _view->ResetView();
}

void CollectionsProfileLevelUpScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &CollectionsProfileLevelUpScreen::_view);
}

}  // namespace zr
