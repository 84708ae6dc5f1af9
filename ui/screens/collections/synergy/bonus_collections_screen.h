#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/animation/tween.h"
#include "schema/enumerations/common.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class OwnedCar;
class UISynergyPanel;

// A car of a synergy collection, grey unless the player owns it. A tap leads to its upgrades.
class BonusCollectionCarItem : public Component {
 public:
  void Repaint(schema::CarModel model);
  void DrawCar(std::shared_ptr<OwnedCar> car, bool isGray);
  void SetGrayscale(bool isGray);
  void SetupGrayscale();
  void OnPress();
  bool HaveCar() const { return _haveCar; }

  void OnEnabled() override;

  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<Button> _btn;
  Ref<Label> _carNameLabel, _carTierLabel, _levelLabel, _carRankLabel;
  std::vector<Ref<Image>> _carClassIcons;
  Ref<Image> _carTierBack, _carIcon;
  Ref<Image> _carRankIcon, _elStick;  // may be missing; they stay as the layout has them
  Ref<SceneObject> _levelUpArrows;
  std::shared_ptr<Shader> _shader;             // null: the usual grey one
  std::shared_ptr<Material> _defaultMaterial;  // layouts may set it; the grey material also draws in colour
  Vec4 _softness;                              // of the edges: top, bottom, left, right
  std::vector<Ref<Image>> _allImages;
  std::vector<Ref<Label>> _allLables;

  // --- state ---
  std::optional<UIGrayscaleController> _grayscale;
  std::shared_ptr<OwnedCar> _car;
  bool _haveCar = false;
};

// One synergy collection: its cars, and the next stage with its effect. Collecting a stage needs no server call; it is
// kept in the profile's client half.
class BonusCollectionsItem : public Component {
 public:
  void Repaint(std::string collectionId);
  void Clear();
  bool HaveCars() const;
  int LevelDelta() const { return _levelDelta; }  // from 0 on the next stage can be collected
  void OnCollect();
  Routine SetButtonActiveWithDelay(bool active);

  void OnEnabled() override;

  static void Describe(FieldTable& table);

 private:
  void RepaintEffect(int stage);

  // --- settings ---
  Ref<BonusCollectionCarItem> _carPrototype;
  Ref<Label> _collectionNameLabel, _collectionStageLabel, _synergyDescriptionLabel;
  Ref<Label> _collectionStageAddLabel;  // may be missing; it stays as the layout has it
  Ref<Image> _bonusIcon, _collectionProgress;
  Ref<Button> _collectBtn;
  Ref<Label> _collectionProgressCountLabel, _collectionProgressMaxCountLabel;
  Ref<UISynergyPanel> _synergyPanel;
  std::string _stageText = "Stage";

  // --- state ---
  std::vector<Ref<BonusCollectionCarItem>> _carItems;
  std::string _collectionId;
  int _levelDelta = -1;
};

// The synergy collections side by side: those of which the player has cars, and one more as an outlook.
class BonusCollectionsScreen : public SimpleScreen<BonusCollectionsScreen> {
 public:
  void Repaint();
  void Clear();
  void MoveToFirstCollection();
  bool HaveCollectionToCollect() const { return _haveCollectionToCollect; }  // on the first card

  void OnShow() override { Repaint(); }

  static void Describe(FieldTable& table);

 private:
  Ref<BonusCollectionsItem> _itemPrototype;
  Ref<AnchoredRect> _contentHolder;
  Ref<SceneObject> _layout;  // may be missing; it arranges the cards by itself

  std::vector<Ref<BonusCollectionsItem>> _items;
  bool _haveCollectionToCollect = false;
};

}  // namespace zr
