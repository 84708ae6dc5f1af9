#pragma once

#include <string>
#include <string_view>

#include "platform/scene/object.h"

namespace zr {

class BaseScreen;
class WebView;
struct WebAddress;

// Shows the news page of the server type, news version and language, and acts on its links:
//
//   reward://ID?url=ADDRESS            grants a one-time reward and opens the address
//   open-screen://ROW[?name=value]     opens a screen of the manifest
//   agegate://?url=ADDRESS             opens the address behind the parents' gate
//   http://... and https://...         open in the device's browser
class NewsFrame : public Component {
 public:
  static constexpr std::string_view newsVersionKeySetting = "NewsVersion", newsDateKeySetting = "NewsDate";
  static constexpr std::string_view schemaReward = "reward", schemaOpenScreen = "open-screen",
                                    schemaHttp = "http", schemaHttps = "https", schemaAgeGate = "agegate";
  static constexpr float hideWaitPopupTimeoutInSeconds = 3;

  static bool IsTimeOfNews();  // the news have appeared since the player was last shown the page
  static std::string GetNewsUrl();
  static std::string FixLink(std::string link);  // puts back a colon that "http" has lost

  void Reload();
  void OnMessage(const WebAddress& message);  // news_links.cpp

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void InitWebView();
  void LoadNewsToWebView();
  void TryDisposeWebView();
  void ShowWaitPopup();
  Routine HideWaitPopupLater();
  void HideWaitPopup();
  void OnScreenActivating(Ref<BaseScreen> screen);
  void OnThisScreenExit();

  // --- news_links.cpp ---
  static void ProcessRewardUrl(const WebAddress& message);
  static void TryGiveOneReward(const std::string& id);
  static void ProcessOpenScreenUrl(const WebAddress& message);
  void ProcessAgeGateUrl(const WebAddress& message);

  // --- settings ---
  Ref<SceneObject> _webViewTransform;  // the page covers it

  // --- state ---
  Ref<WebView> _webView;
  bool _waitPopupIsOn = false;  // this frame has opened it
};

}  // namespace zr
