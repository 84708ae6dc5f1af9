#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "schema/enumerations/groups.h"

namespace zr {

class Call;

// A group of friends who enter league races together.
struct Party {
  static constexpr size_t places = 4;

  struct Member {
    std::string account;
    schema::TGroupPlayerReadyState state = schema::TGroupPlayerReadyState::league_screen;
    // Unix seconds. The connection was lost, and the place is kept until then; 0 while online.
    int32_t awaitedUntil = 0;
    // Was ready when all were, so he is on his way into that race, or back from a search without one. For the next he has to
    // say anew that he is ready.
    bool isCalled = false;

    bool IsAway() const { return awaitedUntil != 0; }
    bool IsReady() const { return state != StateWithoutReady(); }
    schema::TGroupPlayerReadyState StateWithoutReady() const {
      using enum schema::TGroupPlayerReadyState;
      return state == league_screen_ready   ? league_screen
             : state == result_screen_ready ? result_screen
                                            : state;
    }
    void ChangeState(schema::TGroupPlayerReadyState newState) {
      state = newState;
      isCalled &= IsReady();
    }
  };

  std::string id;
  std::string version;  // of the race servers that its members can play on
  std::string leader;
  int32_t slot = 0;  // of the league race that it has chosen
  std::vector<Member> members;

  bool IsFull() const { return members.size() >= places; }
  bool MaySearch() const { return std::ranges::all_of(members, &Member::isCalled); }
  // Once all are ready for the same race.
  void CallMembers() {
    const bool isReady = members.size() > 1 && std::ranges::all_of(members, &Member::IsReady);
    if (isReady && std::ranges::none_of(members, &Member::isCalled))
      for (Member& member : members) member.isCalled = true;
  }
  bool Has(const std::string& account) const {
    return std::ranges::count(members, account, &Member::account) > 0;
  }
  Member& Find(const std::string& account) {  // who is in it
    return *std::ranges::find(members, account, &Member::account);
  }
};

// All parties. They live in the server's memory (see Call::Memory). A member whose connection is lost keeps his place for
// half a minute, but isn't ready.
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

  std::vector<std::shared_ptr<Party>> all;  // the copies that calls edit share those that they don't change
  std::vector<Waiting> waiting;

  const Party* Of(const std::string& account) const {
    const auto party = std::ranges::find_if(all, [&](const auto& party) { return party->Has(account); });
    return party != all.end() ? party->get() : nullptr;
  }
  // To be changed. It keeps its address from then on.
  Party* EditOf(const std::string& account) {
    const auto party = std::ranges::find_if(all, [&](const auto& party) { return party->Has(account); });
    if (party == all.end()) return nullptr;
    if (party->use_count() > 1) *party = std::make_shared<Party>(**party);
    return party->get();
  }
};

void LeaveParty(Call& call, const std::string& account);  // tells the others; does nothing without one

}  // namespace zr
