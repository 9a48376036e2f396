#pragma once
#include <optional>
#include <string>
#include <string_view>

// The time as others know it, for checking the device's clock. Both ask over the network and wait for the answer, 5
// seconds at most, so call them beside the frames. Seconds since 1970-01-01 00:00 UTC.
namespace networkTime {

// From a daytime server, "host" or "host:port" (13 when left out).
std::optional<double> askDaytimeServer(const std::string& server);

// What such a server answers: "\n60310 24-01-01 12:00:00 00 0 0 123.4 UTC(NIST) * ". Nothing for any other text.
std::optional<double> readDaytime(std::string_view reply);

// From a web service that answers with a JSON object: "utc" holds milliseconds.
std::optional<double> askWebService(const std::string& url);

}  // namespace networkTime
