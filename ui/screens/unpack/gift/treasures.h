#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/core/notification.h"
#include "schema/enumerations/common.h"
#include "sound/sound_event.h"

// Hidden details on an unboxed car, which show when the player turns the camera to face them.
namespace zr {

class Label;
class ParticleSystem;

class TreasureItemBase : public Component {
 public:
  bool IsUnlocked() const { return _isUnlocked; }
  bool HasVFXOnFind() const { return _showWithVFX; }

  virtual bool CheckForUnlock(const Vec3& cameraPosition) = 0;  // true once it is found
  virtual void ForceUnlock() = 0;
  virtual Ref<SceneObject> GetViewFocusTransform() const = 0;

  static void Describe(FieldTable& table);

 protected:
  bool _isUnlocked = false;

 private:
  Color _coneColor{0, 0, 1, 1};  // for tools
  bool _showWithVFX = true;
};

// Found from within a cone around its up direction.
class TreasureItem : public TreasureItemBase {
 public:
  bool wasUnlockedFirst = false;  // of its group

  void Lock() { ActivateDecals(_isUnlocked = false); }
  void Unlock() { ActivateDecals(_isUnlocked = true); }
  void ForceUnlock() override { Unlock(); }
  void ActivateDecals(bool unlocked);
  bool CheckForUnlock(const Vec3& cameraPosition) override;
  Ref<SceneObject> GetViewFocusTransform() const override { return _viewFocusTransform; }

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  float _angelForUnlock = 15;  // degrees
  std::vector<Ref<SceneObject>> _lockedObjects, _unlockedObjects;
  Ref<SceneObject> _viewFocusTransform;

  Vec3 _normal;
  float _angelCosine = 1;
};

// Finding one of its items reveals all, and counts once.
class TreasureItemGroup : public TreasureItemBase {
 public:
  bool CheckForUnlock(const Vec3& cameraPosition) override;
  void ForceUnlock() override;
  Ref<SceneObject> GetViewFocusTransform() const override;

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<TreasureItem>> _items;
};

// The treasures of one car.
class TreasureCarItems : public Component {
 public:
  struct LabelTextPair {
    Ref<Label> label;
    std::string text;
    static void Describe(FieldTable& table);
  };

  schema::CarBaseId CarInfoName() const { return _carInfoName; }
  const std::vector<Ref<TreasureItemBase>>& Items() const { return _items; }
  const std::string& CarName() const { return _carName.text; }
  void ResetLabelsText();

  static void Describe(FieldTable& table);

 private:
  schema::CarBaseId _carInfoName = schema::CarBaseId::None;
  LabelTextPair _carName;
  std::vector<Ref<TreasureItemBase>> _items;
  std::vector<LabelTextPair> _decalsNames;
};

// Looks for the current car's treasures in every frame. A car without an entry has none.
class TreasureManager : public Component {
 public:
  bool isEnable = true;
  Notification<Ref<SceneObject> /*viewFocus*/> onUnlockItem;
  Notification<> onUnlockAllItems;

  void SetCar(schema::CarBaseId car);
  void SetRandomCar();
  Ref<TreasureCarItems> GetTreasureCarItems() const;  // may be null
  std::string CarName() const { return GetTreasureCarItems() ? GetTreasureCarItems()->CarName() : ""; }
  int TreasuresAllCount() const { return int(Items().size()); }
  int TreasuresOpenedCount() const;
  bool IsHaveTreasureItems() const { return TreasuresAllCount() > 0; }

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<TreasureItemBase>> Items() const;

  // --- settings ---
  Ref<ParticleSystem> _vfxOnUnLock, _vfxOnUnLockAll;
  Ref<SceneObject> _cameraTransform;
  std::vector<Ref<TreasureCarItems>> _cars;

  // --- state ---
  std::map<schema::CarBaseId, Ref<TreasureCarItems>> _carByCarInfoName;
  int _unlockedItemsCount = 0, _currentCarIndex = 0;
  bool _isComplete = false;
};

// Hides its object for a car with too few treasures.
class TreasureLabelActivator : public Component {
 public:
  void OnFrame() override;
  static void Describe(FieldTable& table) {
    table.Field("minItemsToActivate", &TreasureLabelActivator::_minItemsToActivate);
  }

 private:
  int _minItemsToActivate = 0;
};

// Names the sound of a car's engine starting.
class TreasureEngineStartSFX : public Component {
 public:
  static void Describe(FieldTable& table) {
    table.Field("engineStartSfx", &TreasureEngineStartSFX::_engineStartSfx);
  }

 private:
  SoundEvent _engineStartSfx;
};

}  // namespace zr
