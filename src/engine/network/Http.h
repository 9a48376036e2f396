#pragma once
#include <map>
#include <memory>
#include <string>

// An HTTP or HTTPS request; other schemes are refused. Several can run at once. A request progresses only while it is
// polled, usually once per frame, and belongs to one thread.
class HttpRequest {
 public:
  struct Options {
    std::string verb = "GET";
    std::string body;
    std::map<std::string, std::string> headers;
    double secondsWithoutProgress = 15;  // after which the request fails
    double secondsInAll = 60;            // after which an incomplete response fails, however steadily it arrives
    size_t maxBytes = 32u << 20;         // a longer response fails
  };
  static std::shared_ptr<HttpRequest> Start(const std::string& url);
  static std::shared_ptr<HttpRequest> Start(const std::string& url, const Options& options);
  HttpRequest();   // use Start instead
  ~HttpRequest();  // cancels the request

  bool IsDone() const;
  // The reason why the request failed, or "". A status of 400 or above counts as a failure.
  const std::string& GetError() const;
  int GetStatus() const;
  const std::string& GetText() const;
  float GetProgress() const;
  void Wait();  // blocks until it is done

 private:
  struct State;
  std::unique_ptr<State> m_state;
};
