#pragma once

#include <optional>

#include "platform/canvas/pointer.h"
#include "platform/canvas/rectangle.h"
#include "platform/core/notification.h"

namespace zr {

class Scrollbar;

// A window onto content that is larger than itself. The content can be dragged and flung, and springs back at its ends.
// Runs on real time.
class ScrollView : public Component,
                   public PointerDownHandler,
                   public DragHandler,
                   public PointerScrollHandler {
 public:
  enum class Movement { Unrestricted, Elastic, Clamped };

  static void Describe(FieldTable& table);

  Ref<AnchoredRect> content;
  Ref<AnchoredRect> viewport;  // null: the own rectangle
  bool horizontal = false;
  bool vertical = true;
  Movement movement = Movement::Elastic;
  float elasticity = 0.1f;  // seconds of the spring
  bool inertia = true;
  float deceleration = 0.135f;  // share of the speed that is left after a second
  float wheelStep = 60;         // canvas units; more in a large view
  Ref<Scrollbar> horizontalBar, verticalBar;

  Vec2 velocity;                      // canvas units a second
  Notification<Vec2> onValueChanged;  // the normalised position; raised when the content has moved

  Vec2 NormalizedPosition() const;  // (0, 0) shows the left and lower ends
  void SetNormalizedPosition(Vec2 position);
  void SetNormalizedPosition(Axis axis, float position);
  AnchoredRect& Viewport() const;

  void OnPointerDown(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnPointerScroll(PointerEvent& event) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  Rect ContentArea() const;
  Vec2 Excess(Vec2 shift) const;  // how far the content leaves an end uncovered
  void ShowBars();
  void FollowVerticalBar(float value);
  void FollowHorizontalBar(float value);

  std::optional<int> _dragger;  // the finger that drags; another may come by way of a view inside this one
  bool _settled = false;        // the content has been put where it begins
  Vec2 _dragStart, _contentStart, _last;
  bool _showingBars = false;
};

}  // namespace zr
