/*
 * Declares two demonstration screens and the parts that they show: cards for the one with
 * controls, rows and their entries for the one with the list. Describe names the private
 * references for the field table, and OnCreated fills them in. An entry carries nothing but a
 * place, from which a row works out all that it shows.
 */
#pragma once

#include <string>
#include <vector>

#include "platform/controls/dropdown.h"
#include "platform/controls/slider.h"
#include "platform/controls/text_input.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/lists/ui_scroll_controller.h"
#include "ui/framework/popups/context_menu.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/screens/base_screen.h"

// Screens for developers: what the theme and the derived templates make of every kind of control.

namespace zr {

// Chooses its own content by its place among its siblings, so the screen that holds the cards
// doesn't fill them.
struct ShowcaseCard : Component {
  static void Describe(FieldTable& table);
  void OnCreated() override;

  std::string icon;  // path of a sprite
  Ref<Label> titleLabel;
  Ref<Image> picture;
  Ref<Label> priceLabel;
  Ref<Button> buyBtn;
};

class ControlsShowcaseScreen : public SimpleScreen<ControlsShowcaseScreen> {
 public:
  static void Describe(FieldTable& table);
  void OnCreated() override;

 private:
  std::vector<Ref<ShowcaseCard>> cards;
  Ref<Slider> volumeSlider;
  Ref<Toggle> soundToggle;
  Ref<Dropdown> qualityDropdown;
  Ref<TextInput> playerNameInput;
  Ref<Label> noteLabel;
  Ref<Button> backBtn, lockedBtn, offerBtn, raceBtn;
};

// The list screen counts places from 1; the zero is just the value before one is set.
struct ShowcaseEntry : UIScrollItemData {
  int place = 0;
};

class ShowcaseRow : public Component, public IUIScrollItem {
 public:
  static void Describe(FieldTable& table);
  // Sets the helmet and all three labels on each call, so nothing of an earlier entry stays behind
  // when a row is painted again.
  void Repaint(const UIScrollItemData& data) override;
  Component& ItemComponent() override { return *this; }

 private:
  Ref<Label> placeLabel;
  Ref<Image> helmet;
  Ref<Label> nameLabel, trophiesLabel;
};

// A leaderboard of a thousand players, whose entries open a menu.
class ListShowcaseScreen : public SimpleScreen<ListShowcaseScreen> {
 public:
  static void Describe(FieldTable& table);
  void OnCreated() override;
  Ref<ScrollView> List() const { return list; }

 private:
  Ref<Toggle> friendsToggle, worldToggle, leagueToggle;
  Ref<ScrollView> list;
  Ref<Button> backBtn, topBtn;
};

}  // namespace zr
