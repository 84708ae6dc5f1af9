#include "ui/framework/popups/web_view_screen.h"

#include "ui/framework/rewards/ui_helper.h"

namespace zr {

template struct Registered<WebViewScreen>;

void WebViewScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("areaClose", &WebViewScreen::areaClose, "backdrop");
  table.Field("closeBtn", &WebViewScreen::closeBtn, "close");
  table.Field("titleLabel", &WebViewScreen::titleLabel, "header, title, = On the web");
  table.Field("addressLabel", &WebViewScreen::addressLabel, "text");
}

void WebViewScreen::Open(const std::string& address) {
  if (Ref<WebViewScreen> screen = SimpleScreen::Open()) screen->addressLabel->text = EscapeRichText(address);
}

void WebViewScreen::OnEnabled() {
  UIHelper::SetAction({areaClose, closeBtn}, this, [] { Close(); });
}

}  // namespace zr
