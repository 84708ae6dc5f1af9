/*
 * Shows a page's address as text, or a page whose text ships with the game. The start of the
 * address decides which, and both buttons close the screen.
 */
#include "ui/framework/popups/web_view_screen.h"

#include "foundation/localization/localization.h"
#include "ui/framework/rewards/ui_helper.h"

namespace zr {

template struct Registered<WebViewScreen>;

void WebViewScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("areaClose", &WebViewScreen::areaClose).Field("closeBtn", &WebViewScreen::closeBtn);
  table.Field("titleLabel", &WebViewScreen::titleLabel).Field("pageLabel", &WebViewScreen::pageLabel);
}

void WebViewScreen::Open(std::string_view address) {
  const Ref<WebViewScreen> screen = SimpleScreen::Open();
  if (!screen) return;
  if (address.starts_with(shippedText)) {
    const std::string title(address.substr(shippedText.size()));
    screen->titleLabel->text = EscapeRichText(Localize(title));
    screen->pageLabel->text = EscapeRichText(Localize(title + " text"));
  } else {
    screen->titleLabel->text = Localize("On the web");
    // Escaped, so that characters of the address aren't read as markup.
    screen->pageLabel->text = EscapeRichText(address);
  }
}

void WebViewScreen::OnEnabled() {
  UIHelper::SetAction({areaClose, closeBtn}, this, [] { Close(); });
}

}  // namespace zr
