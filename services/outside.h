#pragma once

#include <memory>

#include "platform/core/world_state.h"

namespace zr {

// The connection to one outside service. `Sdk` is our own small interface to it. Its nested class Local is the
// implementation that ships: it works on this machine alone, or says that the service is not available. A build for a
// store, or a test, installs another one before the wrappers start.
//
//   Outside<ShareSheet>::Get().ShareText(tag);
template <class Sdk>
class Outside {
 public:
  static Sdk& Get() {
    const std::unique_ptr<Sdk>& sdk = WorldState<Outside>()._sdk;
    return sdk ? *sdk : Install<typename Sdk::Local>();
  }

  template <class Implementation>
  static Implementation& Install() {
    std::unique_ptr<Sdk>& sdk = WorldState<Outside>()._sdk;
    sdk = std::make_unique<Implementation>();
    return static_cast<Implementation&>(*sdk);
  }

 private:
  std::unique_ptr<Sdk> _sdk;
};

}  // namespace zr
