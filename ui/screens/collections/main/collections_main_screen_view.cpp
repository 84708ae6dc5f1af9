/*
 * Copies one view model onto the tab row, its badges and the view of the selected tab. Init stores
 * the callbacks of the screen and must run first, because a repaint calls them untested. Repaint
 * reports its start, sets the row and the badges at once, waits for the selected tab to fill
 * itself, and only then switches the tab views and reports its end. The other tab views keep their
 * old contents until they are selected themselves.
 */
#include "ui/screens/collections/main/collections_main_screen_view.h"

#include "ui/framework/lists/toggles.h"

namespace zr {

template struct Registered<CollectionsMainScreenView>;

void CollectionsMainScreenView::Init(std::function<void(int)> onTabSelected,
                                     std::function<void()> onRepaintStart,
                                     std::function<void()> onRepaintComplete) {
  _tabs->OnSelected.Add(this, [onTabSelected](int index, const std::any&) { onTabSelected(index); });
  _onRepaintStart = std::move(onRepaintStart);
  _onRepaintComplete = std::move(onRepaintComplete);
  _initialized = true;
}

Routine CollectionsMainScreenView::Repaint(std::shared_ptr<const CollectionsMainScreenViewModel> model) {
  // The view may be destroyed during the wait below, so this reference is tested before a member
  // is touched again. The model comes as a shared pointer by value, so the routine keeps it alive
  // for the tab that reads it.
  const Ref<CollectionsMainScreenView> self(this);
  const CollectorScreenTabs tab = model->selectedMainTab;
  _onRepaintStart();
  _tabs->Select(int(tab));
  _profileNotification->ShowNotification(model->profileNotification);
  _carsNotification->ShowNotification(model->carsNotification);
  _skinsNotification->ShowNotification(model->skinsNotification);
  _upgradesNotification->ShowNotification(model->upgradesNotification);
  _coilerNotification->ShowNotification(model->coilerNotification);
  _explorerNotification->ShowNotification(model->explorerNotification);
  _commonNotification->ShowNotification(model->commonNotification);
  _cardsButton->SetActive(model->ownsCards);
  _cardsNotification->SetActive(model->cardsNotification);
  _milestonesNotification->SetActive(model->milestonesNotification);

  // The tab that was open stays active while the new one fills, so the player sees no half-painted
  // tab.
  co_await RepaintSelectedTab(*model);
  // A view that is gone skips the switch and the end callback as well.
  if (!self) co_return;

  SetActiveSafe(_profileTabView, tab == CollectorScreenTabs::Profile);
  SetActiveSafe(_zrTabView, tab == CollectorScreenTabs::ZR);
  SetActiveSafe(_skinsTabView, tab == CollectorScreenTabs::Skins);
  SetActiveSafe(_upgradeTabView, tab == CollectorScreenTabs::Upgrade);
  SetActiveSafe(_coilerTabView, tab == CollectorScreenTabs::Coiler);
  SetActiveSafe(_explorerTabView, tab == CollectorScreenTabs::Explorer);
  SetActiveSafe(_commonTabView, tab == CollectorScreenTabs::Common);
  _onRepaintComplete();
}

// Hands back the routine of the tab without waiting for it, so the model must live until that
// routine ends; the caller awaits it while holding the model.
Routine CollectionsMainScreenView::RepaintSelectedTab(const CollectionsMainScreenViewModel& model) {
  switch (model.selectedMainTab) {
    case CollectorScreenTabs::ZR: return _zrTabView->Repaint(model.zrCollection);
    case CollectorScreenTabs::Skins: return _skinsTabView->Repaint(model.skins);
    case CollectorScreenTabs::Upgrade: return _upgradeTabView->Repaint(model.upgrade);
    case CollectorScreenTabs::Coiler: return _coilerTabView->Repaint(model.coiler);
    case CollectorScreenTabs::Explorer: return _explorerTabView->Repaint(model.explorer);
    case CollectorScreenTabs::Common: return _commonTabView->Repaint(model.common);
    // Profile comes in here, having no case of its own.
    default: return _profileTabView->Repaint(model.profile);
  }
}

void CollectionsMainScreenView::Describe(FieldTable& table) {
  using T = CollectionsMainScreenView;
  table.Field("tabs", &T::_tabs).Field("profileTabView", &T::_profileTabView);
  table.Field("zrTabView", &T::_zrTabView).Field("skinsTabView", &T::_skinsTabView);
  table.Field("upgradeTabView", &T::_upgradeTabView).Field("coilerTabView", &T::_coilerTabView);
  table.Field("explorerTabView", &T::_explorerTabView).Field("commonTabView", &T::_commonTabView);
  table.Field("profileNotification", &T::_profileNotification);
  table.Field("carsNotification", &T::_carsNotification).Field("skinsNotification", &T::_skinsNotification);
  table.Field("upgradesNotification", &T::_upgradesNotification);
  table.Field("coilerNotification", &T::_coilerNotification);
  table.Field("explorerNotification", &T::_explorerNotification);
  table.Field("commonNotification", &T::_commonNotification);
  table.Field("cardsButton", &T::_cardsButton).Field("cardsNotification", &T::_cardsNotification);
  table.Field("milestonesNotification", &T::_milestonesNotification);
}

}  // namespace zr
