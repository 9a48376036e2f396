#pragma once
#include <string>
#include <utility>
#include <vector>

namespace Kiv {

// A web server: how to reach it and what to tell it with every request.
class HttpConnection {
 public:
  HttpConnection() = default;
  HttpConnection(std::string host, bool secure) : m_Host(std::move(host)), m_Secure(secure) {}

  void SetSecure(bool secure) { m_Secure = secure; }
  void SetHost(std::string host) { m_Host = std::move(host); }
  void AddHeader(std::string key, std::string value) { m_Headers.emplace_back(std::move(key), std::move(value)); }

  std::string GetProtocol() const { return m_Secure ? "https://" : "http://"; }
  const std::string& GetHost() const { return m_Host; }
  std::string GetUrl() const { return GetProtocol() + m_Host; }
  const std::vector<std::pair<std::string, std::string>>& GetHeaders() const { return m_Headers; }
  std::string GetHeadersCombined() const;  // "key: value" lines as they are sent

 private:
  std::string m_Host;
  bool m_Secure = false;
  std::vector<std::pair<std::string, std::string>> m_Headers;
};

}  // namespace Kiv
