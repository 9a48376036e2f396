/*
 * Gets the time from outside the device. One path reads plain text from a socket and cuts the date
 * out of fixed columns; the other fetches a JSON document through HttpRequest. Both give an empty
 * result on failure, so test it before use.
 */
#include "core/framework/time/NetworkTime.h"

#include <memory>
#include <netdb.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

#include "core/framework/debug/Debug.h"
#include "core/framework/network/HttpRequest.h"
#include "engine/base/Clock.h"
#include "engine/base/Numbers.h"

namespace {

constexpr int kTimeout = 5;  // seconds

struct Socket {
  int handle;
  explicit Socket(const addrinfo& address)
      : handle(socket(address.ai_family, address.ai_socktype, address.ai_protocol)) {}
  ~Socket() {
    if (handle >= 0) close(handle);
  }
};

// Reads what a server sends until it closes the connection, up to a limit.
std::string readFrom(const std::string& host, const std::string& port) {
  addrinfo wanted{}, *found = nullptr;
  wanted.ai_socktype = SOCK_STREAM;
  if (getaddrinfo(host.c_str(), port.c_str(), &wanted, &found) != 0) return {};
  const std::unique_ptr<addrinfo, void (*)(addrinfo*)> addresses(found, freeaddrinfo);

  std::string reply;
  // Tries the host's addresses in turn until one has sent something. If no socket could be made,
  // the handle is -1, connect fails and the loop goes on.
  for (const addrinfo* address = found; address && reply.empty(); address = address->ai_next) {
    const Socket connection(*address);
    const timeval timeout{kTimeout, 0};
    setsockopt(connection.handle, SOL_SOCKET, SO_SNDTIMEO, &timeout, sizeof timeout);
    setsockopt(connection.handle, SOL_SOCKET, SO_RCVTIMEO, &timeout, sizeof timeout);
    if (connect(connection.handle, address->ai_addr, address->ai_addrlen) != 0) continue;
    char bytes[256];
    // The size is tested before each read, so a reply can reach 1023 + 256 = 1279 bytes. An error
    // ends the loop but keeps what has arrived.
    for (ssize_t count; reply.size() < 1024 && (count = recv(connection.handle, bytes, sizeof bytes, 0)) > 0;)
      reply.append(bytes, size_t(count));
  }
  return reply;
}

}  // namespace

std::optional<double> networkTime::readDaytime(std::string_view reply) {
  // The length is tested first because substr throws if its start lies past the end. In the reply
  // shown in the header, "UTC(NIST)" fills positions 38 to 46 and the year 7 and 8.
  if (reply.size() < 48 || reply.substr(38, 9) != "UTC(NIST)") return {};
  int day = 0;
  CalendarDate date;
  const bool isDate = readNumber(reply.substr(1, 5), day) && readNumber(reply.substr(7, 2), date.year) &&
                      readNumber(reply.substr(10, 2), date.month) && readNumber(reply.substr(13, 2), date.day) &&
                      readNumber(reply.substr(16, 2), date.hour) && readNumber(reply.substr(19, 2), date.minute) &&
                      readNumber(reply.substr(22, 2), date.second);
  if (!isDate) return {};
  date.year += day > 51544 ? 2000 : 1900;  // day numbers count from 1858
  return fromCalendar(date);
}

std::optional<double> networkTime::askDaytimeServer(const std::string& server) {
  const size_t colon = server.rfind(':');
  const std::string reply =
      colon == server.npos ? readFrom(server, "13") : readFrom(server.substr(0, colon), server.substr(colon + 1));
  const auto time = readDaytime(reply);
  if (!time) Kiv::Debug::LogWarning("Trusted time lookup failed:", server);
  return time;
}

std::optional<double> networkTime::askWebService(const std::string& url) {
  // Copied, as the parsed document is a temporary. A value of 1700000000500 gives 1700000000.5
  // seconds.
  const Json milliseconds = Kiv::HttpRequest::StringToJson(Kiv::HttpRequest::getDocument(url))["utc"];
  if (!milliseconds.IsNumber()) return {};
  return milliseconds.AsDouble() / 1000;
}
