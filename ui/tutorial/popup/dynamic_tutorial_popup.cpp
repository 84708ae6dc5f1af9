/*
 * Passes a request to show the tutorial popup through world state, since the screen is opened
 * without arguments. Open stores the step and layer first and then opens the screen; OnShow takes
 * them, switches the items and publishes the resulting sorting order. OnHide withdraws that order,
 * so CurrentLayer gives noLayer until the next show.
 */
#include "ui/tutorial/popup/dynamic_tutorial_popup.h"

#include <utility>

#include "foundation/containers/lists.h"
#include "platform/core/world_state.h"

namespace zr {

template struct Registered<DynamicTutorialPopupUIItem>;
template struct Registered<DynamicTutorialPopup>;

namespace {

struct TutorialPopupShowing {
  DynamicTutorialStepReference tutorialStepOnShow = DynamicTutorialStepReference::Default();
  int layerOnShow = DynamicTutorialPopup::noLayer;
  int currentLayer = DynamicTutorialPopup::noLayer;
};

}  // namespace

void DynamicTutorialPopupUIItem::Describe(FieldTable& table) {
  table.Field("showSettings", &DynamicTutorialPopupUIItem::showSettings);
}

void DynamicTutorialPopupUIItem::ActivateForStep(const DynamicTutorialStepReference& reference) {
  Object().SetActive(Contains(showSettings, reference));
}

void DynamicTutorialPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("uiItems", &DynamicTutorialPopup::_uiItems);
}

void DynamicTutorialPopup::Open(DynamicTutorialStepReference reference, int layer) {
  WorldState<TutorialPopupShowing>().tutorialStepOnShow = std::move(reference);
  WorldState<TutorialPopupShowing>().layerOnShow = layer;
  SimpleScreen::Open();
}

int DynamicTutorialPopup::CurrentLayer() { return WorldState<TutorialPopupShowing>().currentLayer; }

// When something that lay over the popup closes, the instruction that was there stays.
void DynamicTutorialPopup::OnShow(bool backNavigation) {
  BaseScreen::OnShow(backNavigation);
  TutorialPopupShowing& showing = WorldState<TutorialPopupShowing>();
  if (!backNavigation) {
    // Taking the request also resets it to defaults, so a later show can't reuse an old step or
    // layer.
    const TutorialPopupShowing asked = std::exchange(showing, {});
    for (const Ref<DynamicTutorialPopupUIItem>& item : _uiItems)
      item->ActivateForStep(asked.tutorialStepOnShow);
    // With noLayer the sorting order is left as it is.
    if (asked.layerOnShow != noLayer) SetSortingOrder(asked.layerOnShow);
    _step = asked.tutorialStepOnShow.step;
  }
  // Read after any override, so a popup opened with layer 40 reports 40. Back navigation needs
  // this too, because OnHide cleared the value.
  showing.currentLayer = SortingOrder();
}

void DynamicTutorialPopup::OnHide() {
  BaseScreen::OnHide();
  WorldState<TutorialPopupShowing>().currentLayer = noLayer;
}

}  // namespace zr
