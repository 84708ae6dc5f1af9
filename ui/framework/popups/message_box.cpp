/*
 * Shows a notice and tells the caller when it has closed. Open fills the single box through Paint,
 * opens the screen and then swaps the listeners. Each button present does the same thing, Close,
 * and OnHide passes the listeners on to run a frame later. A choice between answers therefore
 * can't be read from the callback.
 */
#include "ui/framework/popups/message_box.h"

#include <utility>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"

namespace zr {

template struct Registered<MessageBox>;

void MessageBox::Desc::Describe(FieldTable& table) {
  table.Field("title", &Desc::title);
  table.Field("message", &Desc::message);
  table.Field("buttonLabel", &Desc::buttonLabel);
  table.Field("buttonStyle", &Desc::buttonStyle);
}

void MessageBox::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("areaCloseBtn", &MessageBox::areaCloseBtn, "backdrop");
  table.Field("closeBtn", &MessageBox::closeBtn, "close");
  table.Field("titleRoot", &MessageBox::titleRoot, "header, heading");
  table.Field("titleLabel", &MessageBox::titleLabel, "in titleRoot, title");
  table.Field("descLabel", &MessageBox::descLabel, "text");
  table.Field("okBtn_pink", &MessageBox::okBtn_pink, "footer, accent");
  table.Field("buttonLabel1", &MessageBox::buttonLabel1, "of okBtn_pink");
  table.Field("okBtn_blue", &MessageBox::okBtn_blue, "footer");
  table.Field("buttonLabel2", &MessageBox::buttonLabel2, "of okBtn_blue");
}

void MessageBox::Open(const Desc& desc, std::function<void()> onClose) {
  Ref<MessageBox> box = ScreenController::Instance().GetScreen<MessageBox>();
  // Without a box nothing opens, and the callback is dropped uncalled.
  if (!box) return;
  box->Paint(desc);
  // Qualified, because the overloads of Open in this class hide the inherited one.
  SimpleScreen::Open();
  // Cleared even when no callback is given, so that the previous notice's listener doesn't answer
  // for this one.
  box->onClose.RemoveAll();
  if (onClose) box->onClose.AddForever(std::move(onClose));
}

void MessageBox::Paint(const Desc& desc) {
  // An empty title hides the whole heading, not just its text.
  SetActiveSafe(titleRoot, !desc.title.empty());
  titleLabel->text = Localize(desc.title);
  descLabel->text = Localize(desc.message);
  SetActiveSafe(okBtn_blue, desc.buttonStyle == ButtonStyle::Blue);
  SetActiveSafe(okBtn_pink, desc.buttonStyle == ButtonStyle::Pink);
  // Both buttons get the text, though only the one of the chosen style is shown.
  buttonLabel1->text = buttonLabel2->text = Localize(desc.buttonLabel);
}

void MessageBox::OnEnabled() {
  for (const Ref<Button>& button : {closeBtn, areaCloseBtn, okBtn_blue, okBtn_pink})
    if (button) button->onClick.Add(this, [] { Close(); });
}

// Removes what OnEnabled added, or a reopened box would call Close several times for one tap.
void MessageBox::OnDisabled() {
  for (const Ref<Button>& button : {closeBtn, areaCloseBtn, okBtn_blue, okBtn_pink})
    if (button) button->onClick.RemoveAll();
}

void MessageBox::OnHide() {
  // Taken out now: the box may open again before the frame is over.
  if (onClose.IsEmpty()) return;
  // The lambda owns the listeners, so it needs nothing from the box when the frame has passed.
  CoroutineStarter::InvokeAfterFrames(1,
                                      [listeners = std::exchange(onClose, {})] { listeners.SafetyInvoke(); });
}

}  // namespace zr
