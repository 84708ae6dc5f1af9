/*
 * Drives the collections page: a tab with all cards and tabs with special collections, each of
 * which can be completed for a reward. CollectionsHub connects the toggles, keeps the chosen tab
 * and filter, and passes them to one of two scrolling lists. CollectionsScrollList picks and sorts
 * the collections of one kind, and each of its cells, a CollectionContainer, activates the block
 * whose size fits. The block paints cards, progress, reward and button from the manager's data.
 * When the manager reports a change, the hub refreshes the list on display and the notification
 * marks.
 */
#include "ui/screens/garage/cards/collections_hub.h"

#include "foundation/localization/localization.h"
#include "meta/events/rewards_list.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/types/collections.h"
#include "schema/types/profile.h"
#include "server/calls/shop_calls.h"
#include "server/profile/profile.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/controls/fleet_toggle.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<CollectionsScrollList>;
template struct Registered<CollectionContainer>;
template struct Registered<CollectionBlock>;
template struct Registered<CollectionsHub>;

namespace {

// The smallest block has this many places, and the table of widths starts with it.
constexpr int fewestSlots = 4;

// Remembers the chosen filter outside the hub. The first value, Class, is grouped by tier in the
// list of cards.
struct SelectedAllCardFilter {
  AllCollectionCardsScroll::Filters filter = AllCollectionCardsScroll::Filters::Class;
};

// A block has two rows.
int SlotsFor(int numCards) { return std::max(numCards + numCards % 2, fewestSlots); }

float ProgressOf(const CardCollectionManager::InternalCollection& collection) {
  // The divisor is at least 1, so a collection that needs no cards doesn't divide by zero. Owning
  // more than needed gives a share above 1.
  return float(collection.cardsOwn) / float(std::max(collection.CardsNeeded(), 1));
}

}  // namespace

// --- the list ---

void CollectionsScrollList::Rebuild(CollectionType type) {
  _currentFilter = type;
  // The entries are filled and sorted before the refill, because the cells read from them.
  FillCollectionsList(type);
  RefillFromStart(*_loopScrollRect, _collectionsList.size());
}

void CollectionsScrollList::FillCollectionsList(CollectionType type) {
  _collectionsList.clear();
  const schema::TCollectionType kind = GetCollectionTypeByFilter(type);
  // The entries keep pointers to these collections and don't own them, so the manager's list must
  // stay in place while the entries are in use.
  const auto& all = CardCollectionManager::Instance()->SpecialCollections();
  for (size_t i = 0; i < all.size(); i++) {
    if (all[i].CollectionType() != kind) continue;
    const float width = GetWidthByNumCards(*all[i].baseCollection->name, all[i].CardsNeeded());
    // The index in the manager's list goes along as the sort order, which later restores that
    // order among sets.
    _collectionsList.push_back(
        std::make_shared<SpecialCollectionData>(SpecialCollectionData{&all[i], width, type, int(i)}));
  }
  SortCollectionsByProgress(kind);
}

schema::TCollectionType CollectionsScrollList::GetCollectionTypeByFilter(CollectionType type) {
  // The page's types run one ahead of the schema's because of AllCars, so a new kind has to take
  // matching places in both enumerations. AllCars has no counterpart: it is logged and treated as
  // Grand.
  if (type != CollectionType::AllCars) return schema::TCollectionType(int(type) - 1);
  LogError("Wrong collection type: AllCars");
  return schema::TCollectionType::Grand;
}

float CollectionsScrollList::GetWidthByNumCards(const std::string& collectionName, int numCards) const {
  // Each step in the table stands for two more places. Seven cards take 8 places, so (8 - 4) / 2 =
  // 2 picks the third width, while three cards take 4 places and get the first.
  const float width = At(_blockWidth, (SlotsFor(numCards) - fewestSlots) / 2);
  // A missing width is logged, yet the entry stays in the list with a width of zero.
  if (width == 0) LogError("Can't get width for num cards = {0}! Collection = {1}", numCards, collectionName);
  return width;
}

void CollectionsScrollList::SortCollectionsByProgress(schema::TCollectionType kind) {
  if (kind == schema::TCollectionType::Grand)
    std::ranges::stable_sort(_collectionsList, {}, [](const SpecialCollectionPtr& entry) {
      // Lower keys come first. A share of 0.75 gives -0.75 and stands before 0.25 with -0.25, and
      // a completed collection gets 1 and goes to the end. Equal keys keep the manager's order.
      return entry->Collection->numTimesCompleted > 0 ? 1.0f : -ProgressOf(*entry->Collection);
    });
  else if (kind == schema::TCollectionType::Set)
    std::ranges::sort(_collectionsList, {}, [](const SpecialCollectionPtr& entry) {
      // False sorts before true, so sets with at least one card come first, and each part follows
      // the manager's order. The sort order is unique, so this sort needn't be stable.
      return std::pair(entry->Collection->cardsOwn == 0, entry->SortOrder);
    });
}

float CollectionsScrollList::GetWidth(int index) const { return _collectionsList.at(size_t(index))->Width; }

void CollectionsScrollList::Describe(FieldTable& table) {
  using T = CollectionsScrollList;
  table.Field("loopScrollRect", &T::_loopScrollRect).Field("blockWidth", &T::_blockWidth);
}

// --- its cells ---

void CollectionContainer::ScrollCellIndex(const LoopScrollData<SpecialCollectionPtr>& cell) {
  if (!cell.data) return LogError("Collection data is null!");
  InitCollectionBlock(*cell.data);
}

void CollectionContainer::InitCollectionBlock(const SpecialCollectionData& entry) {
  _activeCollectionBlock = GetBlockByCardsNumber(entry.Collection->CardsNeeded());
  // A reused cell may still show a block of another size, so all are hidden before the fitting one
  // is shown. If none fits, the cell stays empty.
  SetActiveSafe(_collectionBlocks, false);
  SetActiveSafe(_activeCollectionBlock, true);
  if (_activeCollectionBlock) _activeCollectionBlock->Init(*entry.Collection, entry.CollectionType, *this);
}

Ref<CollectionBlock> CollectionContainer::GetBlockByCardsNumber(int numCards) const {
  // The size must match exactly after rounding up to full columns: five cards need a block of 6.
  // The search runs from the back, so the last of several equal blocks is taken.
  for (size_t i = _collectionBlocks.size(); i-- > 0;)
    if (_collectionBlocks[i]->MaxCards() == SlotsFor(numCards)) return _collectionBlocks[i];
  LogError("Can't find appropriate collection block for card number {0}!", numCards);
  return {};
}

Color CollectionContainer::GetCardCountColor(schema::CollectionCardRarity rarity) const {
  // The order here must follow the rarity enumeration, whose value is the index. A rarity outside
  // the list gets the common colour.
  const std::vector colors{_cardCountColorCommon, _cardCountColorUncommon, _cardCountColorRare,
                           _cardCountColorEpic, _cardCountColorLegendary};
  return At(colors, int(rarity), _cardCountColorCommon);
}

void CollectionContainer::Describe(FieldTable& table) {
  using T = CollectionContainer;
  table.Field("collectionBlocks", &T::_collectionBlocks)
      .Field("notCompleteProgressColor", &T::_notCompleteProgressColor);
  table.Field("completeProgressColor", &T::_completeProgressColor)
      .Field("cardCountColorCommon", &T::_cardCountColorCommon);
  table.Field("cardCountColorUncommon", &T::_cardCountColorUncommon)
      .Field("cardCountColorRare", &T::_cardCountColorRare);
  table.Field("cardCountColorEpic", &T::_cardCountColorEpic)
      .Field("cardCountColorLegendary", &T::_cardCountColorLegendary);
}

// A grand collection is done after one completion; a set can be completed again and again.
void CollectionBlock::Init(const CardCollectionManager::InternalCollection& collection,
                           CollectionsScrollList::CollectionType type, CollectionContainer& container) {
  using enum CollectionsScrollList::CollectionType;
  // These three fields must be set before RepaintCards and the helpers below, which read them
  // instead of taking parameters.
  _container = container;
  _collection = &collection;
  _collectionType = type;
  RepaintCards();
  UIHelper::SetAction(_btnCollect, this, [this] { OnCollect(); });
  _collectionName->text = Localize(collection.baseCollection->name);
  // Other kinds get just their cards, their name and the button's action. The rest of the block is
  // left as it was.
  if (type != Grand && type != Set) return;

  const bool wasCompleted = collection.numTimesCompleted > 0, isDone = wasCompleted && type == Grand;
  _timerIcon->SetActive(false);
  // A set shows how many times it was completed, from the first completion on. A grand collection
  // shows its completed marks instead.
  SetActiveSafe(_timerText, wasCompleted && type == Set);
  _timerText->text = Format(Localize(_textNumTimesCompleted), collection.numTimesCompleted);
  SetActiveSafe(std::vector{_completedBlock, _completedLabel}, isDone);
  ShowRewards(!isDone);
  // A finished grand collection has nothing left to gather, so both bar and button go and the
  // steps below are skipped.
  if (isDone) return SetActiveSafe(std::vector{_progressBar, _collectButton}, false);
  const bool full = collection.cardsOwn >= collection.CardsNeeded();
  ShowProgress(full);
  ShowCollectButton(full);
}

void CollectionBlock::RepaintCards() {
  const bool isDone =
      _collectionType == CollectionsScrollList::CollectionType::Grand && _collection->numTimesCompleted > 0;
  // A finished grand collection shows its cards in colour without counts, even those the player
  // doesn't hold. In other cases a card not held is grey and a held one shows its count.
  const int flags = isDone ? AllCollectionCardsListItem::CantBeGrayed : AllCollectionCardsListItem::ShowCount;
  // Places beyond the collection's cards are hidden, such as the sixth when five cards sit in a
  // block of 6.
  for (size_t i = 0; i < _cards.size(); i++) {
    const CollectionCardPtr card = At(_collection->cards, int(i));
    SetActiveSafe(_cards[i], bool(card));
    if (card) _cards[i]->Repaint(card, flags, _container);
  }
}

void CollectionBlock::ShowProgress(bool full) {
  _progressBar->SetActive(true);
  // Init calls this for collections still open to completion, so the fill and the numbers describe
  // the current round.
  _barInProgress->fillAmount = ProgressOf(*_collection);
  _progressNumbers->text = Format("{0}/{1}", _collection->cardsOwn, _collection->CardsNeeded());
  _progressNumbers->color = full ? _container->CompleteColor() : _container->NonCompleteColor();
  _barFilled->SetActive(full);
}

// The button stays visible in both states. The flag changes its look and whether it takes a tap.
void CollectionBlock::ShowCollectButton(bool active) {
  SetActiveSafe(std::vector{_collectButton, _collectLabel}, true);
  SetActiveSafe(std::vector{_backNormal, _frame}, active);
  _backLocked->SetActive(!active);
  _btnCollect->interactable = active;
}

void CollectionBlock::OnCollect() {
  CardCollectionManager::Instance()->TryToCompleteCollection(*_collection->baseCollection->id);
  // The button is locked right after the attempt, so further taps don't repeat it. It stays locked
  // until Init paints the block again.
  ShowCollectButton(false);
}

void CollectionBlock::ShowRewards(bool show) {
  _rewardsBlock->SetActive(show);
  if (!show) return;
  // One reward is shown: its number, and one of two icons depending on its kind.
  const auto [number, isGear] = GetRewardNumberAndType();
  _rewardLabel->SetActive(true);
  _rewardNumbers->text = std::to_string(number);
  _iconVaziruru->SetActive(isGear);
  _iconGlintGold->SetActive(!isGear);
}

std::pair<int, bool> CollectionBlock::GetRewardNumberAndType() const {
  // Packs that are neither gear nor coins are passed over, and of several that qualify the last
  // one wins. With none at all the block shows 0 with the gear icon.
  std::pair reward(0, true);
  const RewardsList rewards(*_collection->baseCollection->rewards, false);
  for (const RewardsList::RewardPack& pack : rewards.Data()) {
    const bool isGear = RewardsList::RewardIsGear(pack.rewardId);
    if (isGear || RewardsList::RewardIsCoin(pack.rewardId)) reward = {pack.count, isGear};
  }
  return reward;
}

void CollectionBlock::Describe(FieldTable& table) {
  using T = CollectionBlock;
  table.Field("cards", &T::_cards).Field("width", &T::_width).Field("collectionName", &T::_collectionName);
  table.Field("timerText", &T::_timerText)
      .Field("timerIcon", &T::_timerIcon)
      .Field("progressBar", &T::_progressBar);
  table.Field("barInProgress", &T::_barInProgress).Field("barFilled", &T::_barFilled);
  table.Field("progressNumbers", &T::_progressNumbers).Field("rewardsBlock", &T::_rewardsBlock);
  table.Field("rewardLabel", &T::_rewardLabel).Field("rewardNumbers", &T::_rewardNumbers);
  table.Field("iconVaziruru", &T::_iconVaziruru).Field("iconGlintGold", &T::_iconGlintGold);
  table.Field("collectButton", &T::_collectButton).Field("btnCollect", &T::_btnCollect);
  table.Field("collectLabel", &T::_collectLabel)
      .Field("backNormal", &T::_backNormal)
      .Field("backLocked", &T::_backLocked);
  table.Field("frame", &T::_frame)
      .Field("completedBlock", &T::_completedBlock)
      .Field("completedLabel", &T::_completedLabel);
  table.Field("textNumTimesCompleted", &T::_textNumTimesCompleted);
}

// --- the screen ---

void CollectionsHub::OnShow() {
  CardCollectionManager& manager = *CardCollectionManager::Instance();
  // The manager has to be set up before the tabs and lists below read its collections.
  manager.InitIfNeeded();
  // Removing the handler before adding it keeps a single subscription, even if the page is shown
  // twice without hiding in between.
  manager.onUpdateCollections.Remove(this, &CollectionsHub::OnCollectionsUpdated);
  manager.onUpdateCollections.Add(this, &CollectionsHub::OnCollectionsUpdated);
  // Both toggle rows are connected in the same way, each toggle carrying the value at its own
  // index in the settings. The settings need a value for every toggle, because at() throws when
  // one is missing.
  const auto connect = [this](const auto& toggles, const std::vector<int>& values, auto handler,
                              int selected) {
    for (size_t i = 0; i < toggles.size(); i++) {
      toggles[i]->OnToggle.Remove(this, handler);
      toggles[i]->OnToggle.Add(this, handler);
      toggles[i]->ToggleData = values.at(i);
      // The toggle is set last, so that a handler called by this change already finds the toggle's
      // value.
      toggles[i]->SetIsOn(values[i] == selected);
    }
  };
  connect(_allCollectionFilters, _filterTypes, &CollectionsHub::OnCardFilterToggle,
          int(WorldState<SelectedAllCardFilter>().filter));
  connect(_collectionSelector, _collectionTypes, &CollectionsHub::OnCollectionSelectorToggle,
          int(_selectedCollectionsFilter));
  // The page is painted here directly and so doesn't depend on a toggle reporting a change, which
  // the selected one may not do if it was on already.
  SelectScreen(_selectedCollectionsFilter);
}

// The cards that are new have been seen now. They are forgotten at once, because the page may hide again before the answer.
void CollectionsHub::OnHide() {
  for (const std::string& card : std::exchange(Profile::Server().notClaimedCards.Edit(), {}))
    server::AddOneTimeReward(card);
  // The manager may be gone already when the page hides, hence the check that OnShow does without.
  if (const Ref<CardCollectionManager> manager = CardCollectionManager::Instance())
    manager->onUpdateCollections.Remove(this, &CollectionsHub::OnCollectionsUpdated);
}

void CollectionsHub::SelectScreen(CollectionType type) {
  // AllCars shows the scroll of single cards, and the other types share the list of special
  // collections. The hidden list isn't rebuilt, so it holds older data until its tab is chosen.
  const bool showsAll = type == CollectionType::AllCars;
  _allCollectionsScreen->SetActive(showsAll);
  SetActiveSafe(_allCardsListScroll, showsAll);
  SetActiveSafe(_specialCollectionsScreen, !showsAll);
  if (showsAll) {
    RepaintAllCards();
    _allCardsListScroll->Show();
  } else {
    _specialCollectionsScreen->Rebuild(type);
  }
  UpdateButtonsNotifications();
}

void CollectionsHub::UpdateButtonsNotifications() {
  const CardCollectionManager& manager = *CardCollectionManager::Instance();
  // The marks go by position: new cards first, then grand collections, then sets. The tabs open
  // what _collectionTypes says, so that setting has to keep the same order, and the selector needs
  // at least three toggles.
  _collectionSelector.at(0)->ShowNotification(CardCollectionManager::HasNotClaimedCards());
  _collectionSelector.at(1)->ShowNotification(
      manager.HasReadyToCollectCollections(schema::TCollectionType::Grand));
  _collectionSelector.at(2)->ShowNotification(
      manager.HasReadyToCollectCollections(schema::TCollectionType::Set));
}

void CollectionsHub::OnCollectionsUpdated() {
  if (_selectedCollectionsFilter == CollectionType::AllCars)
    _allCardsListScroll->Repaint();
  else
    _specialCollectionsScreen->Repaint();
  UpdateButtonsNotifications();
}

void CollectionsHub::OnCollectionSelectorToggle(bool isOn, const std::any& data) {
  // A toggle going off is ignored. The choice is stored before the switch, since
  // OnCollectionsUpdated goes by it to find the list on display. The data must hold an int, as
  // OnShow puts in, or the cast throws.
  if (isOn) SelectScreen(_selectedCollectionsFilter = CollectionType(std::any_cast<int>(data)));
}

void CollectionsHub::OnCardFilterToggle(bool isOn, const std::any& data) {
  if (!isOn) return;
  // The filter is stored first because RepaintAllCards takes it from the world state.
  WorldState<SelectedAllCardFilter>().filter = AllCollectionCardsScroll::Filters(std::any_cast<int>(data));
  RepaintAllCards();
}

void CollectionsHub::RepaintAllCards() {
  // Rebuild records the same filter for the card viewer, so a card tapped here opens among
  // neighbours in a matching order.
  _allCardsListScroll->Rebuild(WorldState<SelectedAllCardFilter>().filter,
                               CardCollectionManager::Instance()->CardsList());
}

void CollectionsHub::Describe(FieldTable& table) {
  using T = CollectionsHub;
  BaseScreen::Describe(table);
  table.Field("collectionSelector", &T::_collectionSelector).Field("collectionTypes", &T::_collectionTypes);
  table.Field("allCollectionFilters", &T::_allCollectionFilters).Field("filterTypes", &T::_filterTypes);
  table.Field("allCardsListScroll", &T::_allCardsListScroll)
      .Field("allCollectionsScreen", &T::_allCollectionsScreen);
  table.Field("specialCollectionsScreen", &T::_specialCollectionsScreen);
}

}  // namespace zr
