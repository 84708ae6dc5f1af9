#pragma once

#include <string>
#include <string_view>

#include "foundation/startup/singletons.h"
#include "services/attribution/attribution_sdk.h"

namespace zr {

class AttributionDeepLinking;

// Starts the install-attribution service, sends it the game's few attribution events, and hands the data of the link
// that opened the game to the deep-link handler. It is made once the player's age is known.
class AttributionService : public SingletonDontdestroy<AttributionService>, public AttributionSdk::Receiver {
 public:
  std::string devKey;
  bool isDebug = false;
  bool emulateDeepLink = false;  // in debug mode, feeds a test link at the start

  static void TrackRichEvent(std::string_view name, const AttributionSdk::Values& values = {});
  static bool IsInited() { return Instance() && Instance()->_inited; }
  Ref<AttributionDeepLinking> DeepLinking() const { return _deepLinking; }
  static bool IsSafeStoreLink(std::string_view link);

  void OnCreated() override;
  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  void OnConversionDataSuccess(const std::string& data) override;
  void OnConversionDataFail(const std::string& error) override;
  void OnAppOpenAttribution(const std::string& data) override { OnConversionDataSuccess(data); }
  void OnAppOpenAttributionFailure(const std::string& error) override { OnConversionDataFail(error); }
  void OnInviteLinkGenerated(const std::string& link) override;
  void OnInviteLinkGeneratedFailure(const std::string& error) override { OnConversionDataFail(error); }
  void OnOpenStoreLinkGenerated(const std::string& link) override;

  Ref<AttributionDeepLinking> _deepLinking;
  bool _inited = false;
};

// Sends "AgeGateCompleted" for an adult. It exists from the start, because the age gate comes before the service.
class AgeGateAttribution : public Component {
 public:
  void OnCreated() override;

 private:
  void OnSetAge();
  Routine SendWhenReady();

  Routine _send;
};

}  // namespace zr
