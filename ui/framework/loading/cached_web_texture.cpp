/*
 * Fetches pictures by web address, keeps a copy of those that decode in a cache folder, and puts
 * them into an image or hands them to a callback. Load runs LoadRoutine on the component, which
 * reads a shipped file or goes through Fetch; LoadFrom uses the same Fetch with neither image nor
 * request number. The routines share one Result: Fetch fills it, and the caller reads it after the
 * wait. Loads of one component may overlap, so _lastRequest decides which of them may still touch
 * the image.
 */
#include "ui/framework/loading/cached_web_texture.h"

#include <filesystem>

#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/content/resources.h"
#include "platform/content/storage.h"
#include "platform/core/log.h"
#include "platform/network/http.h"

namespace zr {

template struct Registered<CachedWebTexture>;

namespace {

constexpr const char* cacheFolder = "cachedWebTextures";

// Turns %XX into one byte: "%2F" gives 2 * 16 + 15 = 47, a slash. A percent sign without two hex
// digits behind it is kept as it stands.
std::string Unescaped(std::string_view text) {
  auto digit = [](char c) {
    return c >= '0' && c <= '9' ? c - '0' : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10 : -1;
  };
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    bool escaped =
        text[i] == '%' && i + 2 < text.size() && digit(text[i + 1]) >= 0 && digit(text[i + 2]) >= 0;
    plain += escaped ? static_cast<char>(digit(text[i + 1]) * 16 + digit(text[i + 2])) : text[i];
    if (escaped) i += 2;
  }
  return plain;
}

CachedWebTexture::Result Decode(std::string_view bytes) {
  CachedWebTexture::Result result{Texture::Decode(bytes), {}};
  if (!result.texture) result.error = "The answer is no picture";
  return result;
}

void LogFailure(const std::string& url, const CachedWebTexture::Result& result) {
  if (!result.error.empty()) LogError("{0}: {1}", url, result.error);
}

// From the cache or the web.
Routine Fetch(std::string url, bool disableCache, std::shared_ptr<CachedWebTexture::Result> result) {
  const std::string file = CacheFileFor(url);
  // An empty name means that the address has no usable place in the cache, so it is neither read
  // nor written.
  if (!disableCache && !file.empty())
    if (auto bytes = DataFiles::Read(file)) {
      *result = Decode(*bytes);
      // A cached file that doesn't decode falls through to the web. Its error is replaced by
      // whichever branch below runs.
      if (result->texture) co_return;
    }
  auto call = SendHttp({.url = url});
  co_await For(call);
  const HttpResponse& answer = call->Response();
  if (answer.IsSuccess()) {
    *result = Decode(answer.body);
    // Only what can be shown again is worth keeping.
    if (result->texture && !disableCache && !file.empty() && !DataFiles::Write(file, answer.body))
      LogWarning("Cannot store file into the cache: {0}", file);
  } else {
    result->error = answer.error.empty() ? Format("The server answered {0}", answer.status) : answer.error;
  }
  LogFailure(url, *result);
}

Routine FetchFor(std::string url, CachedWebTexture::OnResult onResult) {
  auto result = std::make_shared<CachedWebTexture::Result>();
  co_await Fetch(std::move(url), false, result);
  if (onResult) onResult(*result);
}

}  // namespace

// Drops host, query and fragment: a path of /a/b%20c.png?v=2 becomes "cachedWebTextures/a/b
// c.png". Addresses that differ only in the dropped parts share one file.
std::string CacheFileFor(const std::string& url) {
  size_t host = url.find("://");
  size_t start = url.find('/', host == std::string::npos ? 0 : host + 3);
  if (start == std::string::npos) return {};
  std::string path = Unescaped(std::string_view(url).substr(start, url.find_first_of("?#", start) - start));
  std::filesystem::path normal = std::filesystem::path(path).relative_path().lexically_normal();
  // Unescaping came first, so an encoded ".." counts too. The normal form moves any ".." that is
  // left over to the front, which is why looking at the first element is enough: a/../../b becomes
  // ../b.
  if (normal.empty() || *normal.begin() == ".." || normal == "." || path.find('\0') != std::string::npos)
    return {};
  return (std::filesystem::path(cacheFolder) / normal).generic_string();
}

void CachedWebTexture::Describe(FieldTable& table) {
  table.Field("url", &CachedWebTexture::url);
  table.Field("disableCache", &CachedWebTexture::disableCache);
  table.Field("targetImage", &CachedWebTexture::targetImage);
  table.Field("loadingSpinner", &CachedWebTexture::loadingSpinner, "spinner");
  table.Field("useStreamingAssetsFolder", &CachedWebTexture::useStreamingAssetsFolder);
}

void CachedWebTexture::Load(std::string address, OnResult onResult) {
  url = std::move(address);
  // With a callback even an empty address runs, so that the caller still gets an answer.
  if (!url.empty() || onResult) StartRoutine(LoadRoutine(url, std::move(onResult), ++_lastRequest));
}

void CachedWebTexture::LoadFrom(std::string address, OnResult onResult) {
  CoroutineStarter::StartCoroutine(FetchFor(std::move(address), std::move(onResult)));
}

Routine CachedWebTexture::LoadRoutine(std::string address, OnResult onResult, int request) {
  if (targetImage) {
    targetImage->SetEnabled(false);
    SetActiveSafe(loadingSpinner, true);
  }
  auto result = std::make_shared<Result>();
  if (useStreamingAssetsFolder) {
    co_await Seconds(1);
    auto bytes = Resources::ReadFile(address);
    *result = bytes ? Decode(*bytes) : Result{nullptr, "The file is missing"};
    LogFailure(address, *result);
  } else {
    co_await Fetch(address, disableCache, result);
  }
  // If request 1 ends after request 2 was started, it leaves image and spinner to request 2, but
  // its callback is still called below.
  if (targetImage && request == _lastRequest) {
    // After an error the image stays disabled; only the spinner goes.
    if (result->texture) {
      targetImage->sprite = std::make_shared<Sprite>(result->texture);
      targetImage->SetEnabled(true);
    }
    SetActiveSafe(loadingSpinner, false);
  }
  if (onResult) onResult(*result);
}

}  // namespace zr
