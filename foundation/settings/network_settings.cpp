/*
 * Selects the game server's addresses by server type and names the settings fields that hold them.
 * One shared instance is loaded on first use, and its current type decides what the URL,
 * certificate and news getters return. SetServerType can move that choice until UseServer swaps
 * the list for a single entry. The Local type has a fixed address that does not come from the
 * list.
 */
#include "foundation/settings/network_settings.h"

#include <stdexcept>

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "platform/core/application.h"
#include "platform/core/format.h"
#include "platform/core/world_state.h"

namespace zr {

namespace {

constexpr std::string_view localServerUrl = "ws://127.0.0.1:8080/api";

}  // namespace

NetworkSettings& NetworkSettings::Instance() {
  // Bound by reference, so the load below fills the shared slot itself. After a failed load the
  // slot stays empty, and the next call tries again before it throws.
  auto& instance = WorldState<std::shared_ptr<NetworkSettings>>();
  if (!instance) instance = Resources::Load<NetworkSettings>("settings/network");
  if (!instance) throw std::runtime_error("content/settings/network.json is missing");
  return *instance;
}

const NetworkSettings::Server* NetworkSettings::Find(ServerType type) const {
  return FindEntry(servers, &Server::type, type);
}

std::string NetworkSettings::GetServerType() const { return ToLower(ToText(serverType)); }

void NetworkSettings::SetServerType(std::string_view name) {
  const EnumInfo::Member* member = EnumOf<ServerType>().FindIgnoringCase(name);
  if (member && !_isServerGiven) serverType = static_cast<ServerType>(member->value);
}

void NetworkSettings::UseServer(std::string url) {
  // The braces are evaluated before the assignment, so NewsUrl() still searches the old list with
  // the old type. With Prod selected, Prod's news address moves into the new Dev entry. This must
  // therefore stay ahead of the change of serverType. The certificate hash is left empty.
  servers = {{.type = ServerType::Dev, .url = std::move(url), .newsUrl = NewsUrl()}};
  serverType = ServerType::Dev;
  _isServerGiven = true;
}

std::string NetworkSettings::ServerUrl() const {
  // Tested before the list, so an entry of type Local cannot change this address, though the
  // certificate and news getters would still read it.
  if (serverType == ServerType::Local) return std::string(localServerUrl);
  const Server* server = Find(serverType);
  return server ? server->url : "";
}

std::string NetworkSettings::ServerUrlByType(ServerType type) const {
  if (type == ServerType::Local) return std::string(localServerUrl);
  const Server* server = Find(type);
  // An entry with an empty URL counts as having none and gives defaultUrl, whereas ServerUrl
  // returns the empty string in both cases.
  return server && !server->url.empty() ? server->url : defaultUrl;
}

std::string NetworkSettings::ServerCertificateHash() const {
  const Server* server = Find(serverType);
  return server ? server->certificateHash : "";
}

std::string NetworkSettings::NewsUrl() const {
  const Server* server = Find(serverType);
  return server ? server->newsUrl : "";
}

std::string NetworkSettings::StorePage() const {
  return storeLink.empty() ? "" : Format("{0}?id={1}", storeLink, Application::identifier);
}

void NetworkSettings::Server::Describe(FieldTable& table) {
  using Settings = Server;
  table.Field("type", &Settings::type);
  table.Field("url", &Settings::url);
  table.Field("newsUrl", &Settings::newsUrl);
  table.Field("certificateHash", &Settings::certificateHash);
}

// _isServerGiven is left out, as it records a call to UseServer and is not a setting.
void NetworkSettings::Describe(FieldTable& table) {
  using Settings = NetworkSettings;
  table.Field("lz4TrafficCompression", &Settings::lz4TrafficCompression);
  table.Field("unetworkStatistic", &Settings::unetworkStatistic);
  table.Field("serverNetworkStatistic", &Settings::serverNetworkStatistic);
  table.Field("network", &Settings::network);
  table.Field("logTracingNetwork", &Settings::logTracingNetwork);
  table.Field("loadPrefabsFromServer", &Settings::loadPrefabsFromServer);
  table.Field("serverType", &Settings::serverType);
  table.Field("servers", &Settings::servers);
  table.Field("defaultUrl", &Settings::defaultUrl);
  table.Field("uploadSaveTimeDeltaSeconds", &Settings::uploadSaveTimeDeltaSeconds);
  table.Field("numReconnectAttempts", &Settings::numReconnectAttempts);
  table.Field("reconnectIntervalSeconds", &Settings::reconnectIntervalSeconds);
  table.Field("privacyPolicyLink", &Settings::privacyPolicyLink);
  table.Field("eulaLink", &Settings::eulaLink);
  table.Field("storeLink", &Settings::storeLink);
}

template struct Registered<NetworkSettings>;

}  // namespace zr
