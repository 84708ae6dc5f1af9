#pragma once

#include <vector>

#include "platform/canvas/pointer.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

class LootboxPlatform;

// Turns the ring of platforms. It coasts after a swipe and then snaps to the nearest platform, which becomes the
// selected one. Platform i stands in front at the rotation of minus i steps. Angles are degrees.
class LootboxPlatformCarousel : public Component {
 public:
  static Ref<LootboxPlatformCarousel> Instance();  // null while the garage doesn't show the ring

  Notification<int> onSelectedPlatformChanged;  // also when the same one is selected again
  Notification<> onStartRotating;

  std::vector<Ref<LootboxPlatform>> platforms;  // in the order of the slots
  float rotation = 0;
  bool isHeld = false;  // by a finger, which it follows without snapping

  bool IsRotating() const { return _isRotating; }  // from the start of a coast until a platform is selected
  int SelectedPlatformIdx() const { return _selectedPlatformIdx; }
  void SetSelectedPlatformIdx(int index);
  void SelectPlatform(int index, bool animated);
  void SetSpeed(float swipeSpeed);  // screen widths a second
  void Reset();                     // ends a coast or a snap
  void Snap();

  static void DestroyBoxAt(int index);  // does nothing while the ring isn't shown

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Coast();
  void TurnTowards(float angle);

  // --- settings ---
  Ref<SceneObject> _pivot;
  float _radius = 3;
  float _snapingSpeed = 8, _decelerationSpeed = 5;  // shares a second
  float _speedCoef = 25, _snapOnSpeed = 8;

  // --- state ---
  int _selectedPlatformIdx = 0;
  float _step = 0, _wantedRotation = 0, _speed = 0;
  bool _snap = false, _isRotating = false;
};

// The touch surface of the slots screen: swipes turn the ring, and taps find platforms.
class LootboxPlatformRotator : public Component, public DragHandler, public PointerClickHandler {
 public:
  Notification<int> onBoxClicked;

  void OnStarted() override;
  void OnDisabled() override;  // a drag under way gets no end then
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnPointerClick(PointerEvent& event) override;
  static void Describe(FieldTable& table) { table.Field("dragSpeed", &LootboxPlatformRotator::_dragSpeed); }

 private:
  float _dragSpeed = 220;  // degrees for a whole screen width

  bool _isDrag = false;
  double _dragStartTime = 0;
  float _screenCoef = 1;
};

}  // namespace zr
