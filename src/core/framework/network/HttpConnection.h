#pragma once
#include <string>
#include <utility>
#include <vector>

namespace Kiv {

// The address of a web server and the headers sent with every request.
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
  std::string GetHeadersCombined() const;  // as "key: value" lines

 private:
  std::string m_Host;
  bool m_Secure = false;
  std::vector<std::pair<std::string, std::string>> m_Headers;
};

}  // namespace Kiv
