#pragma once

#include <string>
#include <string_view>

#include "schema/containers.h"
#include "services/outside.h"

namespace zr {

// The service that tells through which link the game was installed or opened. It calls back on the main thread.
class AttributionSdk {
 public:
  using Values = schema::Map<std::string, std::string>;

  // Conversion and attribution data are JSON texts.
  class Receiver {
   public:
    virtual ~Receiver() = default;
    virtual void OnConversionDataSuccess(const std::string& data) = 0;
    virtual void OnConversionDataFail(const std::string& error) = 0;
    virtual void OnAppOpenAttribution(const std::string& data) = 0;
    virtual void OnAppOpenAttributionFailure(const std::string& error) = 0;
    virtual void OnInviteLinkGenerated(const std::string& link) = 0;
    virtual void OnInviteLinkGeneratedFailure(const std::string& error) = 0;
    virtual void OnOpenStoreLinkGenerated(const std::string& link) = 0;
  };

  class Local;
  virtual ~AttributionSdk() = default;
  virtual void SetCustomerUserId(const std::string& id) = 0;
  virtual void SetIsDebug(bool isDebug) = 0;
  virtual void SetCollectHardwareIds(bool collect) = 0;
  virtual void Start(const std::string& devKey, std::string_view appId, Ref<Receiver> receiver) = 0;
  virtual void SendEvent(std::string_view name, const Values& values) = 0;
  virtual std::string InstallId() const = 0;
};

// Attribution is not available: there is no install id, and the conversion data fail.
class AttributionSdk::Local : public AttributionSdk {
 public:
  void SetCustomerUserId(const std::string&) override {}
  void SetIsDebug(bool) override {}
  void SetCollectHardwareIds(bool) override {}
  void Start(const std::string&, std::string_view, Ref<Receiver> receiver) override {
    receiver->OnConversionDataFail("Attribution is not available");
  }
  void SendEvent(std::string_view, const Values&) override {}
  std::string InstallId() const override { return {}; }
};

}  // namespace zr
