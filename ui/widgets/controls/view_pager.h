#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/animation/tween.h"
#include "platform/canvas/pointer.h"
#include "platform/canvas/text/label.h"

namespace zr {

class UIViewPagerDot : public Component {
 public:
  void SetActive(bool lit) { _image->color = lit ? _activeColor : _inactiveColor; }
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _image;
  Color _activeColor, _inactiveColor{1, 1, 1, 0.35f};
};

// What a pager is filled with. It takes the pictures if there are any, otherwise it loads them by their ids.
struct ViewPagerModel {
  std::vector<std::string> imageIds;
  std::vector<std::shared_ptr<Sprite>> images;
  std::vector<std::string> descriptions;  // captions, by picture
  float turnDelay = 4;                    // seconds between two automatic turns
  float turnDuration = 0.4f;              // seconds
  Ease turnEase = Ease::InOutQuad;
  float dotsPanelWidth = 200;  // canvas units
};

// An endless carousel of pictures that turns by a swipe or by itself, with a dot and a caption for each picture.
//
// The pictures A, B, C make the pages C, A, B, C, A. A turn past either end glides to the copy there and then jumps,
// unseen, to the real page.
class UIViewPager : public Component, public DragHandler {
 public:
  // Replaces the pages and starts at the first one, with the template's timing. An empty list changes nothing.
  void SetSprites(std::vector<std::shared_ptr<Sprite>> sprites);
  void Set(ViewPagerModel model);
  // From "ViewPager/<folder>", or the template's folder. A picture that is not in memory yet gets no page.
  void SetImages(const std::vector<std::string>& ids, std::string folder = {});
  void SetImages(const std::vector<std::shared_ptr<Sprite>>& sprites);

  void TurnPage(int direction);               // ignored while a turn is running
  int Position() const { return _position; }  // 1 is the first picture

  // The template's values, for whoever makes a model of their own.
  float MinSwipeLength() const { return _minSwipeLength; }
  float TurnDuration() const { return _turnDuration; }
  Ease TurnEase() const { return _turnEase; }
  float TurnDelay() const { return _turnDelay; }
  float DotsHolderWidth() const { return _dotsHolderWidth; }

  void OnStarted() override;
  void OnFrame() override;
  void OnBeginDrag(PointerEvent&) override {}
  void OnDrag(PointerEvent&) override { _timer = 0; }
  void OnEndDrag(PointerEvent& event) override;
  static void Describe(FieldTable& table);

 private:
  int PagesCount() const { return std::ssize(_images); }
  float GetContentPositionX() const { return -_imageWidth * _position; }
  void SetPositionImmediate(int position);
  void SetDots();
  void TryPositionJump();

  // --- settings ---
  std::vector<std::shared_ptr<Sprite>> _sprites;  // shown when it starts
  std::vector<std::string> _descriptions;
  Ref<Label> _textDescription;  // may be missing
  std::string _imagesFolder;
  Ref<AnchoredRect> _content;  // the moving row of pages
  Ref<Image> _imagePrefab;     // its width is that of a page
  Ref<UIViewPagerDot> _dotPrefab;
  Ref<AnchoredRect> _dotsHolder;
  float _dotsHolderWidth = 200;  // canvas units
  float _minSwipeLength = 50;    // pixels at 135 dpi
  bool _autoTurnLeft = false;
  float _turnDelay = 4, _turnDuration = 0.4f;  // seconds
  Ease _turnEase = Ease::InOutQuad;

  // --- state ---
  ViewPagerModel _model;
  std::vector<Ref<Image>> _images;
  std::vector<Ref<UIViewPagerDot>> _dots;
  int _position = 1;
  float _imageWidth = 0;  // canvas units
  float _timer = 0;       // seconds since the last automatic turn or drag
  Tween _turnTween;
};

}  // namespace zr
