#include "engine/network/Http.h"

#include <algorithm>
#include <curl/curl.h>
#include <mutex>

#include "engine/base/Maths.h"
#include "engine/base/Text.h"

// Each request owns its transfer and advances it when it is polled, so requests on different threads share no state.
struct HttpRequest::State {
  CURLM* transfers = nullptr;
  CURL* transfer = nullptr;
  curl_slist* headers = nullptr;
  std::string body, text, error;
  char reason[CURL_ERROR_SIZE] = "";
  size_t maxBytes = 0;
  long status = 0;
  float progress = 0;
  bool done = false;

  ~State() { Close(); }
  void Open(const std::string& url, const Options& options);
  bool AddHeaders(const Options& options);
  void Continue();
  void End(CURLcode result);
  void Fail(const std::string& what);
  void Close();

  static size_t Receive(char* bytes, size_t size, size_t count, void* user);
  static int Progress(void* user, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t);
};

static bool isWebAddress(std::string_view url) {
  const std::string scheme = toLower(url.substr(0, url.find(':')));
  return (scheme == "http" || scheme == "https") && url.substr(scheme.size()).starts_with("://");
}

// A line break in a header could inject another header or a second request.
static bool hasControls(std::string_view text) {
  return std::any_of(text.begin(), text.end(), [](char c) { return uint8_t(c) < 32 || c == 127; });
}

void HttpRequest::State::Open(const std::string& url, const Options& options) {
  static std::once_flag s_ready;
  std::call_once(s_ready, [] { curl_global_init(CURL_GLOBAL_DEFAULT); });
  if (!isWebAddress(url) || hasControls(url)) return Fail("not a web address: " + url);
  if (hasControls(options.verb) || !AddHeaders(options)) return Fail("the request contains control characters");

  transfers = curl_multi_init();
  transfer = curl_easy_init();
  if (!transfers || !transfer) return Fail("out of memory");
  body = options.body;
  maxBytes = options.maxBytes;
  const long timeout = std::max(1L, long(options.secondsWithoutProgress));
  const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(transfer, option, value); };
  set(CURLOPT_URL, url.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, 10L);
  set(CURLOPT_ACCEPT_ENCODING, "");  // every compression that libcurl can decode
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_CONNECTTIMEOUT, timeout);
  set(CURLOPT_TIMEOUT_MS, long(options.secondsInAll * 1000));
  set(CURLOPT_LOW_SPEED_TIME, timeout);
  set(CURLOPT_LOW_SPEED_LIMIT, 30L);  // bytes per second
  set(CURLOPT_HTTPHEADER, headers);
  set(CURLOPT_ERRORBUFFER, reason);
  set(CURLOPT_WRITEFUNCTION, &Receive);
  set(CURLOPT_WRITEDATA, this);
  set(CURLOPT_XFERINFOFUNCTION, &Progress);
  set(CURLOPT_XFERINFODATA, this);
  set(CURLOPT_NOPROGRESS, 0L);
  if (!body.empty() || options.verb == "POST") {
    set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body.size()));
    set(CURLOPT_POSTFIELDS, body.c_str());
  }
  if (options.verb == "HEAD")
    set(CURLOPT_NOBODY, 1L);
  else
    set(CURLOPT_CUSTOMREQUEST, options.verb.c_str());
  curl_multi_add_handle(transfers, transfer);
  Continue();
}

bool HttpRequest::State::AddHeaders(const Options& options) {
  for (const auto& [name, value] : options.headers) {
    if (hasControls(name) || hasControls(value)) return false;
    headers = curl_slist_append(headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
  }
  return true;
}

size_t HttpRequest::State::Receive(char* bytes, size_t size, size_t count, void* user) {
  State& state = *static_cast<State*>(user);
  if (state.text.size() + size * count > state.maxBytes) return 0;
  state.text.append(bytes, size * count);
  return size * count;
}

int HttpRequest::State::Progress(void* user, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
  if (total > 0) static_cast<State*>(user)->progress = clamp01(float(double(now) / double(total)));
  return 0;
}

void HttpRequest::State::Continue() {
  if (done) return;
  int running = 0;
  if (curl_multi_perform(transfers, &running) != CURLM_OK) return Fail("the transfer failed");
  int waiting = 0;
  while (const CURLMsg* message = curl_multi_info_read(transfers, &waiting))
    if (message->msg == CURLMSG_DONE) return End(message->data.result);
}

void HttpRequest::State::End(CURLcode result) {
  curl_easy_getinfo(transfer, CURLINFO_RESPONSE_CODE, &status);
  if (result == CURLE_WRITE_ERROR)
    Fail("the response is too large");
  else if (result != CURLE_OK)
    Fail(*reason ? reason : curl_easy_strerror(result));
  else if (status >= 400)
    Fail("the server answered with status " + std::to_string(status));
  progress = 1;
  done = true;
  Close();
}

void HttpRequest::State::Fail(const std::string& what) {
  error = what;
  done = true;
}

void HttpRequest::State::Close() {
  if (transfers && transfer) curl_multi_remove_handle(transfers, transfer);
  if (transfer) curl_easy_cleanup(transfer);
  if (transfers) curl_multi_cleanup(transfers);
  curl_slist_free_all(headers);
  transfer = nullptr;
  transfers = nullptr;
  headers = nullptr;
}

// ---- the request ----

std::shared_ptr<HttpRequest> HttpRequest::Start(const std::string& url) { return Start(url, Options()); }

std::shared_ptr<HttpRequest> HttpRequest::Start(const std::string& url, const Options& options) {
  auto request = std::make_shared<HttpRequest>();
  request->m_state->Open(url, options);
  return request;
}

HttpRequest::HttpRequest() : m_state(std::make_unique<State>()) {}
HttpRequest::~HttpRequest() = default;

bool HttpRequest::IsDone() const {
  m_state->Continue();
  return m_state->done;
}

const std::string& HttpRequest::GetError() const { return m_state->error; }
int HttpRequest::GetStatus() const { return int(m_state->status); }
const std::string& HttpRequest::GetText() const { return m_state->text; }
float HttpRequest::GetProgress() const { return m_state->progress; }

void HttpRequest::Wait() {
  while (!IsDone()) curl_multi_poll(m_state->transfers, nullptr, 0, 100, nullptr);
}
