#pragma once
#include <future>
#include <string>
#include <string_view>

#include "core/framework/network/HttpConnection.h"
#include "engine/files/Json.h"

namespace Kiv {

// Blocking requests for background threads. A failed request returns an empty string. On the main thread, use the
// engine's HttpRequest and poll it once per frame.
struct HttpRequest {
  static std::string Send(const std::string& verb, const HttpConnection& connection, const std::string& url,
                          const std::string& postData);
  static std::future<std::string> SendAsync(std::string verb, HttpConnection connection, std::string url,
                                            std::string postData);
  static std::string getDocument(const std::string& url);

  // Encodes every character except letters, digits and "-._~" as %XX.
  static std::string Urlencode(std::string_view url);
  // Returns a missing value unless the text is a JSON object.
  static Json StringToJson(std::string_view response);
};

}  // namespace Kiv
