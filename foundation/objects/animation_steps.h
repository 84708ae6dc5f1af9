#pragma once

#include <any>
#include <memory>
#include <vector>

// Scripted behaviour as a chain of steps. A step is animated in every frame until it has finished, and then names the
// one that follows:
//
//   runner.Next<Sleep>({2.5f});                  // starts the chain
//   void Sleep::Animate() { ... Next<Bite>(); }  // inside a step
//   runner.Animate();                            // in every frame

namespace zr::animations {

using Options = std::vector<std::any>;

class IAnimation {
 public:
  virtual ~IAnimation() = default;

  virtual std::shared_ptr<IAnimation> NextAnimation() = 0;
  virtual bool IsFinished() const = 0;
  virtual void Init(Options options) = 0;
  virtual void Animate() = 0;

  // Makes a step of that type the following one; for the runner, the current one.
  template <class Step>
  std::shared_ptr<Step> Next(Options options = {}) {
    const auto step = std::make_shared<Step>();
    SetNext(step);
    step->Init(std::move(options));
    return step;
  }

 private:
  virtual void SetNext(std::shared_ptr<IAnimation> step) = 0;
};

// The base of steps. One that names no other follows itself.
class AnimationAbstract : public IAnimation, public std::enable_shared_from_this<AnimationAbstract> {
 public:
  std::shared_ptr<IAnimation> NextAnimation() override { return _next ? _next : shared_from_this(); }
  void Init(Options options) override { _options = std::move(options); }

  // Throws std::bad_any_cast for an option of another type.
  template <class T>
  T Get(int index) const {
    return std::any_cast<T>(_options.at(size_t(index)));
  }

 private:
  void SetNext(std::shared_ptr<IAnimation> step) override { _next = std::move(step); }

  Options _options;
  std::shared_ptr<IAnimation> _next;
};

// Runs a chain, one step at a time.
class AnimationBehavior : public IAnimation {
 public:
  std::shared_ptr<IAnimation> NextAnimation() override {
    return _current ? _current->NextAnimation() : nullptr;
  }
  bool IsFinished() const override { return _current && _current->IsFinished(); }
  void Init(Options) override {}

  void Animate() override {
    const std::shared_ptr<IAnimation> step = _current;  // It may start another chain while it runs.
    if (!step) return;
    step->Animate();
    if (IsFinished()) _current = NextAnimation();
  }

 private:
  void SetNext(std::shared_ptr<IAnimation> step) override { _current = std::move(step); }

  std::shared_ptr<IAnimation> _current;
};

}  // namespace zr::animations
