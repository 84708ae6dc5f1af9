/*
 * Declares the drop rate screen and its two views, a scrolling list and a page of cars. The views
 * hold widgets and paint the model handed to them, while the screen owns both models and decides
 * which view is active. Init has to run before the close buttons work, and the screen calls it at
 * the start of a repaint.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "schema/enumerations/lootboxes.h"
#include "ui/framework/lists/ui_pool.h"
#include "ui/screens/boxes/info/drop_rate_view_models.h"

namespace zr {

class Button;
class FormatLabel;
class Image;
class Label;
class ScrollView;

class DropItemView : public Component {
 public:
  void Repaint(const DropRateScreenViewModel::DropItemViewModel& row);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _iconLabel, _descLabel;
  Ref<FormatLabel> _countLabel, _percentLabel;
};

class DropRateScreenView : public Component {
 public:
  enum class ScrollDefault { None = -1, Top = 0, Botton = 1 };

  void Init(const std::function<void()>& onClose);
  void Repaint(const DropRateScreenViewModel& model);
  void SetTopOrBottomScroll(ScrollDefault position);
  void ScrollToTop() { SetTopOrBottomScroll(ScrollDefault::Top); }
  void ScrollToBottom() { SetTopOrBottomScroll(ScrollDefault::Botton); }

  static void Describe(FieldTable& table);

 private:
  // Applied at the start of a repaint, so by default the list jumps back to the top whenever it is
  // painted.
  ScrollDefault _scrollDefaultPosition = ScrollDefault::Top;
  Ref<ScrollView> _scrollRect;
  // Serves as the pattern for pooled rows, and its parent is where they are placed.
  Ref<DropItemView> _itemPrefab;
  std::vector<Ref<Button>> _close;
  Ref<Label> _titleLabel;

  UIPool<DropItemView> _items;
};

class DropRateVehicleView : public Component {
 public:
  void Init(const std::function<void()>& onClose);
  void Repaint(const DropRateVehicleViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _titleLabel;
  std::vector<Ref<Button>> _close;
  Ref<FormatLabel> _promoCars, _duplicates, _dropByTier, _featuredDrop, _newVehicleDrop, _guaranteedDrop,
      _guaranteedDrop10;
  // The index is the tier, starting at 0.
  std::vector<Ref<FormatLabel>> _allCarsByTier;
};

// Tells what a box can drop and how likely that is: a list for supplies, a page for cars.
class DropRateScreen : public SimpleScreen<DropRateScreen> {
 public:
  static void Open(const std::string& lootboxId);

  // For a vehicle box this gives the box's name once RepaintAsync has stored it in
  // _vehicleBoxTitle.
  std::string GetTitle() const;

  IScreenEntityViewModel* GetViewModel() override;
  Routine RepaintAsync() override;
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<DropRateScreenView> _view;
  Ref<DropRateVehicleView> _viewVehicle;
  std::string _supplyBoxTitle = "Drop rates", _vehicleBoxTitle;  // text keys
  std::vector<Ref<Image>> _boxPictures;
  Ref<SceneObject> _partsNote;  // for boxes that hold car parts

  // --- state ---
  DropRateScreenViewModel _model;
  // Filled in RepaintAsync; GetViewModel fills and returns the list's model alone.
  DropRateVehicleViewModel _viewVehicleModel;
  std::string _lootboxId;
  schema::LootboxType _lootboxType = {};
};

}  // namespace zr
