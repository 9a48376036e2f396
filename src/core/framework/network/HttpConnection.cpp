/*
 * Joins the headers in the order of adding, each ended by CRLF.
 */
#include "core/framework/network/HttpConnection.h"

std::string Kiv::HttpConnection::GetHeadersCombined() const {
  std::string text;
  for (const auto& [key, value] : m_Headers) text += key + ": " + value + "\r\n";
  return text;
}
