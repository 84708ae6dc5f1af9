/*
 * Lays the pictures out as a row of pages with a copy at either end and moves the row under a
 * fixed window. Set stores the model, builds pages and dots, then measures a page and places the
 * row, in that order, since each step reads what the one before it left. Swipes and the timer both
 * go through TurnPage, which slides the row, and TryPositionJump then brings _position back among
 * the real pages.
 */
#include "ui/widgets/controls/view_pager.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "ui/framework/loading/icon_manager.h"

namespace zr {

void UIViewPager::OnStarted() {
  SetActiveSafe(_imagePrefab, false);
  SetActiveSafe(_dotPrefab, false);
  SetSprites(_sprites);
}

void UIViewPager::SetSprites(std::vector<std::shared_ptr<Sprite>> sprites) {
  // An empty list leaves the present pages alone, whereas an empty model given to Set clears them.
  if (sprites.empty()) return;
  _sprites = std::move(sprites);
  Set({{}, _sprites, _descriptions, _turnDelay, _turnDuration, _turnEase, _dotsHolderWidth});
}

void UIViewPager::Set(ViewPagerModel model) {
  // Stored first, because SetImages reads the width of the dots panel from it.
  _model = std::move(model);
  if (_model.images.empty())
    SetImages(_model.imageIds);
  else
    SetImages(_model.images);
  _turnTween.Kill();  // it would end on a page of the old pictures
  _imageWidth = _imagePrefab->Area().Size().x;
  // Page 0 is the copy of the last picture, so the first one is at 1.
  SetPositionImmediate(1);
}

void UIViewPager::SetImages(const std::vector<std::string>& ids, std::string folder) {
  auto arrived = std::make_shared<std::vector<Icon>>();  // a late picture still needs a list to go to
  for (const std::string& id : ids)
    IconManager::GetViewPagerImageAsync(
        folder.empty() ? _imagesFolder : folder, id,
        OnIcon(this, [arrived](const Icon& icon) { arrived->push_back(icon); }));
  // Uses what has arrived by the end of the loop, so the pages follow the order of arrival, not
  // that of the ids.
  SetImages(*arrived);
}

void UIViewPager::SetImages(const std::vector<std::shared_ptr<Sprite>>& sprites) {
  const int count = std::ssize(sprites);
  // The old ones leave the layout now, although they are destroyed only at the end of the frame.
  SetActiveSafe(_images, false);
  SetActiveSafe(_dots, false);
  DestroyAndClear(_images);
  DestroyAndClear(_dots);
  if (count == 0) return;

  _images = InstantiateGroup(_imagePrefab, count + 2, _imagePrefab->Object().Parent(), true);
  // With three pictures, pages 0 to 4 take the sprites 2, 0, 1, 2, 0.
  for (int page = 0; page < PagesCount(); page++) _images[page]->sprite = sprites[(page + count - 1) % count];
  _dotsHolder->SetSize(Axis::Horizontal, _model.dotsPanelWidth);
  _dots = InstantiateGroup(_dotPrefab, count, _dotPrefab->Object().Parent(), true);
  for (int i = 0; i < count; i++) _dots[i]->SetActive(i == 0);
}

void UIViewPager::TurnPage(int direction) {
  const int next = _position + direction;
  // A single picture has three pages but one dot, so it never turns. Refusing a turn while another
  // runs lets the jump back from a copy happen first, which keeps the next step within the row.
  if (_dots.size() < 2 || next < 0 || next >= PagesCount() || _turnTween.IsRunning()) return;
  // Changed before the slide begins, because GetContentPositionX works out the goal from it: page
  // 2 at a width of 300 lies at -600.
  _position = next;
  SetDots();
  _turnTween = Tween::Run(this, _content->anchoredPosition.x, GetContentPositionX(), _model.turnDuration,
                          [this](float x) { _content->anchoredPosition.x = x; })
                   .SetEase(_model.turnEase)
                   .OnComplete([this] { TryPositionJump(); });
}

void UIViewPager::TryPositionJump() {
  // With three pictures, page 0 becomes 3 and page 4 becomes 1. The caption must wait for this,
  // since page 0 would give the index -1.
  if (_position == 0)
    SetPositionImmediate(PagesCount() - 2);
  else if (_position >= PagesCount() - 1)
    SetPositionImmediate(1);
  // A picture without a caption leaves the label's text as it was.
  if (_textDescription && _position <= std::ssize(_model.descriptions))
    _textDescription->text = _model.descriptions[_position - 1];
}

void UIViewPager::SetPositionImmediate(int position) {
  _position = position;
  _content->anchoredPosition.x = GetContentPositionX();
  SetDots();
}

void UIViewPager::SetDots() {
  // Pages count from 1 and dots from 0. On a copy the clamp keeps the dot at the near end lit
  // until the jump: with three pictures, page 4 gives 3, which becomes 2.
  for (int i = 0; i < std::ssize(_dots); i++)
    _dots[i]->SetActive(i == std::clamp<int>(_position - 1, 0, std::ssize(_dots) - 1));
}

void UIViewPager::OnFrame() {
  // The timer stands still while there are fewer than two pictures.
  if (_dots.size() < 2 || (_timer += Time::Delta()) < _model.turnDelay) return;
  _timer = 0;
  TurnPage(_autoTurnLeft ? -1 : 1);
}

void UIViewPager::OnEndDrag(PointerEvent& event) {
  constexpr float referenceDpi = 135;
  const float swipe = (event.pressPosition.x - event.position.x) * Screen::Dpi() / referenceDpi;
  // A finger that moves left gives a positive swipe and turns to the next page; one that moves
  // right goes back.
  if (std::abs(swipe) >= _minSwipeLength) TurnPage(swipe < 0 ? -1 : 1);
}

void UIViewPagerDot::Describe(FieldTable& table) {
  table.Field("image", &UIViewPagerDot::_image);
  table.Field("activeColor", &UIViewPagerDot::_activeColor);
  table.Field("inactiveColor", &UIViewPagerDot::_inactiveColor);
}
template struct Registered<UIViewPagerDot>;

void UIViewPager::Describe(FieldTable& table) {
  table.Field("sprites", &UIViewPager::_sprites);
  table.Field("descriptions", &UIViewPager::_descriptions);
  table.Field("textDescription", &UIViewPager::_textDescription, "none");
  table.Field("imagesFolder", &UIViewPager::_imagesFolder);
  table.Field("content", &UIViewPager::_content);
  table.Field("imagePrefab", &UIViewPager::_imagePrefab);
  table.Field("dotPrefab", &UIViewPager::_dotPrefab);
  table.Field("dotsHolder", &UIViewPager::_dotsHolder);
  table.Field("dotsHolderWidth", &UIViewPager::_dotsHolderWidth);
  table.Field("minSwipeLength", &UIViewPager::_minSwipeLength);
  table.Field("autoTurnLeft", &UIViewPager::_autoTurnLeft);
  table.Field("turnDelay", &UIViewPager::_turnDelay);
  table.Field("turnDuration", &UIViewPager::_turnDuration);
  table.Field("turnEase", &UIViewPager::_turnEase);
}
template struct Registered<UIViewPager>;

}  // namespace zr
