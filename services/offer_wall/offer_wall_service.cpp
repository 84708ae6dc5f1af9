/*
 * Turns the offer wall SDK's notifications into promises that can be chained. Opening runs through
 * four steps: the user id, the connection, the content request and the show. Each step stores a
 * promise in a member and calls the SDK, and the handlers added in Init settle that member later
 * or still inside the call. Init must therefore run before a wall is opened, or the steps would
 * wait without an end.
 */
#include "services/offer_wall/offer_wall_service.h"

#include "foundation/settings/network_settings.h"
#include "platform/core/log.h"
#include "server/profile/profile.h"
#include "services/ads/ads_consent_service.h"
#include "services/ads/ads_manager.h"
#include "services/offer_wall/offer_wall_sdk.h"
#include "services/upward/screen_facts.h"

namespace zr {

namespace {

OfferWallSdk& WallSdk() { return Outside<OfferWallSdk>::Get(); }

// The promise is dropped first, so that its handlers can try again.
template <class T>
void RejectAndDrop(std::optional<Promise<T>>& promise, const std::string& error) {
  // The exchange empties the member before Reject runs. A second failure then finds nothing to
  // reject and does nothing.
  if (const auto dropped = std::exchange(promise, {})) dropped->Reject(std::runtime_error(error));
}

}  // namespace

void OfferWallService::Init() {
  SingletonDontdestroy::Init();
  OfferWallSdk& sdk = WallSdk();
  sdk.EnableDebugMode();
  // The connection promise is not resolved here but at the end of PassPrivacyPolicy, so no content
  // is requested before the policy is set.
  sdk.onConnectSuccess.Add(this, [this] { StartRoutine(PassPrivacyPolicy()); });
  // A lost connection also ends a content request that is under way, as its answer can't be
  // counted on any more. The user id stays registered.
  sdk.onConnectFailure.Add(this, [this] {
    const std::string error = "The offer wall service has disconnected";
    RejectAndDrop(_connectionPromise, error);
    RejectAndDrop(_offerWallPromise, error);
  });
  sdk.onUserIdSuccess.Add(this, [this] {
    if (_setUserIdPromise) _setUserIdPromise->Resolve();
  });
  sdk.onUserIdFailure.Add(this,
                          [this](const std::string& error) { RejectAndDrop(_setUserIdPromise, error); });
  // Taken out before it is resolved, so that a handler can request content again. A success that
  // nobody waits for is ignored.
  sdk.onRequestSuccess.Add(this, [this](const std::string& placement) {
    if (const auto request = std::exchange(_offerWallPromise, {})) request->Resolve(placement);
  });
  sdk.onRequestFailure.Add(this,
                           [this](const std::string& error) { RejectAndDrop(_offerWallPromise, error); });
  sdk.onContentShown.Add(this, [this] { _showOfferPromise.Resolve(true); });
  sdk.onContentDismissed.Add(this, [this] { _showOfferPromise.Resolve(false); });
}

std::string OfferWallService::OfferWallId() {
  // Any server type other than "prod" gets the test placement.
  return NetworkSettings::Instance().GetServerType() == "prod" ? "OfferWall_Prod" : "OfferWall_Test";
}

Promise<bool> OfferWallService::OpenOfferWall() {
  return Connect()
      .Then(this, [this] { return CreatePlacement(OfferWallId()); })
      .Then(this, [this](const std::string& placement) { return ShowOfferWallInternal(placement); });
}

Routine OfferWallService::WaitAndTryOpenOffer() {
  // The loop body runs first, so at least one frame passes before the screen is looked at.
  do co_await NextFrame();
  while (Upward<ScreenFacts>::Get().IsOfferScreenTop());
  // Shows the content directly, so no caller learns the outcome. The SDK's notifications still
  // reach _showOfferPromise.
  Connect()
      .Then(this, [this] { return CreatePlacement("Garage"); })
      .Then([](const std::string& placement) { WallSdk().ShowContent(placement); })
      .Catch([](const std::exception& error) { LogInfo("OfferWallService: {0}", error.what()); });
}

Promise<> OfferWallService::Connect() {
  return SetUserId().Then(this, [this] { return ConnectInternal(); });
}

// Each of the next three holds a copy of its promise, because a failure inside the call drops the member.
Promise<> OfferWallService::SetUserId() {
  if (_setUserIdPromise) return *_setUserIdPromise;
  const Promise<> registered = _setUserIdPromise.emplace();
  StartRoutine(SendUserId());
  return registered;
}

Promise<> OfferWallService::ConnectInternal() {
  // After a failure the member is empty, so the next call connects anew.
  if (_connectionPromise) return *_connectionPromise;
  // With Local, Connect fails inside the call: the handler empties _connectionPromise, and the
  // caller still gets the rejected promise through this copy.
  const Promise<> connected = _connectionPromise.emplace();
  if (WallSdk().IsConnected())
    connected.Resolve();
  else
    WallSdk().Connect();
  return connected;
}

Promise<std::string> OfferWallService::CreatePlacement(const std::string& name) {
  // While a request is under way, callers share it. The placement to show is the one that the
  // promise gives.
  if (_offerWallPromise) return *_offerWallPromise;
  const Promise<std::string> requested = _offerWallPromise.emplace();
  WallSdk().RequestContent(name);
  return requested;
}

Promise<bool> OfferWallService::ShowOfferWallInternal(const std::string& placement) {
  // A settled promise can't report a second show. The garage's placement may also have settled it.
  if (_showOfferPromise.IsSettled())
    _showOfferPromise = {};  // callers that are still waiting share the next outcome
  const Promise<bool> shown = _showOfferPromise;
  WallSdk().ShowContent(placement);
  return shown;
}

Routine OfferWallService::SendUserId() {
  while (!Profile::Instance()) co_await NextFrame();
  WallSdk().SetUserId(Profile::Instance()->profile.playerTag);
}

Routine OfferWallService::PassPrivacyPolicy() {
  while (!Profile::Instance() || !AdsManager::Instance()) co_await NextFrame();
  WallSdk().SetPrivacyPolicy({.userConsent = AdsConsentService::HasAdTrackConsent() ? "1" : "0",
                              .belowConsentAge = AdsConsentService::IsAgeRestrictedUser(),
                              .usPrivacy = AdsConsentService::USPrivacyString()});
  // A failure may have dropped the promise while the routine was waiting for the profile and the
  // ads manager.
  if (_connectionPromise) _connectionPromise->Resolve();
}

template struct Registered<OfferWallService>;

}  // namespace zr
