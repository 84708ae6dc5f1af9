/*
 * Connects the tutorial's interfaces to their implementations. It resolves the manager interface
 * to the TutorialManager instance and installs services in the provider. Each SetService overload
 * is picked by the service's type and passes its argument on to InstallService.
 */
#include "meta/tutorial/blocks/tutorial_services.h"

#include "meta/tutorial/tutorial_manager.h"
#include "platform/core/log.h"

namespace zr {
namespace {

template <class Service>
void InstallService(std::unique_ptr<Service>& place, std::unique_ptr<Service> service,
                    std::string_view kind) {
  if (place) LogWarning("overriding {0} service", kind);
  // The old service is destroyed here, so pointers taken from the provider earlier must not be
  // used any more.
  place = std::move(service);
}

}  // namespace

IDynamicTutorialManager& IDynamicTutorialManager::Get() { return *TutorialManager::Instance(); }

void DynamicTutorialServiceProvider::SetService(std::unique_ptr<IDynamicTutorialSaveService> service) {
  InstallService(_saveService, std::move(service), "save");
}

void DynamicTutorialServiceProvider::SetService(
    std::unique_ptr<IDynamicTutorialRemoteSettingsService> service) {
  InstallService(_remoteSettingsService, std::move(service), "remote settings");
}

void DynamicTutorialServiceProvider::SetService(std::unique_ptr<IDynamicTutorialAnalyticsService> service) {
  InstallService(_analyticsService, std::move(service), "analytics");
}

void DynamicTutorialServiceProvider::SetService(std::unique_ptr<IDynamicTutorialUIItemService> service) {
  InstallService(_uiItemService, std::move(service), "ui item");
}

}  // namespace zr
