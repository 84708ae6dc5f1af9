/*
 * Shows the news page in a web view and ties that view to the screen around it. OnEnabled creates
 * the view or shows the one it kept, OnDisabled only hides it, and OnScreenActivating destroys it
 * when another screen comes up and loads it anew when its own returns. A wait popup covers the
 * loading, with _waitPopupIsOn telling whether this frame opened it. Taps on intercepted links
 * arrive in OnMessage.
 */
#include "ui/screens/inbox/news/news_frame.h"

#include <utility>

#include "foundation/localization/localization.h"
#include "foundation/saves/local_saves.h"
#include "foundation/settings/network_settings.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "server/config/remote_prefabs_manager.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/screens/inbox/news/web_view.h"

namespace zr {

template struct Registered<NewsFrame>;

// A missing date reads as the present, so the clock is read first: then such news are never due.
bool NewsFrame::IsTimeOfNews() {
  const DateTime now = UnbiasedTime::Now();
  const DateTime newsDate = RemotePrefabsManager::GetCustomSettingDate(newsDateKeySetting);
  // With news dated 10:00 and the page last shown at 9:00, this is true at 12:00. Showing the page
  // then stores 12:00, and it turns false until the date moves on.
  return now > newsDate && FromUnixTimeStampSeconds(LocalSaves::Saves().lastShownNewsTimestamp) < newsDate;
}

std::string NewsFrame::GetNewsUrl() {
  const std::string base = NetworkSettings::Instance().NewsUrl();
  if (base.empty()) {
    LogError("NewsFrame: Can't find url for news page");
    return {};
  }
  return Format("{0}/{1}/{2}/index.html", base,
                RemotePrefabsManager::GetCustomSetting(newsVersionKeySetting, Application::version),
                LocaleContainer::CurrentLang());
}

// --- showing and hiding ---

void NewsFrame::OnEnabled() {
  if (!_webView) Reload();
  LogInfo("NewsFrame: Show");
  _webView->Show();

  auto& beforeScreenActivated = ScreenController::Instance().beforeScreenActivated;
  // OnDisabled leaves the handler in place, so without this each new showing would add it once
  // more.
  beforeScreenActivated.Remove(this, &NewsFrame::OnScreenActivating);
  beforeScreenActivated.Add(this, &NewsFrame::OnScreenActivating);

  LocalSaves::Saves().lastShownNewsTimestamp = UnbiasedTime::ToUnixSeconds();
  LocalSaves::Save();
}

void NewsFrame::OnDisabled() {
  StopAllRoutines();
  if (!_webView) return;
  LogInfo("NewsFrame: Hide");
  _webView->Hide();
}

// The frame stays enabled below a popup, so it is also here that the page comes back.
void NewsFrame::OnScreenActivating(Ref<BaseScreen> screen) {
  // The frame's own wait popup is a screen too, and must not cost the page that is loading behind
  // it. Any other screen does.
  if (Object().GetInParents<BaseScreen>() == screen) {
    if (!_webView) Reload();
  } else if (_webView && !(_waitPopupIsOn && dynamic_cast<WaitPopupScreen*>(screen.Get()))) {
    LogInfo("NewsFrame: Another Screen Activating");
    OnThisScreenExit();
  }
}

void NewsFrame::OnThisScreenExit() {
  LogInfo("NewsFrame: On This Screen Exit");
  HideWaitPopup();
  TryDisposeWebView();
}

// --- the page ---

void NewsFrame::Reload() {
  LogInfo("NewsFrame: Try Reload");
  // OnScreenActivating can still arrive while the frame is disabled, and no page should be made
  // then.
  if (!IsActiveAndEnabled()) return;
  TryDisposeWebView();
  InitWebView();
}

// Plain links are intercepted only once the page is there, because the page itself may have such an address.
void NewsFrame::InitWebView() {
  LogInfo("NewsFrame: InitWebView");
  _webView = WebView::Create(*_webViewTransform);
  for (std::string_view scheme : {schemaReward, schemaOpenScreen, schemaAgeGate})
    _webView->AddUrlScheme(std::string(scheme));

  _webView->onPageStarted.Add(this, [this](const std::string& address) {
    LogInfo("NewsFrame: OnPageStarted url: {0}", address);
    ShowWaitPopup();
  });
  _webView->onPageFinished.Add(this, [this, view = _webView] {
    LogInfo("NewsFrame: OnPageFinished");
    for (std::string_view scheme : {schemaHttp, schemaHttps}) view->AddUrlScheme(std::string(scheme));
    HideWaitPopup();
  });
  _webView->onPageError.Add(this, [this] {
    LogInfo("NewsFrame: OnPageError");
    HideWaitPopup();
  });
  _webView->onShouldClose = [this] {
    LogInfo("NewsFrame: OnShouldClose");
    HideWaitPopup();
    return true;
  };
  _webView->onMessage.Add(this, &NewsFrame::OnMessage);
  // Loading comes last, so that the schemes and handlers are in place before the first event.
  LoadNewsToWebView();
}

void NewsFrame::LoadNewsToWebView() { _webView->Load(GetNewsUrl()); }

void NewsFrame::TryDisposeWebView() {
  if (!_webView) return;
  LogInfo("NewsFrame: Dispose WebView");
  _webView->Hide();
  _webView->Stop();
  // _webView is emptied before the object goes, so later checks find no view and not a dying one.
  Destroy(Ref<SceneObject>(std::exchange(_webView, {})->Object()));
}

void NewsFrame::ShowWaitPopup() {
  // The flag goes up before the popup opens, because OnScreenActivating reads it to recognise the
  // popup.
  if (std::exchange(_waitPopupIsOn, true)) return;
  WaitPopupScreen::Open(false);
  StartRoutine(HideWaitPopupLater());
}

// A page that neither finishes nor fails would otherwise keep the player behind the popup.
Routine NewsFrame::HideWaitPopupLater() {
  co_await Seconds(hideWaitPopupTimeoutInSeconds);
  HideWaitPopup();
}

void NewsFrame::HideWaitPopup() {
  // Repeated calls do nothing, and a wait popup that this frame didn't open is left alone.
  if (std::exchange(_waitPopupIsOn, false)) WaitPopupScreen::Hide();
}

void NewsFrame::Describe(FieldTable& table) {
  table.Field("webViewTransform", &NewsFrame::_webViewTransform);
}

}  // namespace zr
