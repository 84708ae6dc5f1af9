/*
 * Turns the command line into an Options object and works out where the player's files lie. A
 * single table holds each option's name, placeholder, help text and setter; Parse looks arguments
 * up in it and Help prints it, so a new option needs only a row here and a field in Options.
 * Setters check numbers and complete the server address at once, and bad input leaves as
 * std::invalid_argument, whose text main prints. DataFolder and ServerFolder build on that
 * completed address, so they belong after Parse.
 */
#include "app/options.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <stdexcept>

#include "foundation/text/text.h"
#include "platform/core/format.h"

namespace zr {

namespace {

// The setter is a plain function pointer, so its lambda can't capture anything and gets the
// Options to fill as an argument.
struct Option {
  // An empty value marks a switch: Parse then leaves the next argument alone and hands the setter
  // an empty string. Otherwise it is the placeholder that Help and the error for a missing value
  // show.
  std::string_view name, value, help;
  void (*set)(Options& options, const std::string& value);
};

// Both bounds are inclusive. The comparison is made in 64 bits, before the cast, so 5000000000 is
// refused instead of wrapping round; the bounds themselves must fit an int.
int Number(const std::string& text, int64_t least, int64_t most) {
  const std::optional<int64_t> number = ParseInteger(text);
  if (!number || *number < least || *number > most)
    throw std::invalid_argument(Format("{0} is not between {1} and {2}", text, least, most));
  return static_cast<int>(*number);
}

constexpr std::string_view usualServer = "ws://127.0.0.1:8080/api";  // of content/settings/network.json

// `hostname -I` prints neither a game server's usual port nor the brackets of an IPv6 address. Without them, such an address
// has a port if it ends in the usual one, or in more digits or after more colons than an address can have. No port is what
// follows two colons, or isn't a number, as in fe80::5%eth0.
std::string WithPort(std::string host) {
  const auto colons = std::ranges::count(host, ':');
  // Without a colon, rfind gives npos, and adding 1 wraps to 0, so this is the whole host.
  const std::string end = host.substr(host.rfind(':') + 1);
  const bool isUsual = end == "8080" && !host.ends_with("::8080");
  // A full IPv6 address has eight groups and thus seven colons, each group at most four digits:
  // the end of fe80::5:27015 must be a port, while that of fe80::5:1234 is read as a group.
  const bool hasPort = isUsual || colons > 7 || (end.size() > 4 && ParseInteger(end));
  if (colons > 1 && !host.starts_with('[') && !hasPort) host = "[" + host + "]";
  // The search starts behind the bracket, so that colons inside an IPv6 address don't pass for the
  // one before a port; without a bracket it starts at 0. So fe80::5, bracketed above, ends as
  // [fe80::5]:8080.
  if (host.find(':', host.rfind(']') + 1) == std::string::npos) host += ':';
  // The colon was added just above or typed with nothing after it, as in "gamebox:".
  return host.ends_with(':') ? host + "8080" : host;
}

// From what a player types, or copies from his browser's address bar: http:// and ws:// are one here.
std::string ServerAddress(std::string_view text) {
  const std::string address(Trim(text));
  const size_t schemeEnd = address.find("://");
  const bool isWhole = schemeEnd != std::string::npos;
  std::string scheme = isWhole ? ToLower(address.substr(0, schemeEnd)) : "ws";
  // Only the first four letters change, so https keeps its s and becomes wss.
  if (scheme.starts_with("http")) scheme.replace(0, 4, "ws");
  const size_t start = isWhole ? schemeEnd + 3 : 0, end = std::min(address.find('/', start), address.size());
  // A whole address keeps its host as typed and gets no port added; only a bare one is completed.
  const std::string typed = address.substr(start, end - start), host = isWhole ? typed : WithPort(typed);
  // A host that ends in a bracket has its last colon inside the IPv6 address, so there is no port
  // to check.
  if (const size_t colon = host.rfind(':'); colon != std::string::npos && !host.ends_with(']'))
    Number(host.substr(colon + 1), 1, UINT16_MAX);
  return scheme + "://" + host + (end + 1 < address.size() ? address.substr(end) : "/api");
}

// An empty XDG_DATA_HOME counts as unset. Without HOME too, the folder is relative to the working
// directory.
std::string UsualDataFolder() {
  const char* data = std::getenv("XDG_DATA_HOME");
  const char* home = std::getenv("HOME");
  if (data && *data) return std::string(data) + "/zoomrails";
  return home ? std::string(home) + "/.local/share/zoomrails" : "data";
}

// Help prints the rows in this order.
constexpr Option options[] = {
    {"--size", "WxH",
     "size of the picture in pixels; when not given 1280x720, or less on a small screen, or 854x480 on few cores "
     "without a graphics card",
     [](Options& o, const std::string& value) {
       const size_t cross = value.find('x');
       o.width = Number(value.substr(0, cross), 16, 8192);
       // 0 stands for a missing x, which Number can't return here as its least is 16. So "640"
       // passes as a width and is refused in the next line.
       o.height = cross == std::string::npos ? 0 : Number(value.substr(cross + 1), 16, 8192);
       if (!o.height) throw std::invalid_argument(value + " is no size: write 640x360");
     }},
    {"--frames", "N", "ends after N frames of 1/60 s, as fast as they can be drawn",
     [](Options& o, const std::string& value) { o.frames = Number(value, 1, 100'000'000); }},
    {"--screenshot", "FILE", "writes the last frame as PNG",
     [](Options& o, const std::string& value) { o.screenshot = value; }},
    {"--record-sound", "FILE", "writes all that would be heard as WAV, in place of playing it",
     [](Options& o, const std::string& value) { o.recordSound = value; }},
    {"--script", "FILE",
     "plays the waits, taps, keys and screenshots of the file (see app/script.h), then ends",
     [](Options& o, const std::string& value) { o.script = value; }},
    {"--scene", "NAME", "starts with this scene of content/scenes",
     [](Options& o, const std::string& value) { o.scene = value; }},
    {"--data", "FOLDER", "keeps the player's files there, so that several players can share a machine",
     [](Options& o, const std::string& value) { o.data = value; }},
    {"--server", "ADDRESS",
     "uses the game server at HOST, at HOST:PORT or at a whole ws:// or wss:// address",
     [](Options& o, const std::string& value) { o.server = ServerAddress(value); }},
    {"--race", "NAME",
     "runs this race without a game server; 'list' prints the names of all, the campaign's last",
     [](Options& o, const std::string& value) { o.race = value; }},
    {"--car", "ID", "with --race: the player's car, such as Slugward_V02 (see content/prefabs/cars.json)",
     [](Options& o, const std::string& value) { o.car = value; }},
    {"--seed", "N", "uses the same random numbers in every run with the same N, to compare them",
     [](Options& o, const std::string& value) { o.seed = Number(value, 1, INT32_MAX); }},
    {"--autopilot", "", "lets the AI drive the player's car; with --race it prints the standings and ends",
     [](Options& o, const std::string&) { o.autopilot = true; }},
    {"--tutorial", "",
     "plays the tutorial also with --script or --scene, which otherwise mark it as finished",
     [](Options& o, const std::string&) { o.tutorial = true; }},
    {"--undrawn", "", "draws nothing and runs as fast as it goes",
     [](Options& o, const std::string&) { o.undrawn = true; }},
    {"--off-screen", "", "opens no window, also where there is a display",
     [](Options& o, const std::string&) { o.offScreen = true; }},
    {"--full-screen", "", "fills the screen; F11 changes between that and a window",
     [](Options& o, const std::string&) { o.fullScreen = true; }},
    {"--figures", "", "prints how fast it was drawn",
     [](Options& o, const std::string&) { o.figures = true; }},
    {"--verbose", "", "prints warnings and the steps of the start, not only errors",
     [](Options& o, const std::string&) { o.verbose = true; }},
    {"--speed", "N", "runs online races N times as fast, for tests; the race server needs the same",
     [](Options& o, const std::string& value) { o.speed = Number(value, 1, 100); }},
    {"--race-server", "", "serves one race, which the standard input assigns (see app/race_server_program.h)",
     [](Options& o, const std::string&) { o.raceServer = true; }},
    {"--port", "N", "the race server's UDP port, 7777 when not given; 0 takes any free one",
     [](Options& o, const std::string& value) { o.port = Number(value, 0, UINT16_MAX); }},
    {"--ports", "N", "lets the race server take the first free one of N ports, which follow each other",
     [](Options& o, const std::string& value) { o.ports = Number(value, 1, UINT16_MAX); }},
    {"--listen", "ADDRESS", "the race server's network interface, all when not given",
     [](Options& o, const std::string& value) { o.listen = value; }},
    {"--log-folder", "FOLDER", "the race server writes its log file there",
     [](Options& o, const std::string& value) { o.logFolder = value; }},
    {"--route", "CODE", "online races take this route, for tests; the race server needs the same",
     [](Options& o, const std::string& value) { o.route = value; }},
};

}  // namespace

// Arguments are handled from left to right: a repeated option overwrites the earlier value, and an
// unknown one before --help still throws.
std::optional<Options> Options::Parse(const std::vector<std::string>& arguments) {
  Options result;
  for (size_t i = 0; i < arguments.size(); ++i) {
    if (arguments[i] == "--help" || arguments[i] == "-h") return std::nullopt;
    const auto option = std::find_if(std::begin(options), std::end(options),
                                     [&](const Option& o) { return o.name == arguments[i]; });
    if (option == std::end(options)) throw std::invalid_argument("Unknown option " + arguments[i]);
    const bool takesValue = !option->value.empty();
    // Checked before the index moves on, or the last argument would be read past the end.
    if (takesValue && i + 1 == arguments.size())
      throw std::invalid_argument(arguments[i] + " needs " + std::string(option->value));
    // The value is taken whatever it looks like: in "--script --help" the second word is the
    // file's name.
    option->set(result, takesValue ? arguments[++i] : "");
  }
  return result;
}

std::string Options::DataFolder() const {
  // Only without --data: a race on its own that names a folder does use it.
  if (data.empty() && !race.empty()) return {};
  const std::string folder = data.empty() ? UsualDataFolder() : data, ofServer = ServerFolder();
  // PlayerFolder counts on these two levels: it goes up two for the device's settings and looks
  // among the neighbours for other servers' accounts.
  return ofServer.empty() ? folder : folder + "/servers/" + ofServer;
}

std::string Options::ServerFolder() const {
  if (server.empty() || server == usualServer) return {};
  // Relies on ServerAddress having put in both the scheme and a path, so "://" and the slash after
  // the host are found.
  const size_t start = server.find("://") + 3;
  std::string name = server.substr(start, server.find('/', start) - start);
  // Turns gamebox:8080 into gamebox_8080, which PlayerFolder::AddressOf turns back for display. A
  // change of this rule would leave existing accounts under names that are no longer looked up.
  std::ranges::replace_if(
      name, [](unsigned char letter) { return !std::isalnum(letter) && letter != '.'; }, '_');
  return name;
}

std::string Options::Help() {
  std::string text = "./play [options]\n";
  // Name and placeholder share a column of 20 characters; "--log-folder FOLDER" already fills 19.
  for (const Option& option : options)
    text +=
        Format("  {0,-20} {1}\n", std::string(option.name) + " " + std::string(option.value), option.help);
  return text;
}

}  // namespace zr
