#include "demo/server/ContentServer.h"

#include <httplib.h>
#include <sys/socket.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <mutex>
#include <thread>

#include "platform/io/file.h"

struct ContentServer::State {
  std::map<std::string, std::string> voices;
  httplib::Server http;
  std::thread thread;
  std::mutex lock;
  std::map<std::string, std::string> texts;  // by path
  int refusals = 0;
  std::map<std::string, int> refused;
};

namespace {

using Result = httplib::Server::HandlerResponse;
constexpr size_t kPiece = 1 << 18;  // of a large file, sent at once

// The library reads a whole file before it answers: with a large one clients wouldn't wait for that. They ask for all
// of it, or for the rest.
Result sendLarge(const std::string& path, const httplib::Request& request, httplib::Response& answer) {
  if (path.find("..") != path.npos || !platform::fileExists(path)) return Result::Unhandled;
  const int64_t size = platform::fileSize(path);
  const auto isRest = [&](const auto& range) { return range.first >= 0 && range.first < size && range.second < 0; };
  if (size < int64_t(kPiece) || !std::ranges::all_of(request.ranges, isRest)) return Result::Unhandled;
  const auto file = std::make_shared<std::ifstream>(path, std::ios::binary);
  answer.set_content_provider(
      size_t(size), "application/octet-stream", [file](size_t offset, size_t length, httplib::DataSink& to) {
        std::string piece(std::min(length, kPiece), 0);
        file->seekg(std::streamoff(offset));
        return file->read(piece.data(), std::streamsize(piece.size())) && to.write(piece.data(), piece.size());
      });
  return Result::Handled;
}

}  // namespace

ContentServer::ContentServer(const std::string& folder, const std::string& reports, int port)
    : state_(std::make_unique<State>()) {
  httplib::Server& http = state_->http;
  if (!http.set_mount_point("/", folder)) throw platform::IoError("there is no folder " + folder);
  http.set_pre_routing_handler([&state = *state_, folder](const httplib::Request& request, httplib::Response& answer) {
    const std::lock_guard lock(state.lock);
    const auto text = state.texts.find(request.path);
    if (state.refusals > 0 && request.path.starts_with("/StreamingAssets/"))
      if (const int before = state.refused[request.path]++; before < state.refusals) {
        answer.status = before % 2 == 0 ? 503 : 404;
        return Result::Handled;
      }
    if (text == state.texts.end()) return sendLarge(folder + request.path, request, answer);
    answer.set_content(text->second, "text/plain");
    return Result::Handled;
  });

  // Steps of the start, new devices, errors, logs.
  const auto report = [reports](const httplib::Request& request, httplib::Response& answer, size_t size = 0) {
    platform::appendFile(reports, request.method + " " + request.path + " " + std::to_string(size) + "\n");
    answer.set_content("ok", "text/plain");
  };
  // The library refuses long forms unless it may leave reading them to others.
  const auto posted = [report](const auto& request, auto& answer, const httplib::ContentReader& read) {
    size_t size = 0;
    const auto count = [&](const char*, size_t length) {
      size += length;
      return true;
    };
    request.is_multipart_form_data() ? read([](const auto&) { return true; }, count) : read(count);
    report(request, answer, size);
  };
  const auto asked = [report](const auto& request, auto& answer) { report(request, answer); };
  http.Get("/click", asked).Get("/", asked).Post("/pomex-client", posted).Post("/logs", posted);

  const std::string voice = R"(/voice/[\w-]+\.silk)";
  http.Put(voice, [&s = *state_](const httplib::Request& request, httplib::Response& answer) {
    const std::lock_guard hold(s.lock);
    if (!s.voices.emplace(request.path, request.body).second) answer.status = 409;
  });
  http.Get(voice, [&s = *state_](const httplib::Request& request, httplib::Response& answer) {
    const std::lock_guard hold(s.lock);
    if (const auto found = s.voices.find(request.path); found != s.voices.end())
      answer.set_content(found->second, "audio/wav");
    else
      answer.status = 404;
  });

  // Each connection has a thread to itself until it ends, and there are few: a start's many reports would keep files
  // waiting.
  http.set_keep_alive_max_count(1);
  int listener = -1;
  http.set_socket_options([&](int made) {
    const int yes = 1;
    ::setsockopt(listener = made, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);  // or the port stays taken for a minute
  });
  port_ = port > 0 && http.bind_to_port("127.0.0.1", port) ? port : http.bind_to_any_port("127.0.0.1");
  http.set_socket_options(nullptr);
  // Only five connections may wait by themselves. A start opens more at once, and a refused one tries again after a
  // whole second.
  if (port_ <= 0 || ::listen(listener, SOMAXCONN) != 0) throw platform::IoError("the content server has no port");
  state_->thread = std::thread([&http] { http.listen_after_bind(); });
}

ContentServer::~ContentServer() {
  state_->http.stop();
  state_->thread.join();
}

void ContentServer::serve(const std::string& path, const std::string& text) {
  const std::lock_guard lock(state_->lock);
  state_->texts[path] = text;
}

void ContentServer::refuse(int times) {
  const std::lock_guard lock(state_->lock);
  state_->refusals = times;
}
