/*
 * Runs the blocking clients, httpFetch() and HttpStream, and the frame-driven WebRequest against a
 * LocalServer whose paths answer well or badly. The blocking clients throw on failure; a
 * WebRequest keeps its failure as state and becomes done in runMainQueue(), so its tests have to
 * run frames, which finish() does. The settings connect, caFile and maxBody outlive a test, so the
 * fixture resets them at its end. Further servers with a certificate of their own stand in for
 * https hosts.
 */
#include "platform/io/http.h"

#include <gtest/gtest.h>

#include "platform/app/settings.h"
#include "platform/io/file.h"
#include "platform/io/main_queue.h"
#include "platform/io/thread.h"
#include "platform/io/url.h"
#include "platform/io/web_request.h"
#include "tests/local_server.h"

using namespace platform;

namespace {

using Answer = LocalServer::Answer;
using Request = LocalServer::Request;

// One good and many bad pages.
class HttpTest : public testing::Test {
 protected:
  HttpTest() {
    server.serve("/good", good);
    server.on("/whole", [this](const Request&) { return Answer{.body = good}; });  // ignores ranges
    // Announces 1000 bytes more than it sends, so the client can tell that the body ended early.
    server.on("/cut",
              [this](const Request&) { return Answer{.body = good, .announced = int64_t(good.size()) + 1000}; });
    server.on("/noLength", [this](const Request&) { return Answer{.body = good, .announced = -2}; });
    server.on("/silent", [](const Request&) { return Answer{.silent = true}; });
    // /slow holds back the whole answer and runs into answerTimeout, /stalls begins its answer and
    // runs into readTimeout.
    server.on("/slow", [](const Request&) { return Answer{.body = "late", .delay = 30}; });
    server.on("/stalls", [this](const Request&) { return Answer{.body = good, .pause = 30}; });
    server.on("/moved", [](const Request&) { return Answer{.status = 302, .headers = {"Location: /good"}}; });
    server.on("/circle", [](const Request&) { return Answer{.status = 302, .headers = {"Location: /circle"}}; });
    server.on("/post", [](const Request& r) {
      return Answer{.body = r.method + " " + r.headers.at("content-type") + " " + r.body};
    });
  }
  ~HttpTest() override {
    for (const char* name : {"connect", "caFile", "maxBody"}) setSetting(name, "");
  }

  static std::string fetch(const std::string& url) { return std::string(ByteView(httpFetch({.url = url})).text()); }

  // Runs frames until the request is done.
  static void finish(WebRequest& request) {
    // Gives up after 1000 rounds of 5 ms, about five seconds. A failed ASSERT leaves this helper
    // but not the test that called it.
    for (int i = 0; i < 1000 && !request.done(); ++i) {
      sleepFor(0.005);
      runMainQueue();
    }
    ASSERT_TRUE(request.done());
  }

  // Numbers in a row make lost, doubled or swapped pieces show; together they are 588,890 bytes.
  // The text stands before server, so it is destroyed after it and the handlers can use it to the
  // end.
  const std::string good = [] {
    std::string text;
    for (int i = 0; i < 100'000; ++i) text += std::to_string(i) + "\n";
    return text;
  }();
  LocalServer server;
};

TEST_F(HttpTest, BlockingClientReadsInPieces) {
  HttpStream answer({.url = server.url("/good")});
  answer.open();
  EXPECT_EQ(answer.status(), 200);
  EXPECT_EQ(answer.length(), int64_t(good.size()));
  EXPECT_EQ(answer.received(), 0);
  std::string text(good.size() + 10, 0);
  size_t size = 0;
  while (const size_t n = answer.read(text.data() + size, 10'000)) size += n;
  text.resize(size);
  EXPECT_TRUE(text == good);
  EXPECT_FALSE(answer.cut());

  HttpStream head({.url = server.url("/good"), .method = "HEAD"});
  head.open();
  EXPECT_EQ(head.length(), int64_t(good.size()));
  EXPECT_EQ(head.readAll().size(), 0u);

  HttpStream part({.url = server.url("/good"), .rangeBegin = 1000});
  EXPECT_TRUE(ByteView(part.readAll()).text() == good.substr(1000));
  EXPECT_EQ(part.status(), 206);
  EXPECT_EQ(part.header("Content-Range").substr(0, 11), "bytes 1000-");

  // A server may ignore the range; status 200 instead of 206 tells the caller that the body starts
  // at byte 0, not 1000.
  HttpStream ignored({.url = server.url("/whole"), .rangeBegin = 1000});
  ignored.open();
  EXPECT_EQ(ignored.status(), 200);

  EXPECT_EQ(fetch(server.url("/moved")), good);
  EXPECT_EQ(fetch(server.url("/noLength")), good);
  EXPECT_THROW(fetch(server.url("/circle")), IoError);
  // The calls above make at least eight requests, counting the redirect of /moved, so six
  // connections can't do without reuse.
  EXPECT_LE(server.connections(), 6u) << "connections are used again";
}

TEST_F(HttpTest, BlockingClientReportsEveryFailure) {
  try {
    fetch(server.url("/none"));
    ADD_FAILURE();
  } catch (const HttpError& e) {
    EXPECT_EQ(e.status, 404);
    EXPECT_STREQ(e.what(), ("HTTP/1.1 404 Not Found: " + server.url("/none")).c_str());
  }
  EXPECT_THROW(fetch(server.url("/silent")), IoError);
  EXPECT_THROW(fetch("http://127.0.0.1:1/"), IoError);
  EXPECT_THROW(fetch("file:///etc/passwd"), IoError);
  EXPECT_THROW(fetch("no address"), IoError);
  // The line break would end this header and start another, so the request is refused with
  // BadData.
  EXPECT_THROW(httpFetch({.url = server.url("/good"), .headers = {{"A", "b\r\nC: d"}}}), BadData);
  EXPECT_THROW(httpFetch({.url = server.url("/slow"), .answerTimeout = 100}), TimedOut);
  EXPECT_THROW(httpFetch({.url = server.url("/stalls"), .readTimeout = 100}), TimedOut);
  // httpFetch() treats a short body as an error, while HttpStream ends normally and tells it
  // through cut().
  EXPECT_THROW(httpFetch({.url = server.url("/cut")}), IoError);

  // Who wants to go on later keeps what has come.
  HttpStream cut({.url = server.url("/cut")});
  Bytes piece(1 << 20);
  while (cut.read(piece.data(), piece.size())) {
  }
  EXPECT_TRUE(cut.cut());
  EXPECT_EQ(cut.received(), int64_t(good.size()));
  EXPECT_EQ(cut.length(), int64_t(good.size()) + 1000);

  setSetting("maxBody", "1000");
  EXPECT_THROW(fetch(server.url("/good")), IoError);
  EXPECT_THROW(fetch(server.url("/noLength")), IoError);
}

TEST_F(HttpTest, AbortWakesTheReader) {
  HttpStream answer({.url = server.url("/stalls")});
  Thread other("other", [&] {
    sleepFor(0.1);
    answer.abort();
  });
  EXPECT_THROW(answer.readAll(), Aborted);
  // And so does the end of the program.
  std::atomic<bool> stopped = false;
  Thread worker("worker", [&] {
    try {
      httpFetch({.url = server.url("/slow")});
    } catch (const Aborted&) {
      stopped = true;
    }
  });
  // Gives the worker time to get into its fetch; stopping the threads then has to wake it, long
  // before /slow answers.
  sleepFor(0.05);
  EXPECT_TRUE(stopAllThreads(5));
  EXPECT_TRUE(stopped);
}

TEST_F(HttpTest, CertificatesAndRedirects) {
  LocalServer safe("content.example");
  safe.serve("/secret", "secret");
  safe.on("/down",
          [this](const Request&) { return Answer{.status = 302, .headers = {"Location: " + server.url("/good")}}; });
  server.on("/up", [](const Request&) {
    return Answer{.status = 302, .headers = {"Location: https://content.example/secret"}};
  });
  server.on("/upAndDown", [](const Request&) {
    return Answer{.status = 302, .headers = {"Location: https://content.example/down"}};
  });
  const std::string port = std::to_string(safe.port());
  // Leads both names to the local server without a name lookup, while the certificate is still
  // checked against the name in the address.
  setSetting("connect", "content.example:443 > 127.0.0.1:" + port + ", other.example:443 > 127.0.0.1:" + port);

  EXPECT_THROW(fetch("https://content.example/secret"), IoError) << "nobody vouches for it";
  setSetting("caFile", "/no/such/file.pem");
  try {
    fetch("https://content.example/secret");
    ADD_FAILURE();
  } catch (const IoError& e) {
    EXPECT_NE(std::string_view(e.what()).find("/no/such/file.pem"), std::string_view::npos) << e.what();
  }
  setSetting("caFile", safe.certificateFile());
  EXPECT_EQ(fetch("https://content.example/secret"), "secret");
  EXPECT_EQ(fetch(server.url("/up")), "secret");
  EXPECT_THROW(fetch("https://other.example/secret"), IoError) << "the certificate is another's";
  EXPECT_THROW(fetch("https://content.example/down"), IoError) << "from https to http";
  EXPECT_THROW(fetch(server.url("/upAndDown")), IoError) << "from https to http, a step later";
  // The refused steps down to http must stop before the request goes out, so the page was not
  // asked for.
  for (const Request& request : server.requests()) EXPECT_NE(request.path, "/good");
}

TEST_F(HttpTest, ARefusedCertificateSaysWhy) {
  const std::pair<long, BadCertificate> cases[] = {
      {-3600, BadCertificate::None}, {3600, BadCertificate::Time}, {-9000, BadCertificate::Time}};
  for (const auto& [validFrom, why] : cases) {
    LocalServer safe("content.example", validFrom);
    setSetting("connect", "content.example:443 > 127.0.0.1:" + std::to_string(safe.port()));
    for (const bool known : {false, true}) {  // a connection that was trusted once serves again
      setSetting("caFile", known ? safe.certificateFile() : "");
      WebRequest request("https://content.example/");
      request.send();
      finish(request);
      // Without a known issuer the answer is Other even if the time is wrong too, so the time
      // shows only once the issuer is known.
      EXPECT_EQ(request.badCertificate(), known ? why : BadCertificate::Other) << validFrom;
    }
  }
}

TEST_F(HttpTest, WebRequestIsDoneInALaterFrame) {
  WebRequest request(server.url("/good"));
  int calls = 0;
  request.send([&](WebRequest& r) { calls += r.done() && &r == &request; });
  // The answer has time to arrive, but done() changes in runMainQueue() and not in between, so
  // code in a frame sees one state.
  sleepFor(0.3);
  EXPECT_FALSE(request.done());
  finish(request);
  EXPECT_EQ(calls, 1);
  EXPECT_FALSE(request.failed());
  EXPECT_EQ(request.status(), 200);
  EXPECT_EQ(request.progress(), 1);
  EXPECT_TRUE(request.text() == good);
}

TEST_F(HttpTest, WebRequestFailures) {
  struct Case {
    std::string url;
    bool network;
    int status;
    std::string text;
  };
  // A 404 is an answer, so it fails without being a network error and keeps its text. /cut keeps
  // the status and the bytes that came, though it is a network error. Bad addresses also fail
  // through the request, not by an exception from send().
  const Case cases[] = {
      {server.url("/none"), false, 404, "nothing here"},
      {server.url("/silent"), true, 0, ""},
      {server.url("/slow"), true, 0, ""},
      {server.url("/cut"), true, 200, good},
      {"http://127.0.0.1:1/", true, 0, ""},
      {"ftp://127.0.0.1/", true, 0, ""},
      {"file:///no/such/file", true, 0, ""},
      {"", true, 0, ""},
  };
  for (const Case& c : cases) {
    WebRequest request(c.url);
    request.setTimeout(1);
    request.send();
    finish(request);
    EXPECT_TRUE(request.failed()) << c.url;
    EXPECT_EQ(request.networkError(), c.network) << c.url;
    EXPECT_EQ(request.status(), c.status) << c.url;
    EXPECT_TRUE(request.text() == c.text) << c.url;
  }
}

TEST_F(HttpTest, WebRequestGivesUpOnASilentServer) {
  for (const char* path : {"/slow", "/stalls"}) {
    const auto begun = std::chrono::steady_clock::now();
    WebRequest request(HttpRequest{.url = server.url(path), .answerTimeout = 1000, .readTimeout = 1000});
    request.send();
    finish(request);
    EXPECT_TRUE(request.networkError() && request.timedOut()) << path;
    EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::milliseconds(2500)) << path;
  }
}

TEST_F(HttpTest, WebRequestReadsFiles) {
  const std::string path = "/tmp/io-test-" + std::to_string(::getpid()) + " 图%41.txt";
  replaceFile(path, "content");
  // The name holds the three characters %41 as they are: unescaping the raw forms would look for A
  // instead. The last form is escaped, %2541 for %41, and its query has to be dropped.
  for (const std::string& url : {path, "file://" + path, "file://" + escapeUrl(path) + "?time=1"}) {
    WebRequest request(url);
    request.setDecoder([](const Bytes& bytes) -> std::any { return bytes.size(); });
    request.send();
    EXPECT_FALSE(request.done());
    finish(request);
    EXPECT_EQ(request.text(), "content") << url;
    ASSERT_TRUE(request.decoded<size_t>());
    EXPECT_EQ(*request.decoded<size_t>(), 7u);
  }
  deleteFile(path);
}

TEST_F(HttpTest, DeletedRequestCallsNobody) {
  int calls = 0;
  for (const char* path : {"/good", "/stalls", "/slow"}) {
    auto request = std::make_unique<WebRequest>(server.url(path));
    request->send([&](WebRequest&) { ++calls; });
    // The request dies at the end of this round, at a different stage for each path: /good has had
    // time to arrive, /stalls is in its body, /slow has no answer yet.
    sleepFor(0.05);
  }
  auto request = std::make_unique<WebRequest>(server.url("/good"));
  bool deleted = false;
  request->send([&](WebRequest&) {
    // The callback still writes to deleted after this, so its captures must outlive the request
    // that held it.
    request = nullptr;  // in its own callback
    deleted = true;
  });
  // finish() can't be used, as it would ask the deleted request whether it is done.
  for (int i = 0; i < 1000 && !deleted; ++i) {
    sleepFor(0.005);
    runMainQueue();
  }
  EXPECT_TRUE(deleted);
  EXPECT_EQ(calls, 0);
}

TEST_F(HttpTest, Forms) {
  WebForm form;
  form.add("name", "a b&c=图");
  form.add("empty", "");
  WebRequest fields(server.url("/post"), form);
  fields.send();
  finish(fields);
  // Without a file the form is URL-encoded: a space becomes %20, not +, and 图 its three UTF-8
  // bytes.
  EXPECT_EQ(fields.text(), "POST application/x-www-form-urlencoded name=a%20b%26c%3D%E5%9B%BE&empty=");

  form.addFile("file", ByteView("bytes").copy(), "a\".txt");
  WebRequest files(server.url("/post"), form);
  files.send();
  finish(files);
  const std::string text = files.text();
  const std::string start = "POST multipart/form-data; boundary=";
  ASSERT_EQ(text.substr(0, start.size()), start);
  const std::string line = "--" + text.substr(start.size(), text.find(' ', start.size()) - start.size());
  // The variable line is two dashes longer than the boundary, so minus 1 leads just past the space
  // before the body: a boundary of 10 characters gives 12 - 1 = 11.
  EXPECT_EQ(text.substr(start.size() + line.size() - 1),
            line + "\r\nContent-Disposition: form-data; name=\"name\"\r\n\r\na b&c=图\r\n" +  //
                line + "\r\nContent-Disposition: form-data; name=\"empty\"\r\n\r\n\r\n" +     //
                line + "\r\nContent-Disposition: form-data; name=\"file\"; filename=\"a%22.txt\"\r\n" +
                "Content-Type: application/octet-stream\r\n\r\nbytes\r\n" + line + "--\r\n");
}

}  // namespace
