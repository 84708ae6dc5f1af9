#pragma once

#include <optional>
#include <string>

#include "schema/types/offers.h"

namespace zr {

namespace CampaignOffers {

// What the chapter screen's reward sequence has done.
struct RewardSequenceStatus {
  bool isChapterCompleteRewardClaimed = false;
};

// Chooses the one offer that the chapter screen may show after a race's rewards: a new car when a chapter is complete,
// else the beginner pack after the race that it names, else an upgrade pack. The screen calls Init when it opens, then
// Process after the rewards, and Done when it has acted on the choice.
class ShowProcessor {
 public:
  void Init(std::optional<std::string> justFinishedRaceId);  // null when the screen wasn't opened from a race
  void Process(const RewardSequenceStatus* status);
  void Done();

  bool IsOfferExists() const { return _showOffer.has_value(); }
  schema::TOfferType OfferType() const { return _showOffer.value_or(schema::TOfferType::starter_pack); }

 private:
  bool IsActual(schema::TOfferType type, const RewardSequenceStatus* status) const;

  bool _isDone = false;
  std::optional<std::string> _justFinishedRaceId;
  std::optional<schema::TOfferType> _showOffer;
};

}  // namespace CampaignOffers

}  // namespace zr
