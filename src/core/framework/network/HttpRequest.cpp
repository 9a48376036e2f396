/*
 * Sends requests through the engine's HttpRequest, which is written with a leading :: because the
 * struct here has the same name. The calling thread waits in fetch, so SendAsync moves that wait
 * to a thread of its own.
 */
#include "core/framework/network/HttpRequest.h"

#include "core/framework/debug/Debug.h"
#include "engine/network/Http.h"

namespace Kiv {

static std::string fetch(const std::string& url, const ::HttpRequest::Options& options) {
  const auto request = ::HttpRequest::Start(url, options);
  request->Wait();
  if (request->GetError().empty()) return request->GetText();
  Debug::Log("Http web request failed '", request->GetError(), "'");
  return {};
}

std::string HttpRequest::Send(const std::string& verb, const HttpConnection& connection, const std::string& url,
                              const std::string& postData) {
  ::HttpRequest::Options options;
  options.verb = verb;
  options.body = postData;
  for (const auto& [key, value] : connection.GetHeaders()) options.headers[key] = value;
  // Set after the connection's headers, so it replaces a "Content-Type" among them.
  options.headers["Content-Type"] = "application/json";
  return fetch(connection.GetUrl() + url, options);
}

std::future<std::string> HttpRequest::SendAsync(std::string verb, HttpConnection connection, std::string url,
                                                std::string postData) {
  // The arguments are moved into the task, which may outlive the caller's strings. Keep the
  // future: destroying it waits for the request to finish.
  return std::async(std::launch::async, &HttpRequest::Send, std::move(verb), std::move(connection), std::move(url),
                    std::move(postData));
}

std::string HttpRequest::getDocument(const std::string& url) {
  ::HttpRequest::Options options;
  options.headers["Content-Type"] = "text/xml; encoding='utf-8'";
  return fetch(url, options);
}

std::string HttpRequest::Urlencode(std::string_view url) {
  static constexpr std::string_view kPlain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
  static constexpr char kDigits[] = "0123456789ABCDEF";
  std::string text;
  for (const char c : url) {
    // Works byte by byte, so a space becomes %20 and a UTF-8 "é" becomes %C3%A9. "/" and ":" are
    // encoded too, so pass a single part of an address.
    if (kPlain.find(c) != kPlain.npos)
      text += c;
    else
      text += {'%', kDigits[(c >> 4) & 15], kDigits[c & 15]};
  }
  return text;
}

Json HttpRequest::StringToJson(std::string_view response) {
  Json json = Json::Parse(response);
  if (json.IsObject()) return json;
  Debug::Log("HttpRequest: Malformed JSON '", response, "'");
  return {};
}

}  // namespace Kiv
