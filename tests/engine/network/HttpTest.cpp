#include <arpa/inet.h>
#include <chrono>
#include <functional>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

#include "engine/network/Http.h"

namespace {

// Answers one request after the other with whatever the test says, on a free port of this machine.
class Server {
 public:
  using Answer = std::function<std::string(const std::string& request)>;  // empty: silence

  explicit Server(Answer answer) : m_answer(std::move(answer)), m_socket(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(m_socket, reinterpret_cast<sockaddr*>(&address), size);
    listen(m_socket, 8);
    getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size);
    m_address = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    m_thread = std::thread([this] { Serve(); });
  }
  ~Server() {
    shutdown(m_socket, SHUT_RDWR);
    m_thread.join();
    for (int client : m_silent) close(client);
    close(m_socket);
  }
  const std::string& Address() const { return m_address; }

 private:
  void Serve() {
    for (int client; (client = accept(m_socket, nullptr, nullptr)) >= 0;) {
      std::string request(65536, '\0');
      request.resize(size_t(std::max<ssize_t>(0, recv(client, request.data(), request.size(), 0))));
      const std::string answer = m_answer(request);
      if (answer.empty()) {
        m_silent.push_back(client);
        continue;
      }
      send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
      close(client);
    }
  }

  Answer m_answer;
  int m_socket;
  std::vector<int> m_silent;
  std::string m_address;
  std::thread m_thread;
};

std::string page(const std::string& body, const std::string& status = "200 OK") {
  return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\nConnection: close\r\n\r\n" +
         body;
}

TEST(Http, SeveralRequestsMoveOnWhileTheyAreAskedAbout) {
  const Server server([](const std::string& request) {
    if (request.starts_with("GET /a ")) return page("first");
    return page("lost", "404 Not Found");
  });
  const auto a = HttpRequest::Start(server.Address() + "/a"), b = HttpRequest::Start(server.Address() + "/b");
  for (int i = 0; i < 500 && !(a->IsDone() & b->IsDone()); i++)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_EQ(a->GetError(), "");
  EXPECT_EQ(a->GetText(), "first");
  EXPECT_EQ(a->GetProgress(), 1);
  EXPECT_EQ(b->GetStatus(), 404);
  EXPECT_NE(b->GetError(), "");
  EXPECT_EQ(b->GetText(), "lost");
}

TEST(Http, SendsVerbHeadersAndBody) {
  const Server server([](const std::string& request) { return page(request); });
  const auto sent = HttpRequest::Start(server.Address() + "/x", {"PUT", "{\"a\":1}", {{"X-Key", "k"}}});
  sent->Wait();
  EXPECT_TRUE(sent->GetText().starts_with("PUT /x ")) << sent->GetText();
  EXPECT_NE(sent->GetText().find("X-Key: k\r\n"), std::string::npos);
  EXPECT_TRUE(sent->GetText().ends_with("{\"a\":1}"));
}

TEST(Http, WhatGoesWrongEndsWithAReason) {
  const Server server([](const std::string& request) -> std::string {
    if (request.starts_with("GET /large")) return page(std::string(5000, 'x'));
    if (request.starts_with("GET /away"))
      return "HTTP/1.1 302 Found\r\nLocation: file:///etc/passwd\r\nContent-Length: 0\r\nConnection: close\r\n\r\n";
    if (request.starts_with("GET /cut")) return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf";
    return "";
  });
  HttpRequest::Options options;
  options.secondsWithoutProgress = 1;
  options.mostBytes = 4999;
  for (const std::string& url : {server.Address() + "/large", server.Address() + "/away", server.Address() + "/cut",
                                 server.Address() + "/silent", std::string("file:///etc/passwd"),
                                 std::string("127.0.0.1"), server.Address() + "/a\r\nX: y"}) {
    const auto request = HttpRequest::Start(url, options);
    request->Wait();
    EXPECT_NE(request->GetError(), "") << url;
    EXPECT_EQ(request->GetText().find("root:"), std::string::npos);
  }
  options.headers["X-Key"] = "k\r\nX-Other: z";
  EXPECT_NE(HttpRequest::Start(server.Address(), options)->GetError(), "");
}

}  // namespace
