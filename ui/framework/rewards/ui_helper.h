#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/ease.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/controls/scroll_view.h"

namespace zr {

struct CenterOnOptions {
  Ref<AnchoredRect> startItem;  // shown first, if given
  bool isHorizontal = false;
  Vec2 shift;           // canvas units
  float anchor = 0.5f;  // share of the view at which the item stands
  std::function<void()> onComplete;
  float delay = 0.1f, duration = 0.5f;  // seconds
  Ease ease = Ease::InOutQuad;
  int skipFrames = 3;  // until layouts have settled
  bool clampToContent = true;
};

struct UIHelper {
  // The only thing that the button does from now on.
  static void SetAction(Ref<Button> button, const Living* owner, std::function<void()> action);
  static void SetAction(const std::vector<Ref<Button>>& buttons, const Living* owner,
                        const std::function<void()>& action);

  // Glides until the item stands in the middle of the view. For the caller to run.
  static Routine CenterOn(Ref<ScrollView> scroll, Ref<AnchoredRect> item, CenterOnOptions options);
  // Where the content has to stand for it.
  static Vec2 GetScrollCenterPosition(Ref<AnchoredRect> item, Ref<ScrollView> scroll, float anchor,
                                      bool isHorizontal, Vec2 shift, bool clampToContent = true);
};

// Opens the links of the label on the same object.
class UILink : public Component, public PointerClickHandler {
 public:
  static void Describe(FieldTable&) {}
  void OnCreated() override;
  void OnPointerClick(PointerEvent& event) override;

  // http, https and the game's own pages only: texts may come from other players and from servers.
  static void OpenWebView(std::string_view address);
};

// A label for developers, which never shows.
class UIIP : public Component {
 public:
  static void Describe(FieldTable&) {}
  void OnCreated() override { Object().SetActive(false); }
  void OnFrame() override { Object().SetActive(false); }
};

}  // namespace zr
