#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "ui/screens/inbox/news/web_page.h"

namespace zr {

class Button;
class Image;
class Label;

class WebArticleView : public Component {
 public:
  void Repaint(const WebArticle& article, std::function<void()> onLink);

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _picture;
  Ref<Label> _heading, _text, _linkLabel;
  Ref<Button> _link;
};

// Draws a page of articles on the game's own canvas, over the whole of its parent. It reads pages that ship with the game
// ("content://news/...") and has no way to fetch any other: those end as errors.
class WebView : public Component {
 public:
  Notification<const std::string&> onPageStarted;  // with the address
  Notification<> onPageFinished, onPageError;
  Notification<const WebAddress&> onMessage;  // a link of an intercepted scheme was tapped
  std::function<bool()> onShouldClose;  // the page wants to close itself, which it may unless this says no

  static Ref<WebView> Create(SceneObject& frame);

  void AddUrlScheme(std::string scheme) { _interceptedSchemes.insert(std::move(scheme)); }
  void Load(std::string address);  // in a later frame, and only while it is shown
  void Stop() { _pendingAddress.reset(); }
  void Show() { Object().SetActive(true); }
  void Hide() { Object().SetActive(false); }

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void FollowLink(const std::string& link);

  // --- settings ---
  Ref<WebArticleView> _articlePrototype;
  Ref<SceneObject> _errorPage;

  // --- state ---
  std::set<std::string> _interceptedSchemes;
  std::optional<std::string> _pendingAddress;
  std::vector<Ref<WebArticleView>> _articles;
};

}  // namespace zr
