#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/scene/object.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// A widget that all screens share. It moves to whichever screen is on top and wants it.
class IWidget {
 public:
  virtual ~IWidget() = default;
  virtual const IWidgetSettings& GetSettingsFor(const BaseScreen& screen) const = 0;
  virtual void Setup(Ref<BaseScreen> screen) = 0;  // none hides it
  virtual Ref<SceneObject> WidgetObject() = 0;
};

// What the back key asks: the top-info bar.
class IBackAction {
 public:
  virtual ~IBackAction() = default;
  virtual void Back() = 0;
};

// A shared widget with parts that the screen's settings switch on: most need no more than a table.
class SharedWidget : public Component, public IWidget {
 public:
  struct Part {
    bool wanted;
    Ref<SceneObject> object;
  };
  void Setup(Ref<BaseScreen> screen) override { Setup(screen, false); }
  // Forced, it moves also to a screen that wants nothing of it, and stays hidden there.
  virtual void Setup(Ref<BaseScreen> screen, bool force);
  Ref<SceneObject> WidgetObject() override { return Object(); }

 protected:
  virtual std::vector<Part> Parts(const BaseScreen& screen) const = 0;
  // None: the whole widget follows IsVisible of its settings.
  virtual bool HasParts() const { return true; }
  // Puts the widget above the screen's content, keeping its place in it.
  void AttachTo(BaseScreen& screen);
};

// The shared widgets of a scene. They follow the screen stack: after every change each goes to the new top and shows
// what that screen's settings ask for. A popup takes only those that it wants; the others stay with the screen below.
class WidgetCollection : public Component, public IInitializable {
 public:
  static void Describe(FieldTable& table);

  Ref<Component> topInfo, carParameters, carSkins, emotions, hudTopInfo, raceTime, radar, traps,
      radarFixedArrows, navigation, campaignInfo, synergyPopup, abilityPopup;

  void Init() override {}
  void LateInit() override;

  // topInfo, carParameters, carSkins, emotions, hudTopInfo, raceTime, traps, radarFixedArrows, navigation, campaignInfo,
  // synergyPopup, abilityPopup, as far as the scene has them.
  std::vector<Ref<Component>> AllWidgets() const;
  IBackAction* BackAction();  // found below the top-info widget; none when there is none

  void Hide() { SetupWidgets({}); }
  void SetupWidgets(Ref<BaseScreen> screen);
  // Hidden, to the collection: the widgets outlive the screens that show them.
  void TakeBackFrom(SceneObject& screen);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnStackChanged();
};

}  // namespace zr
