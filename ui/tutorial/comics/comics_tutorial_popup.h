#pragma once

#include <string_view>

#include "ui/tutorial/comics/comics_tutorial_view.h"

namespace zr {

struct ComicsTutorialViewModelHelper {
  static void InitModel(ComicsTutorialViewModel& model) { model.pageNumber = 1; }
  static void UpdateModel(ComicsTutorialViewModel& model, DynamicTutorialComicsType comicsType,
                          bool isTutorialStep, float delayShowTutorialFingerSeconds,
                          float delayButtonOkAnimateSeconds, float durationButtonOkAnimateSeconds);
  static void UpdatePageNumber(ComicsTutorialViewModel& model, int page) { model.pageNumber = page; }
};

// Explains a feature in a few comic pages. Reading a comic to its end for the first time earns a reward. As a step of a
// lesson it can only be left with OK on its last page; opened by a comics button it can be closed at any time.
class ComicsTutorialPopup : public SimpleScreen<ComicsTutorialPopup> {
 public:
  using ComicsType = DynamicTutorialComicsType;

  static constexpr std::string_view OneTimeRewardPrefix = "tutorial_comics_";

  static Ref<ComicsTutorialPopup> Show(ComicsType comicsType) { return Show(comicsType, false, {}); }
  static Ref<ComicsTutorialPopup> ShowAsTutorialStep(ComicsType comicsType,
                                                     std::function<void()> onComplete) {
    return Show(comicsType, true, std::move(onComplete));
  }
  // `onComplete` runs once, when the player has left the comic and collected its reward.
  static Ref<ComicsTutorialPopup> Show(ComicsType comicsType, bool isTutorialStep,
                                       std::function<void()> onComplete);
  static void Show() = delete;  // there is nothing to show without a comic
  static void Open() = delete;

  ComicsTutorialViewModel& ViewModel() { return _model; }
  IScreenEntityViewModel* GetViewModel() override { return &_model; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnShow() override { UpdateView(); }
  Routine RepaintAsync() override;
  void HandleBackPressed(std::function<void()> onComplete) override;
  static void Describe(FieldTable& table);

 private:
  void UpdateView();
  void OnClickLeft(int pageShown) { TurnTo(pageShown - 1); }
  void OnClickRight(int pageShown) { TurnTo(pageShown + 1); }
  void OnClickOk() { TryAddOneTimeRewardAndExit(); }
  void OnClickClose() { Exit(); }
  void TurnTo(int page);
  void TryAddOneTimeRewardAndExit();
  void Exit();
  void RunOnComplete();

  // --- settings ---
  Ref<ComicsTutorialView> _view;
  float _delayShowTutorialFingerSeconds = 1.5f;
  float _delayButtonOkAnimateSeconds = 0.6f, _durationButtonOkAnimateSeconds = 0.3f;

  // --- state ---
  ComicsTutorialViewModel _model;
  ComicsType _comicsType = ComicsType::None;
  bool _isTutorialStep = false;
  std::function<void()> _onComplete;
};

}  // namespace zr
