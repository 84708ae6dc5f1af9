#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/animation/tween.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/tutorial/comics/comics_type.h"

namespace zr {

class Button;
class CanvasGroup;
class Label;

struct ComicsTutorialViewModel : ScreenViewModel {
  DynamicTutorialComicsType comicsType = DynamicTutorialComicsType::None;
  int pageNumber = 1;  // counted from 1
  bool isTutorialStep = false;
  float delayShowTutorialFingerSeconds = 0, delayButtonOkAnimateSeconds = 0,
        durationButtonOkAnimateSeconds = 0;
};

// One page of a comic.
class ComicsTutorialStatePageView : public Component {
 public:
  const std::string& DescriptionText() const { return _descriptionText; }
  static void Describe(FieldTable& table);

 private:
  std::string _descriptionText;
};

// One comic. Its pages are the page views among its children.
class ComicsTutorialStateView : public Component {
 public:
  const std::string& TitleText() const { return _titleText; }
  const std::vector<Ref<ComicsTutorialStatePageView>>& Pages() const { return _pages; }

  void Init();
  int Show(int page);  // returns the nearest page that exists, or 0 without any

  static void Describe(FieldTable& table);

 private:
  std::string _titleText;
  std::vector<Ref<ComicsTutorialStatePageView>> _pages;
  bool _isInitialized = false;
};

// Shows one page of one comic, with its caption and the buttons to leaf and to leave. As a step of a lesson it only leafs
// forwards, a finger invites to that, and OK fades in on the last page.
class ComicsTutorialView : public Component {
 public:
  using Model = ComicsTutorialViewModel;
  using OnLeaf = std::function<void(int pageShown)>;

  struct StateInfo {
    DynamicTutorialComicsType type = DynamicTutorialComicsType::None;
    Ref<ComicsTutorialStateView> stateView;

    static void Describe(FieldTable& table);
  };

  void Init(const OnLeaf& onClickLeft, const OnLeaf& onClickRight, const std::function<void()>& onClickOk,
            const std::function<void()>& onClickClose);
  void Repaint(const Model& model);
  void RepaintBtnClose(const Model& model);
  void RepaintState(const Model& model);
  void ResetView() { ResetBtnOkAnimate(); }

  static void Describe(FieldTable& table);

 private:
  void HideAllStatView();
  const StateInfo* GetStateInfo(DynamicTutorialComicsType type) const;
  void RepaintTitle(Ref<ComicsTutorialStateView> comic);
  void RepaintDescription(Ref<ComicsTutorialStateView> comic);
  void RepaintLeaflet(const Model& model, int pageCount);
  void RepaintBtnOk(const Model& model, int pageCount);
  void CompleteBtnOkAnimate() { SetBtnOkShown(true); }
  void ResetBtnOkAnimate() { SetBtnOkShown(false); }
  void SetBtnOkShown(bool isShown);

  // --- settings ---
  Ref<Label> _labelTitle, _labelDescription, _labelPageCounter;
  Ref<Button> _btnLeftArrow, _btnRightArrow, _btnOk, _btnClose, _btnFade;
  Ref<CanvasGroup> _btnOkCanvasGroup;
  Ref<SceneObject> _tutorialFinger;
  std::vector<StateInfo> _allStateInfo;
  std::string _pageCounterFormatText = "{0} / {1}";  // the page and the number of pages

  // --- state ---
  int _actualPageNumber = 0;  // 0: none
  Routine _delayShowTutorialFingerCoroutine;
  Tween _btnOkAnimateTween;
  bool _isButtonOkAnimated = false;  // it has appeared, or is about to
};

}  // namespace zr
