#pragma once

#include <utility>

#include "server/profile/profile.h"

namespace zr {

// Something won that is collected once.
class IPrize {
 public:
  virtual ~IPrize() = default;

  bool Collected() const { return _collected; }
  void CollectImmediately() {
    if (_collected) return;
    OnCollectImmediately();
    _collected = true;
  }
  void CollectPrize() {
    CollectImmediately();
    OnCollectPrize();
  }

 protected:
  virtual void OnCollectImmediately() {}
  virtual void OnCollectPrize() {}

 private:
  bool _collected = false;
};

template <class T>
class Prize : public IPrize {
 public:
  explicit Prize(T won) : data(std::move(won)) {}

  const T data;
};

// Adds its amount to the cash that is shown; the server has granted the real one.
class PrizeCash : public Prize<int> {
 public:
  PrizeCash(schema::TCashType type, int amount) : Prize(amount), _type(type) {}

 private:
  void OnCollectPrize() override {
    if (data > _collectedValue)
      Profile::ChangeFictiveCash(_type, data - std::exchange(_collectedValue, data));
  }

  schema::TCashType _type;
  int _collectedValue = 0;
};

struct PrizeGears : PrizeCash {
  explicit PrizeGears(int amount) : PrizeCash(schema::TCashType::Gear, amount) {}
};

using PrizeLootBox = Prize<std::string>;  // by the box's id

}  // namespace zr
