#pragma once
#include <optional>
#include <string>
#include <string_view>

// Network time, for checking the device's clock. Both queries block for up to 5 seconds, so call them on a background
// thread. Results are seconds since 1970-01-01 00:00 UTC.
namespace networkTime {

// From a daytime server, "host" or "host:port" (13 when left out).
std::optional<double> askDaytimeServer(const std::string& server);

// Parses the reply of such a server, "\n60310 24-01-01 12:00:00 00 0 0 123.4 UTC(NIST) * ".
std::optional<double> readDaytime(std::string_view reply);

// From a web service that returns a JSON object whose member "utc" is in milliseconds.
std::optional<double> askWebService(const std::string& url);

}  // namespace networkTime
