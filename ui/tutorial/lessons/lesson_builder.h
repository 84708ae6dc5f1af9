#pragma once

#include <functional>
#include <memory>
#include <string>

#include "meta/tutorial/blocks/tutorial_initializer.h"
#include "ui/tutorial/steps/screen_steps.h"

namespace zr {

// Describes one block, step by step:
//
//   LessonBuilder lesson(DynamicTutorialBlockType::Leagues);
//   lesson.AddReturnStep<DynamicTutorialStepCatchTap>("leagues_intro", {.canRun = &LeaguesAreNew});
//   return lesson.Finish(&OnComplete);
//
// A step's uid is the key of its hint in the tutorial's popup, of its items in the screens and of its saved progress.
class LessonBuilder {
 public:
  using Behaviour = DynamicTutorialStepSpecification::BehaviourSpecification;
  using Description = std::shared_ptr<BlockInitializationDescription>;

  explicit LessonBuilder(DynamicTutorialBlockType type) : _type(type) {}

  // The remaining arguments are those of the step's constructor after the first.
  template <class Step, class... Arguments>
  Step& Add(std::string uid, Behaviour behaviour = {}, Arguments... arguments) {
    return Append<Step>({std::move(uid), false, std::move(behaviour)}, arguments...);
  }
  template <class Step, class... Arguments>
  Step& AddReturnStep(std::string uid, Behaviour behaviour = {}, Arguments... arguments) {
    return Append<Step>({std::move(uid), true, std::move(behaviour)}, arguments...);
  }

  // The actions of the block's steps may keep this reference.
  BlockInitializationDescription& Block() const { return *_description; }
  // An action for every frame of a step, which completes that step once the condition holds.
  Behaviour::Action CompleteWhen(std::string uid, Behaviour::Condition condition) const {
    return [&block = Block(), step = DynamicTutorialStepSpecification{std::move(uid)},
            condition = std::move(condition)] {
      if (condition()) step.CompleteStep(block, true);
    };
  }

  // `onComplete` also runs after a failure or a skip.
  template <class Kind = DynamicTutorialBlockLinearWithRestart>
  Description Finish(std::function<void()> onComplete = {}) {
    _description->block = std::make_unique<Kind>(_type, _description->Steps(), false);
    _description->block->SetOnComplete(std::move(onComplete));
    return _description;
  }

 private:
  template <class Step, class... Arguments>
  Step& Append(DynamicTutorialStepSpecification spec, Arguments... arguments) {
    const auto step = std::make_shared<Step>(std::move(spec), arguments...);
    _description->AddStep(step);
    return *step;
  }

  DynamicTutorialBlockType _type;
  Description _description = std::make_shared<BlockInitializationDescription>();
};

}  // namespace zr
