#pragma once

#include <string>

#include "ui/tutorial/comics/comics_type.h"
#include "ui/tutorial/steps/popup_step.h"
#include "ui/tutorial/steps/tutorial_helper.h"

// The kinds of steps of the lessons in the menus.

namespace zr {

// Runs its actions and is over. Its message stands in the hint of a later step, which saves the player a tap.
class DynamicTutorialStepSilent : public DynamicTutorialStepAbstract {
 public:
  using DynamicTutorialStepAbstract::DynamicTutorialStepAbstract;

 private:
  void ActivateInternal(bool) override { Complete(true); }
};

// Ends with a tap on any of its tap zones.
class DynamicTutorialStepCatchTap : public DynamicTutorialStepWithPopup {
 public:
  using DynamicTutorialStepWithPopup::DynamicTutorialStepWithPopup;

 private:
  void OnItemShown(IDynamicTutorialUIItem& item) override;
};

class DynamicTutorialStepWaitGarageAndCatchTap : public DynamicTutorialStepCatchTap {
 public:
  using DynamicTutorialStepCatchTap::DynamicTutorialStepCatchTap;

  bool CanRun() const override {
    return DynamicTutorialHelper::IsGarageReady() && DynamicTutorialStepCatchTap::CanRun();
  }
};

// Ends when one of its finisher items reports.
class DynamicTutorialStepWaitForFinisher : public DynamicTutorialStepWithPopup {
 public:
  using DynamicTutorialStepWithPopup::DynamicTutorialStepWithPopup;

 private:
  void OnItemShown(IDynamicTutorialUIItem& item) override;
};

// A step that waits until a screen is ready, and shows the named tab if there is a name.
template <class Screen, class Step>
class DynamicTutorialStepWaitScreen : public Step {
 public:
  explicit DynamicTutorialStepWaitScreen(DynamicTutorialStepSpecification spec, std::string tabName = {})
      : Step(std::move(spec)), _screenTabName(std::move(tabName)) {}
  DynamicTutorialStepWaitScreen(std::string uid, bool isReturnStep, std::string tabName = {})
      : Step(std::move(uid), isReturnStep), _screenTabName(std::move(tabName)) {}

  bool CanRun() const override {
    return DynamicTutorialHelper::IsScreenReady<Screen>(_screenTabName) && Step::CanRun();
  }

 private:
  std::string _screenTabName;
};

template <class Screen>
using DynamicTutorialStepWaitScreenAndCatchTap =
    DynamicTutorialStepWaitScreen<Screen, DynamicTutorialStepCatchTap>;
template <class Screen>
using DynamicTutorialStepWaitScreenAndWaitForFinisher =
    DynamicTutorialStepWaitScreen<Screen, DynamicTutorialStepWaitForFinisher>;

// Ends when another screen than the wait popup and the tutorial's own comes to the top.
class DynamicTutorialStepCatchScreenChange : public DynamicTutorialStepWithPopup {
 public:
  using DynamicTutorialStepWithPopup::DynamicTutorialStepWithPopup;

 protected:
  const TypeInfo* _typeOfScreen = nullptr;  // if set, only a screen of exactly this class counts

 private:
  void ShowUI() override;
  void OnScreenStackChanged();
};

template <class Screen>
class DynamicTutorialStepCatchScreenChangeTo : public DynamicTutorialStepCatchScreenChange {
 public:
  explicit DynamicTutorialStepCatchScreenChangeTo(DynamicTutorialStepSpecification spec)
      : DynamicTutorialStepCatchScreenChange(std::move(spec)) {
    _typeOfScreen = &TypeOf<Screen>();
  }
};

// Shows a comic, and ends when the player has read it.
class DynamicTutorialStepComics : public DynamicTutorialStepAbstract {
 public:
  DynamicTutorialStepComics(DynamicTutorialStepSpecification spec, DynamicTutorialComicsType comicsType)
      : DynamicTutorialStepAbstract(std::move(spec)), _comicsType(comicsType) {}
  DynamicTutorialStepComics(std::string uid, DynamicTutorialComicsType comicsType, bool isReturnStep)
      : DynamicTutorialStepComics({std::move(uid), isReturnStep}, comicsType) {}

  bool CanRun() const override {
    return DynamicTutorialHelper::IsTopSettled() && DynamicTutorialStepAbstract::CanRun();
  }

 private:
  void ActivateInternal(bool isReturn) override;
  void CompleteInternal() override;

  DynamicTutorialComicsType _comicsType;
};

}  // namespace zr
