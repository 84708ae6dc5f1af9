#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "platform/scene/routine.h"

namespace zr {

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
  std::string url;  // "http://..." or "https://...", whose certificate is checked
  std::string method = "GET";
  HttpHeaders headers;
  std::string body;
  float timeout = 30;  // real seconds for the whole exchange
};

struct HttpResponse {
  int status = 200;
  HttpHeaders headers;
  std::string body;
  std::string error;  // why no answer came; empty when one did, whatever its status

  bool IsSuccess() const { return error.empty() && status >= 200 && status < 300; }
};

// A request in progress. The routine that needs the response awaits it:
//
//   auto call = SendHttp({.url = address, .timeout = 3});
//   co_await For(call);
//   if (call->Response().IsSuccess()) ...
class HttpCall : public WaitObject {
 public:
  bool IsDone() const { return _done; }
  bool KeepWaiting() override { return !_done; }
  const HttpResponse& Response() const { return _response; }  // once it is done
  void Finish(HttpResponse response);                         // by the network; only the first one counts

 private:
  HttpResponse _response;
  std::atomic<bool> _finishing = false;
  std::atomic<bool> _done = false;
};

std::shared_ptr<HttpCall> SendHttp(HttpRequest request);

}  // namespace zr
