#pragma once

#include <cstdint>

// Tickets refill with time, so the profile stores their amount at one moment. Handlers use Grant and Charge.

namespace zr {

class Player;

int64_t TicketsOf(const Player& player);  // the whole ones
int MaxTicketsOf(const Player& player);   // up to which they refill; rewards may go beyond it
void ChangeTickets(Player& player, int64_t change);
void WriteTicketCurve(Player& player);  // which the client reads the amount from

}  // namespace zr
