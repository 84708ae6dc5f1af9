#pragma once

#include <optional>
#include <string>

#include "foundation/startup/singletons.h"
#include "platform/core/promise.h"

namespace zr {

// Opens the offer wall, or the garage's placement after an offer. It connects at the first use. What the player earns
// there comes from the game server as mail.
class OfferWallService : public SingletonDontdestroy<OfferWallService> {
 public:
  // True when the wall was shown, false when it was dismissed before that; rejected when any step fails.
  Promise<bool> OpenOfferWall();
  // Waits until the offer screen has closed. A failure shows nothing.
  Routine WaitAndTryOpenOffer();
  static std::string OfferWallId();

  void Init() override;

 private:
  Promise<> Connect();
  Promise<> SetUserId();
  Promise<> ConnectInternal();
  Promise<std::string> CreatePlacement(const std::string& name);
  Promise<bool> ShowOfferWallInternal(const std::string& placement);
  Routine SendUserId();
  Routine PassPrivacyPolicy();

  // These two are kept after a success, so that later calls go straight on, and dropped after a failure.
  std::optional<Promise<>> _setUserIdPromise, _connectionPromise;
  std::optional<Promise<std::string>> _offerWallPromise;  // the content request that is under way
  Promise<bool> _showOfferPromise;
};

}  // namespace zr
