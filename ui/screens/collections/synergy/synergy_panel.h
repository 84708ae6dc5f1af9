#pragma once

#include <string>
#include <vector>

#include "foundation/settings/interface_settings.h"
#include "platform/canvas/text/label.h"
#include "ui/framework/screens/base_screen.h"

// How far the player has raised each of the three synergy effects: as a strip, and in detail. The items of both stand
// in the order of SynergyType. An effect that the player doesn't have is drawn in the default colour.

namespace zr {

class Button;

SynergySettings::Data SynergySettingsOf(schema::SynergyType type);  // an empty entry when it has none

class UISynergyPanelItem : public Component {
 public:
  void Repaint(schema::SynergyType type, float value, const Color& defaultColor);

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<Image>> _icons;
  Ref<SceneObject> _enabledHolder, _disabledHolder;
  std::vector<Ref<Label>> _labels;
};

class UISynergyPanel : public Component {
 public:
  void Repaint();
  Routine RepaintWithDelay();  // after a frame, when its screen is on top
  static void OpenDetails();
  static void ShowCollections();

  void OnEnabled() override { StartRoutine(RepaintWithDelay()); }

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<UISynergyPanelItem>> _items;
  Ref<Button> _btn;
  Ref<Label> _btnLabel;
  std::string _btnGetMoreText = "Get more", _btnDetailsText = "Details";
  std::string _btnShowText;  // layouts may set it; the button has only the two texts above
  Color _defaultColor;
  Ref<SceneObject> _notification;
};

class UISynergyDetailsItem : public Component {
 public:
  void Repaint(schema::SynergyType type, float value, const Color& defaultColor);
  static std::string SetValue(const std::string& caption, float value, const SynergySettings::Data& settings);

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _icon;
  Ref<Label> _level, _name, _description, _currentValue, _nextValue;
  std::string _currentValueTxt = "Current value:", _boonusValueTxt = "Next level bonus:";
};

class BonusDetailsScreen : public SimpleScreen<BonusDetailsScreen> {
 public:
  static void Pop() { Close(); }

  void OnShow() override;

  static void Describe(FieldTable& table);

 private:
  Ref<Button> _closeBtn, _areaBtn;
  Color _defaultColor;
  std::vector<Ref<UISynergyDetailsItem>> _synergyItems;
};

}  // namespace zr
