#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/controls/button.h"

namespace zr {

class Label;
class Sprite;

// A choice from a list that folds out. Opening it copies `item` below `list` once for each option; the
// original stays the first child there. Setting the value by code raises its notification, too.
class Dropdown : public Selectable, public PointerClickHandler {
 public:
  struct Option {
    std::string text;
    std::shared_ptr<Sprite> sprite;
    bool isPrompt = false;  // stands for no choice: the caption shows it, the open list doesn't
    static void Describe(FieldTable& table);
  };

  static void Describe(FieldTable& table);

  std::vector<Option> options;
  Ref<Label> caption;     // shows the chosen option
  Ref<SceneObject> list;  // shown while it is open
  Ref<SceneObject> item;  // carries a Toggle, and a label below it
  Notification<int> onValueChanged;
  Notification<> onDismissed;  // a press beside the open list has closed it

  int Value() const { return _value; }
  void SetValue(int value);  // clamped to the options; raises the notification when it changes
  void SetValueSilently(int value);
  void SetOptions(std::vector<Option> value);
  bool IsOpen() const;
  void Open();
  void Close();
  static bool CloseOpenOne();  // for the back key; false when none is open

  void OnCreated() override;
  void OnFrame() override;  // a press beside the open list closes it
  void OnDisabled() override;
  void OnPointerClick(PointerEvent& event) override;

 private:
  int _value = 0;
  std::vector<Ref<SceneObject>> _items;
};

}  // namespace zr
