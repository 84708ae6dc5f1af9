#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "schema/types/enumerations.h"

namespace zr {

// A group of friends who enter league races together.
struct Party {
  static constexpr size_t places = 4;

  struct Member {
    std::string account;
    schema::TGroupPlayerReadyState state = schema::TGroupPlayerReadyState::league_screen;
  };

  std::string id;
  std::string version;  // of the race servers that its members can play on
  std::string leader;
  int32_t slot = 0;  // of the league race that it has chosen
  std::vector<Member> members;

  bool IsFull() const { return members.size() >= places; }
};

// All parties. They live in the server's memory (see Call::Memory), and only players who are online are in one.
struct Parties {
  // An invitation by a party's leader, or a request to be let in. Either waits for the other side's answer.
  struct Approach {
    std::string party, account;
    bool isInvitation;
    bool operator==(const Approach&) const = default;
  };
  struct Waiting {
    Approach approach;
    int32_t expiresAt;  // Unix seconds
  };

  std::vector<Party> all;
  std::vector<Waiting> waiting;

  const Party* Of(const std::string& account) const {
    for (const Party& party : all)
      for (const Party::Member& member : party.members)
        if (member.account == account) return &party;
    return nullptr;
  }
  Party* Of(const std::string& account) { return const_cast<Party*>(std::as_const(*this).Of(account)); }
};

}  // namespace zr
