#pragma once

#include "platform/core/json.h"

namespace zr {

// The fields that nearly every event begins with: the player's collector progress, balances, cars, screen,
// configuration and payments.
Json CommonEventFields();

// Single groups of them, for events that take no others.
void FillFreeAndPaidBalances(Json& event);
void FillCarData(Json& event, bool withTierCounts);

}  // namespace zr
