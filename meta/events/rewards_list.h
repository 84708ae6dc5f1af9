#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace zr {

// Reward items summed by id, for the event and collection screens, with the total of the Gear currency among them.
class RewardsList {
 public:
  struct RewardPack {
    std::string rewardId;
    int count = 0;
    bool operator==(const RewardPack&) const = default;
  };

  // With `countOnlyVaziruru` everything but Gear is left out.
  RewardsList(const std::vector<std::string>& rewards, bool countOnlyVaziruru);

  // In the order of first appearance.
  const std::vector<RewardPack>& Data() const { return _internalRewards; }
  int TotalVaziruru() const { return _totalVaziruru; }

  // The currency itself, or a cash pack of it.
  static bool RewardIsGear(std::string_view rewardId);
  static bool RewardIsCoin(std::string_view rewardId);

 private:
  std::vector<RewardPack> _internalRewards;
  int _totalVaziruru = 0;
};

}  // namespace zr
