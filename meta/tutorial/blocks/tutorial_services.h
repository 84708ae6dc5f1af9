#pragma once

#include <memory>

#include "meta/tutorial/blocks/tutorial_analytics.h"
#include "meta/tutorial/blocks/tutorial_remote_settings.h"
#include "meta/tutorial/blocks/tutorial_save_service.h"
#include "meta/tutorial/blocks/tutorial_ui_items.h"

namespace zr {

// What blocks, steps and UI items see of the tutorial's manager.
class IDynamicTutorialManager {
 public:
  static IDynamicTutorialManager& Get();  // throws while there is no manager
  virtual ~IDynamicTutorialManager() = default;

  virtual IDynamicTutorialUIItemService& UIItemService() const = 0;
  virtual IDynamicTutorialSaveService& SaveService() const = 0;
  virtual IDynamicTutorialRemoteSettingsService& RemoteSettingsService() const = 0;
  virtual IDynamicTutorialAnalyticsService& AnalyticsService() const = 0;
  virtual DynamicTutorialBlockType CurrentBlockType() const = 0;  // None between lessons
};

// Holds one service of each kind, or none at first. A newer one replaces the older, with a warning.
class DynamicTutorialServiceProvider {
 public:
  void SetService(std::unique_ptr<IDynamicTutorialSaveService> service);
  void SetService(std::unique_ptr<IDynamicTutorialRemoteSettingsService> service);
  void SetService(std::unique_ptr<IDynamicTutorialAnalyticsService> service);
  void SetService(std::unique_ptr<IDynamicTutorialUIItemService> service);

  IDynamicTutorialSaveService* SaveService() const { return _saveService.get(); }
  IDynamicTutorialRemoteSettingsService* RemoteSettingsService() const {
    return _remoteSettingsService.get();
  }
  IDynamicTutorialAnalyticsService* AnalyticsService() const { return _analyticsService.get(); }
  IDynamicTutorialUIItemService* UIItemService() const { return _uiItemService.get(); }

  void DropRemoteSettingsService() {
    _remoteSettingsService = nullptr;
  }  // when its configuration is outdated

 private:
  std::unique_ptr<IDynamicTutorialSaveService> _saveService;
  std::unique_ptr<IDynamicTutorialRemoteSettingsService> _remoteSettingsService;
  std::unique_ptr<IDynamicTutorialAnalyticsService> _analyticsService;
  std::unique_ptr<IDynamicTutorialUIItemService> _uiItemService;
};

}  // namespace zr
