#pragma once

#include <functional>
#include <vector>

#include "meta/global_events/roulette/roulette_prizes.h"
#include "schema/enumerations/seasonal_event_calls.h"

namespace zr::schema {
struct TDrawRouletteResponse;
}

namespace zr {

// What the seasonal tab needs of its two roulettes. One draw costs one ticket.
class IHalloweenRouletteController {
 public:
  using RouletteType = schema::TRouletteType;
  using RouletteCellTypes = zr::RouletteCell::Type;  // every currency is Currency here
  using RouletteCellRarityTypes = zr::RouletteCell::Rarity;
  struct RouletteCell : zr::RouletteCell {
    RouletteType rouletteType = {};
  };
  using OnDrawn = std::function<void(const schema::TDrawRouletteResponse&)>;

  virtual ~IHalloweenRouletteController() = default;

  virtual std::vector<RouletteCell> GetRouletteCells(RouletteType type) const = 0;
  // A single draw of the pumpkin roulette takes the free attempt if there is one. The reply's profile is applied
  // before either callback.
  virtual void Draw(RouletteType type, schema::TDrawAttemptType attempt, OnDrawn onSuccess,
                    std::function<void()> onFail) const = 0;
  virtual bool HasFreeAttempt() const = 0;
  virtual int GetMaxAttemptsCount(RouletteType type) const = 0;  // draws within which the best prize comes
  virtual int GetCurrentBestAttemptsCount(RouletteType type) const = 0;
  virtual int MultiDrawCount() const = 0;
  virtual bool IsEnoughTickets(RouletteType type, bool multi) const = 0;  // without the free attempt
};

// The pumpkin and the ghost roulette of the seasonal event. It only reads the configuration and the profile.
class HalloweenRouletteController : public IHalloweenRouletteController {
 public:
  static RoulettePrizes Prizes(RouletteType type);  // valid until the configuration is replaced

  std::vector<RouletteCell> GetRouletteCells(RouletteType type) const override;
  void Draw(RouletteType type, schema::TDrawAttemptType attempt, OnDrawn onSuccess,
            std::function<void()> onFail) const override;
  bool HasFreeAttempt() const override;
  int GetMaxAttemptsCount(RouletteType type) const override;
  int GetCurrentBestAttemptsCount(RouletteType type) const override;
  int MultiDrawCount() const override;
  bool IsEnoughTickets(RouletteType type, bool multi) const override;
};

}  // namespace zr
