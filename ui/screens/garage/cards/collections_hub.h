#pragma once

#include "schema/enumerations/collections.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/garage/cards/all_cards_scroll.h"

namespace zr {

class Button;
class CollectionBlock;
class FleetToggle;
struct SpecialCollectionData;

using SpecialCollectionPtr = std::shared_ptr<SpecialCollectionData>;

// The card collections of one kind, as a sideways list of blocks.
class CollectionsScrollList : public LoopScrollDataProviderOf<SpecialCollectionPtr> {
 public:
  enum class CollectionType { AllCars, Grand, Set, Timed };

  void Rebuild(CollectionType type);
  void Repaint() { _loopScrollRect->RefillCells(); }
  void FillCollectionsList(CollectionType type);
  static schema::TCollectionType GetCollectionTypeByFilter(CollectionType type);
  float GetWidthByNumCards(const std::string& collectionName, int numCards) const;
  void SortCollectionsByProgress(schema::TCollectionType kind);

  bool IsWidthProvider() const override { return true; }
  SpecialCollectionPtr GetData(int index) override { return At(_collectionsList, index); }
  float GetWidth(int index) const override;
  static void Describe(FieldTable& table);

 private:
  Ref<LoopScrollList> _loopScrollRect;
  std::vector<float> _blockWidth;  // of the blocks with 4, 6, 8, 10 and 12 slots; canvas units

  std::vector<SpecialCollectionPtr> _collectionsList;
  CollectionType _currentFilter = CollectionType::AllCars;
};

struct SpecialCollectionData {
  const CardCollectionManager::InternalCollection* Collection = nullptr;  // The manager keeps it for good.
  float Width = 0;
  CollectionsScrollList::CollectionType CollectionType{};
  int SortOrder = 0;  // its index in the manager's list
};

// A cell of that list. It has a block of every size and shows the one that fits.
class CollectionContainer : public LoopScrollItemOf<SpecialCollectionPtr> {
 public:
  using LoopScrollItemOf::ScrollCellIndex;
  void ScrollCellIndex(const LoopScrollData<SpecialCollectionPtr>& cell) override;
  void InitCollectionBlock(const SpecialCollectionData& entry);
  Ref<CollectionBlock> GetBlockByCardsNumber(int numCards) const;
  Color GetCardCountColor(schema::CollectionCardRarity rarity) const;
  Color NonCompleteColor() const { return _notCompleteProgressColor; }
  Color CompleteColor() const { return _completeProgressColor; }

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<CollectionBlock>> _collectionBlocks;
  Color _notCompleteProgressColor, _completeProgressColor;
  Color _cardCountColorCommon, _cardCountColorUncommon, _cardCountColorRare, _cardCountColorEpic,
      _cardCountColorLegendary;

  Ref<CollectionBlock> _activeCollectionBlock;
};

// One collection: its cards, its progress, its reward and the button that collects it.
class CollectionBlock : public Component {
 public:
  int MaxCards() const { return int(_cards.size()); }
  float Width() const { return _width; }
  void Init(const CardCollectionManager::InternalCollection& collection,
            CollectionsScrollList::CollectionType type, CollectionContainer& container);
  void OnCollect();

  static void Describe(FieldTable& table);

 private:
  void RepaintCards();
  void ShowProgress(bool full);
  void ShowCollectButton(bool active);
  void ShowRewards(bool show);
  std::pair<int, bool> GetRewardNumberAndType()
      const;  // the amount, and whether it is of gears rather than coins

  std::vector<Ref<AllCollectionCardsListItem>> _cards;
  float _width = 0;
  Ref<Label> _collectionName, _timerText, _progressNumbers, _rewardNumbers;
  Ref<Image> _barInProgress;
  Ref<Button> _btnCollect;
  Ref<SceneObject> _timerIcon, _progressBar, _barFilled, _rewardsBlock, _rewardLabel, _iconVaziruru,
      _iconGlintGold;
  Ref<SceneObject> _collectButton, _collectLabel, _backNormal, _backLocked, _frame, _completedBlock,
      _completedLabel;
  std::string _textNumTimesCompleted = "Completed {0} times";

  const CardCollectionManager::InternalCollection* _collection = nullptr;
  CollectionsScrollList::CollectionType _collectionType{};
  Ref<CollectionContainer> _container;
};

// Shows all collection cards, or the collections of one kind.
class CollectionsHub : public SimpleScreen<CollectionsHub> {
 public:
  using CollectionType = CollectionsScrollList::CollectionType;

  void SelectScreen(CollectionType type);
  void UpdateButtonsNotifications();
  void OnCollectionsUpdated();
  void OnCollectionSelectorToggle(bool isOn, const std::any& data);
  void OnCardFilterToggle(bool isOn, const std::any& data);
  void RepaintAllCards();

  void OnShow() override;
  void OnHide() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<FleetToggle>> _collectionSelector, _allCollectionFilters;
  std::vector<int> _collectionTypes, _filterTypes;  // the value of each of those toggles
  Ref<AllCollectionCardsScroll> _allCardsListScroll;
  Ref<SceneObject> _allCollectionsScreen;
  Ref<CollectionsScrollList> _specialCollectionsScreen;

  CollectionType _selectedCollectionsFilter = CollectionType::AllCars;
};

}  // namespace zr
