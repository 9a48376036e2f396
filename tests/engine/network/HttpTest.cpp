/*
 * Sends requests to a LocalServer on the same machine and checks what HttpRequest reports as
 * status, text and error. Each test gives the server a function that makes the answer from the
 * request. A request advances while the test polls it with IsDone or Wait, so results are read
 * after one of these has finished.
 */
#include <chrono>
#include <gtest/gtest.h>
#include <thread>

#include "engine/network/Http.h"
#include "engine/network/LocalServer.h"

namespace {

TEST(Http, ARequestWithoutAnAnswerDoesNotDelayOthers) {
  const LocalServer server([](const std::string& request) -> std::string {
    // An empty answer keeps this connection open, and the server goes on to the next client.
    if (request.starts_with("GET /silent ")) return "";
    if (request.starts_with("GET /found ")) return page("text");
    return page("lost", "404 Not Found");
  });
  // The loop below joins both polls with & because && would not poll `missing` until `found` is
  // done. The silent request is polled by the assertion.
  const auto silent = HttpRequest::Start(server.Address() + "/silent"),
             found = HttpRequest::Start(server.Address() + "/found"),
             missing = HttpRequest::Start(server.Address() + "/missing");
  // A request progresses only while it is polled.
  while (!(found->IsDone() & missing->IsDone())) {
    ASSERT_FALSE(silent->IsDone()) << "the others waited until it failed";
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(found->GetError(), "");
  EXPECT_EQ(found->GetText(), "text");
  EXPECT_EQ(found->GetProgress(), 1);
  EXPECT_EQ(missing->GetStatus(), 404);
  EXPECT_NE(missing->GetError(), "");
  // An error status still delivers the body that came with it.
  EXPECT_EQ(missing->GetText(), "lost");
}

TEST(Http, AResponseThatNeverEndsFails) {
  LocalServer server([](const std::string&) { return page(std::string(1000, 'x')); });
  // A body of 1000 bytes at 10 milliseconds each takes at least 10 seconds. Ending within 5 shows
  // that the limit of one second stopped it, although bytes kept arriving.
  server.pause = 10;
  HttpRequest::Options options;
  options.secondsInAll = 1;
  const auto start = std::chrono::steady_clock::now();
  const auto request = HttpRequest::Start(server.Address(), options);
  request->Wait();
  EXPECT_NE(request->GetError(), "");
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

TEST(Http, SendsMethodHeadersAndBody) {
  // Returns the request as the body, so that the test can read what was sent.
  const LocalServer server([](const std::string& request) { return page(request); });
  const auto sent = HttpRequest::Start(server.Address() + "/x", {"PUT", "{\"a\":1}", {{"X-Key", "k"}}});
  sent->Wait();
  EXPECT_TRUE(sent->GetText().starts_with("PUT /x ")) << sent->GetText();
  EXPECT_NE(sent->GetText().find("X-Key: k\r\n"), std::string::npos);
  EXPECT_TRUE(sent->GetText().ends_with("{\"a\":1}"));
}

TEST(Http, FailedAndUnsafeRequestsReportAnError) {
  const LocalServer server([](const std::string& request) -> std::string {
    if (request.starts_with("GET /large")) return page(std::string(5000, 'x'));
    if (request.starts_with("GET /away"))
      return "HTTP/1.1 302 Found\r\nLocation: file:///etc/passwd\r\nContent-Length: 0\r\nConnection: close\r\n\r\n";
    // Promises 100 bytes but closes after 4.
    if (request.starts_with("GET /cut")) return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf";
    return "";
  });
  HttpRequest::Options options;
  options.secondsWithoutProgress = 1;
  // One byte less than the body of /large.
  options.maxBytes = 4999;
  for (const std::string& url : {server.Address() + "/large", server.Address() + "/away", server.Address() + "/cut",
                                 server.Address() + "/silent", std::string("file:///etc/passwd"),
                                 std::string("127.0.0.1"), server.Address() + "/a\r\nX: y"}) {
    const auto request = HttpRequest::Start(url, options);
    request->Wait();
    EXPECT_NE(request->GetError(), "") << url;
    EXPECT_EQ(request->GetText().find("root:"), std::string::npos);
  }
  options.headers["X-Key"] = "k\r\nX-Other: z";
  // Checked without Wait: a line break in a header is refused as soon as the request starts.
  EXPECT_NE(HttpRequest::Start(server.Address(), options)->GetError(), "");
}

}  // namespace
