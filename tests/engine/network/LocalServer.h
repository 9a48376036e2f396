#pragma once
#include <algorithm>
#include <arpa/inet.h>
#include <atomic>
#include <chrono>
#include <functional>
#include <string>
#include <string_view>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

// A local server on a free port, which answers requests one after another with a function of the test.
class LocalServer {
 public:
  using Answer = std::function<std::string(const std::string& request)>;  // an empty answer keeps the connection open

  // With `speaksFirst` the server answers without waiting for a request, as the daytime protocol requires.
  explicit LocalServer(Answer answer, bool speaksFirst = false)
      : m_answer(std::move(answer)), m_speaksFirst(speaksFirst), m_socket(socket(AF_INET, SOCK_STREAM, 0)) {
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
  ~LocalServer() {
    shutdown(m_socket, SHUT_RDWR);
    m_thread.join();
    for (int client : m_silent) close(client);
    close(m_socket);
  }
  const std::string& Address() const { return m_address; }

  std::atomic<int> pause = 0;  // milliseconds between two bytes of an answer

 private:
  void Serve() {
    for (int client; (client = accept(m_socket, nullptr, nullptr)) >= 0;) {
      std::string request(m_speaksFirst ? 0 : 65536, '\0');
      if (!m_speaksFirst) request.resize(size_t(std::max<ssize_t>(0, recv(client, request.data(), request.size(), 0))));
      const std::string answer = m_answer(request);
      if (answer.empty()) {
        m_silent.push_back(client);
        continue;
      }
      Send(client, answer);
      close(client);
    }
  }
  void Send(int client, std::string_view answer) {
    while (!answer.empty()) {
      const ssize_t sent = send(client, answer.data(), pause > 0 ? 1 : answer.size(), MSG_NOSIGNAL);
      if (sent <= 0) return;  // the client has hung up
      answer.remove_prefix(size_t(sent));
      std::this_thread::sleep_for(std::chrono::milliseconds(pause));
    }
  }

  Answer m_answer;
  bool m_speaksFirst;
  int m_socket;
  std::vector<int> m_silent;
  std::string m_address;
  std::thread m_thread;
};

// An HTTP response with this body.
inline std::string page(const std::string& body, const std::string& status = "200 OK") {
  return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\nConnection: close\r\n\r\n" +
         body;
}
