#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/content/resources.h"

namespace zr {

// Which game server the program talks to, and how: content/settings/network.json, a required part of the build.
struct NetworkSettings : Asset {
  enum class ServerType { Dev, QA, Demo, Prod, Local, Demo2, PreProd };

  struct Server {
    ServerType type = ServerType::Dev;
    std::string url;              // of its WebSocket
    std::string newsUrl;          // base address of the news page
    std::string certificateHash;  // what the server's certificate is compared with; empty: nothing
    static void Describe(FieldTable& table);
  };

  bool lz4TrafficCompression = false;   // of the bodies of server calls
  bool unetworkStatistic = false;       // collect traffic statistics for the race network
  bool serverNetworkStatistic = false;  // collect traffic statistics for the game server
  bool network = false;                 // connect to the game server at all
  bool logTracingNetwork = false;
  bool loadPrefabsFromServer = false;  // also from the cached copy
  ServerType serverType = ServerType::Dev;
  std::vector<Server> servers;
  std::string defaultUrl;                // production, where a type has no address of its own
  float uploadSaveTimeDeltaSeconds = 0;  // between two uploads of the profile; 5 when it is not above 0
  int numReconnectAttempts = 7;
  float reconnectIntervalSeconds = 5;
  // Addresses on the web, or "text://Name" for a text that ships with the game (web_view_screen.h).
  std::string privacyPolicyLink, eulaLink;
  std::string storeLink;  // pages of programs in the platform's store; empty: it has none

  static NetworkSettings& Instance();  // throws when the file is missing

  float UploadSaveTimeDeltaSeconds() const {
    return uploadSaveTimeDeltaSeconds > 0 ? uploadSaveTimeDeltaSeconds : 5;
  }
  std::string GetServerType() const;  // "dev", "qa", ...
  // In any letter case. Nothing happens for an unknown one, nor after UseServer.
  void SetServerType(std::string_view name);
  void UseServer(std::string url);  // in place of all listed ones, as the development server
  std::string ServerUrl() const;    // of the selected type; empty when it has none
  std::string ServerUrlByType(ServerType type) const;  // the default one when it has none
  std::string ServerCertificateHash() const;
  std::string NewsUrl() const;
  std::string StorePage() const;  // the game's own; empty without a store

  static void Describe(FieldTable& table);

 private:
  const Server* Find(ServerType type) const;

  bool _isServerGiven = false;  // by UseServer
};

}  // namespace zr
