#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/controls/dropdown.h"
#include "schema/enumerations/common.h"
#include "ui/framework/lists/toggles.h"
#include "ui/screens/garage/car_list/car_list_scroll_view.h"

namespace zr {

class UIDropdownItemHelper;

// The options of the filters, as keys of the text table.
class CarListScreenLocalization : public Asset {
 public:
  std::string filterCarLockAllText = "All cars", filterCarLockUnlockedText = "Owned";
  std::string filterCarLockLockedText = "Not owned", filterCarClassAllText = "All classes";

  static void Describe(FieldTable& table);
};

// One tier above the list, with a mark for new cars or the number of upgrades. It is locked while it has no cards.
class CarListTierToggle : public ToggleBase {
 public:
  void SetNotificationNew(bool isActive, bool repaint);
  void SetNotificationCount(int count, bool repaint);
  void SetLocked(bool isLocked, bool repaint);

  void UpdateView() override;
  void HandlePointerClick() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _selectionFrameGo, _lockedGo, _notificationNewGo, _notificationCountGo;
  Ref<Label> _notificationCountLabel;

  bool _isNotificationNewActive = false, _isNotificationCountActive = false, _isLocked = false;
};

// A dropdown whose options have pictures and can be switched off one by one.
class CarListFilterDropdown : public Dropdown {
 public:
  std::function<bool(int option)> isOptionInteractable;

  void RefreshShownValue();

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void PaintEntry(UIDropdownItemHelper& entry);

  Ref<Image> _captionImage;
};

// Paints the car list: its scroll, its tier toggles and its two filters.
class CarListView : public Component {
 public:
  struct Callbacks {
    std::function<void(schema::CarTier)> onSelectTier;
    std::function<void(CarListFilter)> onSelectCarLockFilter;
    std::function<void(schema::CarClass)> onSelectCarClassFilter;
    CarListScrollView::Callbacks scroll;
  };

  void Init(const CarListScreenLocalization& localization,
            Callbacks callbacks);  // counts once until ResetView
  void Repaint(const CarListViewModel& model);
  void RepaintTierToggles(const CarListService::Groups& groups, schema::CarTier selectedTier);
  void ResetView();

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void InitDropdowns(const CarListScreenLocalization& localization);

  Ref<CarListScrollView> _scrollView;
  Ref<ToggleBaseGroup> _tierToggleGroup;
  std::vector<Ref<CarListTierToggle>> _tierToggleByIntTier;
  Ref<CarListFilterDropdown> _carLockFilterDropdown, _carClassFilterDropdown;
  Ref<SceneObject> _noCarsNotice;

  bool _isInitialized = false;
  Callbacks _callbacks;
  std::vector<CarListFilter> _interactableCarLockFilterIntTypes;
  std::vector<schema::CarClass> _interactableCarClassFilterIntTypes;
};

}  // namespace zr
