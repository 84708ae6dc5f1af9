#pragma once

#include <memory>
#include <string>
#include <vector>

#include "meta/lootboxes/lootbox_status.h"
#include "ui/screens/race_entry/animated_popup.h"

namespace zr {

class Button;
class Image;
class Label;

// Warns a player who wants to race again that the next box would find no slot.
class NoFreeSlotBeforeRacePopup : public AnimatedPopup<NoFreeSlotBeforeRacePopup> {
 public:
  void OnRace();
  void OnBoxes();
  void OnCancel() {
    AnimateOut([] { Close(); });
  }

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> _raceBtn, _boxesBtn;
  std::vector<Ref<Button>> _closeBtns;
};

// Offers to open, for a price, the box that a league race gave while no slot was free.
class NoFreeSlotAfterRacePopup : public AnimatedPopup<NoFreeSlotAfterRacePopup> {
 public:
  static void Open(std::shared_ptr<schema::TLootbox> lootbox);
  static bool CanOpen();  // it was last opened more than 30 seconds ago

  void Repaint();
  void OnOpen();
  void OnCancel();

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnPickedUp(const std::shared_ptr<schema::LootboxInfo>& contents);  // may be null

  Ref<Image> _lootboxIcon;
  Ref<Button> _dropBtn, _openBtn;  // the layout gives the first its action
  std::vector<Ref<Button>> _closeBtns;
  Ref<Label> _priceLabel, _messageLabel;
  std::string _messageText = "Your slots are full. Open this {0} now, or it is lost!";
  std::string _priceText = "<sprite=\"Atlas_for_tags\" name=\"gold_currency\"> <color={1}>{0}</color>";
  int _lootobxIndex = 0;  // among the auxiliary slots
};

// Tells that all slots are taken and offers one box: a ready one, else the one that is unlocking, else the cheapest.
class LeagueNoFreeSlotWarning : public AnimatedPopup<LeagueNoFreeSlotWarning> {
 public:
  void OnRace();
  void OnBoxes();
  void OnOpen();
  void OnCancel() {
    AnimateOut([] { Close(); });
  }

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _lootboxIcon;
  Ref<Button> _raceBtn, _boxesBtn, _openBtn;
  std::vector<Ref<Button>> _closeBtns;
  Ref<Label> _priceLabel, _messageLabel;
  std::string _messageText = "There is no room for another box. Open your {0} now to free a slot!";
  std::string _priceText = "<sprite=\"Atlas_for_tags\" name=\"gold_currency\"> <color={1}>{0}</color>";

  int _lootboxIndex = -1;  // the slot of the box on offer
  bool _needSpeedup = false;
};

}  // namespace zr
