/*
 * Marks a mail as read and tells the server which car model its parts go to. The shorter overload
 * finds the model of the current car and passes it to the longer one, which checks the id and
 * sends the request.
 */
#include "server/calls/social_calls.h"

#include "schema/types/mail_calls.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr::server {

ServerCall<schema::TMarkMailReadResponse> MarkMailAsRead(const std::string& mailId) {
  Ref<Profile> profile = Profile::Instance();
  // Without a profile or a current car the model is None, and the request still goes out.
  Profile::CarPtr car = profile ? profile->Fleets().CurrentFleet().CurrentCar() : nullptr;
  return MarkMailAsRead(mailId, car ? car->ModelId() : schema::CarModel::None);
}

ServerCall<schema::TMarkMailReadResponse> MarkMailAsRead(const std::string& mailId,
                                                         schema::CarModel carModel) {
  if (mailId.empty()) {
    LogError("Try mark as read mail with null id");
    ServerCall<schema::TMarkMailReadResponse> call;
    call.FailNow();
    return call;
  }
  return NetworkServiceManager::Send<TRpcMethod::mark_mail_read>({.mailId = mailId, .carForUVP = carModel});
}

}  // namespace zr::server
