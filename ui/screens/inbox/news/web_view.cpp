/*
 * Shows a page of articles and passes the taps on their links to the owner. Load only notes an
 * address; OnFrame later reads the file, replaces the old article views with copies of the
 * prototype and reports success or failure. A tapped link comes back through FollowLink, which
 * closes the view, hands the address to onMessage or notes the next page, so that the cycle starts
 * again.
 */
#include "ui/screens/inbox/news/web_view.h"

#include <utility>

#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<WebArticleView>;
template struct Registered<WebView>;

void WebArticleView::Repaint(const WebArticle& article, std::function<void()> onLink) {
  ShowIcon(_picture, article.picture.empty() ? nullptr : Resources::Load<Sprite>(article.picture));
  _heading->text = EscapeRichText(article.heading);
  _text->text = EscapeRichText(article.text);
  _linkLabel->text = EscapeRichText(article.linkText);
  // An article without an address shows no button, whatever its link text says.
  SetActiveSafe(_link, !article.linkAddress.empty());
  UIHelper::SetAction(_link, this, std::move(onLink));
}

void WebArticleView::Describe(FieldTable& table) {
  using Self = WebArticleView;
  table.Field("picture", &Self::_picture).Field("heading", &Self::_heading).Field("text", &Self::_text);
  table.Field("link", &Self::_link).Field("linkLabel", &Self::_linkLabel);
}

Ref<WebView> WebView::Create(SceneObject& frame) {
  return Copy(Resources::LoadTemplate<WebView>("ui/inbox/web_view"), frame);
}

void WebView::Load(std::string address) { _pendingAddress = std::move(address); }

void WebView::OnFrame() {
  // The address is taken out before the listeners run, so a Load from one of them stays pending
  // for the next frame.
  const std::optional<std::string> pending = std::exchange(_pendingAddress, std::nullopt);
  if (!pending) return;
  onPageStarted.SafetyInvoke(*pending);

  const WebAddress address = WebAddress::Parse(*pending);
  // An address of another scheme or with ".." in its path is never read and ends on the error
  // page, like a missing file.
  const bool isShipped = address.scheme == "content" && address.path.find("..") == std::string::npos;
  const std::optional<std::string> html = isShipped ? Resources::ReadFile(address.path) : std::nullopt;
  DestroyAndClear(_articles);
  for (const WebArticle& article : WebArticle::ParsePage(html.value_or(""))) {
    const Ref<WebArticleView> view =
        _articles.emplace_back(Copy(_articlePrototype, _articlePrototype->Object().Parent()));
    SetActiveSafe(view, true);
    // The link is captured by value because the parsed articles are gone once the loop ends.
    view->Repaint(article, [this, link = article.linkAddress] { FollowLink(link); });
  }
  SetActiveSafe(_errorPage, !html);
  (html ? onPageFinished : onPageError).SafetyInvoke();
}

void WebView::FollowLink(const std::string& link) {
  const WebAddress address = WebAddress::Parse(link);
  if (link == "javascript:window.close()") {
    if (!onShouldClose || onShouldClose()) Destroy(Ref<SceneObject>(Object()));
  } else if (_interceptedSchemes.contains(address.scheme)) {
    onMessage.SafetyInvoke(address);
  } else if (address.scheme == "content") {
    Load(link);
  }
}

void WebView::Describe(FieldTable& table) {
  table.Field("articlePrototype", &WebView::_articlePrototype).Field("errorPage", &WebView::_errorPage);
}

}  // namespace zr
