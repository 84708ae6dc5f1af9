#pragma once

#include <memory>
#include <string>
#include <vector>

#include "meta/tutorial/blocks/tutorial_ui_items.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/pointer.h"
#include "platform/core/notification.h"

// The items that any layout can carry for the steps of the lessons.

namespace zr {

class DynamicTutorialUILayerController;
class Label;

// The steps that an item serves. An item that names none serves those of the nearest item or popup element on its object
// or above it, so that a shared piece such as ui/tutorial/pointer needs no tags of its own.
class DynamicTutorialStepTags {
 public:
  using References = std::vector<DynamicTutorialStepReference>;

  virtual ~DynamicTutorialStepTags() = default;

 protected:
  const References& StepsFor(const SceneObject& object) const;

  References _steps;
};

class DynamicTutorialUITaggedItem : public DynamicTutorialUIItemAbstract, public DynamicTutorialStepTags {
 public:
  const References& Steps() const override { return StepsFor(Object()); }
  void Initialize() override {}
  void SetDesiredState() override { SetActive(true); }
  void SetInitialState() override { SetActive(false); }
  static void Describe(FieldTable& table);
};

// An invisible area that swallows presses while its step runs, and lets them through otherwise.
class DynamicTutorialUIBlockZoneItem : public EmptyGraphic,
                                       public IDynamicTutorialUIItem,
                                       public DynamicTutorialStepTags,
                                       public PointerDownHandler,
                                       public PointerUpHandler {
 public:
  const References& Steps() const { return StepsFor(Object()); }
  void SetActive(bool state) { raycastTarget = state; }
  void SetDesiredState() override { SetActive(true); }
  void SetInitialState() override { SetActive(false); }
  std::string ToString() const;

  void OnCreated() override;
  void OnDestroyed() override;
  void OnPointerDown(PointerEvent&) override {}
  void OnPointerUp(PointerEvent&) override {}
  static void Describe(FieldTable& table);
};

// Tells its step of a tap. Inside a control, the click that follows the release goes on to that control.
class DynamicTutorialUITapZoneItem : public DynamicTutorialUIBlockZoneItem {
 public:
  Notification<> onTap;

  void OnEnabled() override;
  void OnPointerUp(PointerEvent& event) override;
  static void Describe(FieldTable& table);

 private:
  Routine GoOnByItself();

  float _readingTime = 0;  // real seconds after it appears, when its step goes on without a tap; 0: never
};

// Lets a lesson change the label on its object.
class DynamicTutorialUITextItem : public DynamicTutorialUITaggedItem {
 public:
  const std::string& Text();
  void SetText(std::string text);
  void SetActive(bool) override {}

 private:
  Label& GetLabel();

  Ref<Label> _text;
};

// Shows or hides an object for its step, and afterwards leaves it as it was at first.
class DynamicTutorialUIComponentItem : public DynamicTutorialUITaggedItem {
 public:
  void Initialize() override { _initialState = Target().IsActive(); }
  void SetActive(bool state) override { Target().SetActive(state); }
  void SetDesiredState() override { SetActive(_desiredState); }
  void SetInitialState() override { SetActive(_initialState); }
  static void Describe(FieldTable& table);

 private:
  SceneObject& Target() const { return _targetGO ? *_targetGO : Object(); }

  Ref<SceneObject> _targetGO;  // none: the item's own object
  bool _desiredState = false;
  bool _initialState = false;
};

// Shows a copy of an object for its step. The copy is made when it is first needed.
class DynamicTutorialUIInstantiateItem : public DynamicTutorialUITaggedItem {
 public:
  void SetActive(bool state) override { SetItem(state); }
  static void Describe(FieldTable& table);

 protected:
  virtual Ref<SceneObject> ItemPrototypeParent() const { return Object(); }
  void SetItem(bool state);  // shows nothing without a prototype or a parent

  Ref<SceneObject> _itemPrototype, _itemInstance;
};

// Reports that the player has done what its step waits for.
class DynamicTutorialUIFinisherItem : public DynamicTutorialUITaggedItem {
 public:
  Notification<> onFinish;

 protected:
  void InvokeOnFinish() { onFinish.SafetyInvoke(); }
};

// Lifts its object above the tutorial's popup, or to an exact sorting order.
class DynamicTutorialUILayerItem : public DynamicTutorialUITaggedItem {
 public:
  DynamicTutorialUILayerItem();
  ~DynamicTutorialUILayerItem() override;

  void Initialize() override;
  void SetActive(bool state) override;
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  bool _onTopOfTutorialPopup = true;
  int _exactLayer = -1;
  std::unique_ptr<DynamicTutorialUILayerController> _layerController;
};

}  // namespace zr
