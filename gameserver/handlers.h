#pragma once

#include <string>
#include <string_view>

#include "gameserver/player.h"
#include "schema/records.h"
#include "schema/types/calls.h"
#include "schema/types/rpc.h"

namespace zr {

// Turns a request's body into the reply's.
using Handler = std::string (*)(Player& player, std::string_view body);

Handler FindHandler(schema::TRpcMethod method);  // none for what the server doesn't answer
bool AddHandler(schema::TRpcMethod method, Handler handler);

// Each call is answered by one function in the file of its feature:
//
//   void SetName(Player& player, const TSetPlayerNameRequest& request, TSetPlayerNameResponse& reply) {...}
//   const bool nameCalls[] = {Answer<TRpcMethod::set_name, SetName>()};
template <schema::TRpcMethod method,
          void (*answer)(Player&, const typename schema::RecordsOf<method>::Request&,
                         typename schema::RecordsOf<method>::Response&)>
bool Answer() {
  return AddHandler(method, [](Player& player, std::string_view body) {
    typename schema::RecordsOf<method>::Request request;
    try {
      schema::Decode(body, request);
    } catch (const std::exception& error) {
      throw Refusal(schema::TRpcErrorCode::INVALID_REQUEST, error.what());
    }
    typename schema::RecordsOf<method>::Response reply;
    answer(player, request, reply);
    return schema::Encode(reply);
  });
}

}  // namespace zr
