/*
 * Posts JSON to the ranking model with an AWS Signature Version 4 header and hands back the
 * answer's text, or none on failure. SendAmasonS3Request takes one time and one body and uses them
 * both for the signature and for the call, since the service computes the same hash from what it
 * receives.
 */
#include "results/ordering/asw_post.h"

#include "engine/data/crypto.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "engine/time/clock.h"

namespace {

// This path is what gets signed, so the address in the settings must lead to the same path,
// without a query.
constexpr std::string_view kModelPath = "/endpoints/result-screen/invocations";
// Lower case and in alphabetical order, matching the header lines in the signed request.
constexpr std::string_view kSignedHeaders = "content-type;host;x-amz-date";

std::string Joined(std::initializer_list<std::string_view> parts) {
  std::string text;
  for (const std::string_view part : parts) text += part;
  return text;
}

// "20261223T184900Z"
std::string SigningTime() {
  std::string time = ToText(WrittenDate{Time().UtcNow().ticks, WrittenDate::Zone::Utc});
  // "2026-12-23T18:49:00" is left after the cut at the dot, then the marks go and Z is put back.
  time.resize(time.find('.'));
  std::erase_if(time, [](char c) { return c == '-' || c == ':'; });
  return time + "Z";
}

std::string HostOf(std::string_view url) {
  url.remove_prefix(std::min(url.find("://") + 3, url.size()));
  return std::string(url.substr(0, url.find('/')));
}

}  // namespace

std::string AswPOST::Authorization(std::string_view host, std::string_view body, std::string_view time,
                                   std::string_view keyId, std::string_view key) const {
  const std::string_view day = time.substr(0, 8);
  const std::string scope = Joined({day, "/", region, "/", service, "/aws4_request"});
  // The empty line after the path is the empty query, and the one after the headers ends their
  // list. A single different character changes the signature.
  const std::string request =
      Joined({"POST\n", kModelPath, "\n\ncontent-type:", content_type, "\nhost:", host, "\nx-amz-date:", time,
              "\n\n", kSignedHeaders, "\n", ToHex(Sha256(body))});
  const std::string wanted = Joined({"AWS4-HMAC-SHA256\n", time, "\n", scope, "\n", ToHex(Sha256(request))});
  std::string signing = Joined({"AWS4", key});
  // Each result is the key for the next part, in this fixed order, as raw bytes; only the final
  // signature is written in hex.
  for (const std::string_view part :
       {day, std::string_view(region), std::string_view(service), std::string_view("aws4_request")})
    signing = HmacSha256(signing, part);
  return Joined({"AWS4-HMAC-SHA256 Credential=", keyId, "/", scope, ", SignedHeaders=", kSignedHeaders,
                 ", Signature=", ToHex(HmacSha256(signing, wanted))});
}

void AswPOST::SendAmasonS3Request(std::string jsonData, Answer callback, Ref<Tracked> owner) const {
  const std::string url = Setting("rankingModelUrl"), keyId = Setting("rankingModelKeyId"),
                    key = Setting("rankingModelKey");
  // The callback is called at once here, before this method returns.
  if (jsonData.empty() || url.empty() || keyId.empty() || key.empty()) return callback(std::nullopt);
  const std::string time = SigningTime();
  HttpCall call{.url = url, .method = "POST", .body = std::move(jsonData)};
  // jsonData has been moved into the call by now, so the signature is made over call.body.
  call.headers = {{"Content-Type", content_type},
                  {"x-amz-date", time},
                  {"Authorization", Authorization(HostOf(url), call.body, time, keyId, key)}};
  const auto take = [callback = std::move(callback)](HttpRequest& request) {
    if (request.error() == HttpError::None) return callback(request.body());
    LogWarning("The ranking model doesn't answer: " + request.errorText());
    callback(std::nullopt);
  };
  SendHttp(std::move(call), take, std::move(owner));
}
