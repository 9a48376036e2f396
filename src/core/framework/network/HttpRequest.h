#pragma once
#include <future>
#include <string>
#include <string_view>

#include "core/framework/network/HttpConnection.h"
#include "engine/files/Json.h"

namespace Kiv {

// Requests that wait for their answer, for work beside the frames. A failed one answers with an empty text. Frames use
// the engine's request, which is asked about once a frame.
struct HttpRequest {
  static std::string Send(const std::string& verb, const HttpConnection& connection, const std::string& url,
                          const std::string& postData);
  static std::future<std::string> SendAsync(std::string verb, HttpConnection connection, std::string url,
                                            std::string postData);
  static std::string getDocument(const std::string& url);

  // Every character but letters, digits and "-._~" as %XX.
  static std::string Urlencode(std::string_view url);
  // Missing unless the text is one JSON object.
  static Json StringToJson(std::string_view response);
};

}  // namespace Kiv
