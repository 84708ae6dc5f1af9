/*
 * Fills the panel from a slot's status and leads the details button to one of two screens. Repaint
 * sets what all states share, and RepaintHeader sets the name, the description and the timer by
 * state. The button asks the ring for the selected slot when it is pressed and doesn't rely on the
 * last Repaint. Sounds follow onStateChanged, to which the panel listens while it is enabled.
 */
#include "ui/screens/boxes/slots/lootbox_side_panel.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "meta/leagues/league_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/boxes/info/drop_rate_screen.h"
#include "ui/screens/boxes/slots/lootbox_platform_carousel.h"
#include "ui/screens/leagues/modes/league_mode_screen.h"
#include "ui/widgets/kit/collections_shield.h"
#include "ui/widgets/lootboxes/lootbox_timer.h"
#include "ui/widgets/reward_lists/compact_reward_list.h"

namespace zr {

template struct Registered<LootboxSidePanel>;

void LootboxSidePanel::Repaint(const LootboxStatus::Status& status) {
  Object().SetActive(true);
  SetActiveSafe(_detailsButton, true);
  // In the tutorial the button stays visible but can't lead the player away.
  _detailsButton->interactable = !LeagueManager::Instance()->IsTutorial();
  RepaintHeader(status);
  SetActiveSafe(std::vector{_content, _atLeast}, false);
  SetActiveSafe(_chanceRoot, false);
  _detailsButtonLabel->text = Localize(status.slot ? _detailsInfoText : _whereToGetText);
}

// The same labels serve each slot in turn, so the timer and the colours are reset before the
// switch. Without that, the colour of a ready box would stay on the new box selected after it.
void LootboxSidePanel::RepaintHeader(const LootboxStatus::Status& status) {
  _lootboxTimer->Activate(false);
  _boxNameLabel->color = _boxFullColor;
  // The cfg may be null, which leaves the name blank; an empty slot gets its own text below.
  _boxNameLabel->text = status.cfg ? Localize(*status.cfg->boxName) : "";
  _boxDescLabel->color = {1, 1, 1, 1};
  switch (status.state) {
    case LootboxStatus::State::Empty:
      _boxNameLabel->text = Localize(_emptyBoxText);
      _boxNameLabel->color = _boxEmptyColor;
      _boxDescLabel->text = Localize(_emptyBoxDescText);
      _boxDescLabel->color = _emptyBoxDescTextColor;
      return CloseDetails();
    case LootboxStatus::State::NewBox:
      _boxDescLabel->text = Format(Localize(_newBoxDescText), LootboxTimer::ShortTimer(status));
      return;
    // No description is written in this state: the timer takes the status and is the part that
    // shows it.
    case LootboxStatus::State::InProgress: return _lootboxTimer->Init(status);
    case LootboxStatus::State::ReadyToLoot:
      _boxDescLabel->text = Localize(_readyBoxDescText);
      _boxDescLabel->color = _readyBoxDescColor;
      return;
  }
}

void LootboxSidePanel::CloseDetails() {
  _detailsOn = false;
  onStateChanged.SafetyInvoke(_detailsOn);
}

void LootboxSidePanel::OnDetailsButton() {
  const Ref<LootboxPlatformCarousel> carousel = LootboxPlatformCarousel::Instance();
  if (!carousel) return;
  // Read anew at the press, so a box that came or went since the last repaint is taken into
  // account. Without a cfg there are no drop rates to show, and the league modes open instead.
  const LootboxStatus::Status status = LootboxStatus::StatusFor(carousel->SelectedPlatformIdx());
  status.cfg ? DropRateScreen::Open(status.cfg->boxId) : LeagueModeScreen::Open();
}

void LootboxSidePanel::OnEnabled() {
  // Comes before the subscription below, so the notice sent on enabling doesn't play the closing
  // sound.
  CloseDetails();
  UIHelper::SetAction(_detailsButton, this, OnDetailsButton);
  onStateChanged.Add(this, &LootboxSidePanel::PlayDetailsSound);
}

void LootboxSidePanel::OnDisabled() {
  // Matches the Add in OnEnabled; otherwise each new enabling would add one more sound to every
  // notice.
  onStateChanged.Remove(this, &LootboxSidePanel::PlayDetailsSound);
  // Removes all handlers of the button, including any that other code has added. The checks allow
  // for parts that are unset or already gone.
  if (_detailsButton) _detailsButton->onClick.RemoveAll();
  if (_collectionBonusesInfoIcon) _collectionBonusesInfoIcon->ResetView();
}

// Lists the settings only; _detailsOn is run-time state and is reset by OnEnabled.
void LootboxSidePanel::Describe(FieldTable& table) {
  using T = LootboxSidePanel;
  table.Field("boxNameLabel", &T::_boxNameLabel).Field("boxDescLabel", &T::_boxDescLabel);
  table.Field("emptyBoxText", &T::_emptyBoxText).Field("emptyBoxDescText", &T::_emptyBoxDescText);
  table.Field("newBoxDescText", &T::_newBoxDescText).Field("readyBoxDescText", &T::_readyBoxDescText);
  table.Field("boxFullColor", &T::_boxFullColor).Field("boxEmptyColor", &T::_boxEmptyColor);
  table.Field("emptyBoxDescTextColor", &T::_emptyBoxDescTextColor);
  table.Field("readyBoxDescColor", &T::_readyBoxDescColor).Field("lootboxTimer", &T::_lootboxTimer);
  table.Field("detailsButton", &T::_detailsButton).Field("detailsButtonLabel", &T::_detailsButtonLabel);
  table.Field("detailsInfoText", &T::_detailsInfoText).Field("whereToGetText", &T::_whereToGetText);
  table.Field("content", &T::_content, "none").Field("atLeast", &T::_atLeast, "none");
  table.Field("chanceRoot", &T::_chanceRoot, "none").Field("chance", &T::_chance, "none");
  table.Field("collectionBonusesInfoIcon", &T::_collectionBonusesInfoIcon, "none");
  table.Field("openDetailsSound", &T::_openDetailsSound).Field("closeDetailsSound", &T::_closeDetailsSound);
}

}  // namespace zr
