#pragma once

#include <string>

#include "sound/sound_event.h"

// Sounds that follow what a control of the interface shows. All of them play on the shared sound object.
namespace zr {

class Image;
class Label;
class ScrollView;

// Sounds while the filled image beside it keeps changing.
class SoundEventUIBar : public Component {
 public:
  static constexpr double minDeltaTime = 0.1;  // seconds; changes that are further apart are no movement

  SoundEvent soundEvent{"menu_bar_fill"};

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnGeometryChanged();

  Ref<Image> _image;
  double _lastTime = -minDeltaTime;  // game time of the last change
};

// Sounds while the scroll view beside it moves. A recycling list scrolls by that view too.
class SoundEventUIScrollRect : public Component {
 public:
  SoundEvent soundEvent{"menu_scroll_loop"};

  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override { soundEvent.Stop(); }
  static void Describe(FieldTable& table);

 private:
  Ref<ScrollView> _scrollRect;
};

// Plays when the text of the label beside it changes, or when the first number in it rises or falls.
class SoundEventUIText : public Component {
 public:
  enum class TypeEvent { OnChange, OnDigitalUp, OnDigitalDown };

  TypeEvent eventUI = TypeEvent::OnChange;
  SoundEvent soundEvent;

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnGeometryChanged();

  Ref<Label> _label;
  std::string _lastText;
};

}  // namespace zr
