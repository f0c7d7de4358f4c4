#include "resources/download/URLLoaderHttp.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <utility>

#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "platform/app/time.h"
#include "platform/base/console.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/io/http.h"
#include "resources/download/DownLoadHelperManager.h"
#include "resources/download/MD5Checker.h"
#include "resources/types/DynamicResource.h"

namespace client {

namespace {

// Milliseconds for an answer, and without a byte; it doubles with each attempt that fails.
constexpr int kTimeout = 2000, kLongestTimeout = 30000;
constexpr size_t kPiece = 102400;          // read at once
constexpr double kWait = 0.05, kMost = 2;  // seconds before the next attempt; it doubles
constexpr double kPatience = 10;           // seconds without a byte until that is trouble

// Something is wrong with the disk: no other server will help.
struct DiskFault : Error {
  using Error::Error;
};
// The server has another file, or one without an end.
struct TooLong : Error {
  using Error::Error;
};
template <class F>
auto onDisk(F f) {
  try {
    return f();
  } catch (const IoError& e) {
    throw DiskFault(e.what());
  }
}

HttpRequest requestFor(const std::string& url, int64_t begin, int timeout) {
  return {.url = url,
          .rangeBegin = begin > 0 ? begin : -1,
          .answerTimeout = timeout,
          .readTimeout = timeout,
          .http10 = equalsIgnoringCase(url.substr(0, 5), "https")};
}

}  // namespace

// A download on its worker.
struct URLLoaderHttp::Job {
  // Fixed when it starts.
  std::string path;
  std::vector<std::pair<std::string, int32_t>> urls;  // with their places in the list
  int64_t most = 0;                                   // bytes
  size_t current = 0;
  int timeout = kTimeout;

  // The main thread's wishes, and what it sees.
  std::atomic<bool> stop = false;
  std::atomic<int32_t> speed = 0;  // bytes a second; 0: no limit
  std::atomic<float> progress = 0;
  std::atomic<double> lastByte = secondsSinceStart();

  // The result.
  std::string md5, diskFault;
  int32_t server = 0;  // that it came from: its place in the list
  bool done = false;

  bool stopped() const { return stop || stopRequested(); }
  // It ends soon, also while it waits for a server.
  void end() {
    stop = true;
    const std::lock_guard guard(lock);
    if (answer) answer->abort();
  }
  std::string error() const {
    const std::lock_guard guard(lock);
    return lastError;
  }
  void run();

 private:
  // An answer that end() can reach.
  struct Answer : HttpStream {
    Job& job;
    Answer(Job& job, const HttpRequest& request) : HttpStream(request), job(job) { tell(this); }
    ~Answer() { tell(nullptr); }
    void begin() {
      if (job.stopped()) throw Aborted("");
      open();
    }
    void tell(HttpStream* mine) {
      const std::lock_guard guard(job.lock);
      job.answer = mine;
    }
  };
  void attempt(const std::string& url);
  int64_t sizeAt(const std::string& url) {
    if (told > 0) return told;
    Answer head(*this, requestFor(url, 0, timeout));
    head.begin();
    return told = std::max<int64_t>(head.length(), 0);
  }
  void keepTo(int64_t size, const std::string& url) const {
    if (size > most) throw TooLong("more than the " + toText(most) + " bytes that it may have: " + url);
  }
  void fail(const std::string& error) {
    const std::lock_guard guard(lock);
    lastError = error;
  }
  // What the speed allows counts from when it was set.
  struct Pace {
    int32_t speed;
    double begin = secondsSinceStart();
    int64_t received = 0;  // by then
  };
  size_t allowed(Pace& pace, int64_t received) const;

  mutable std::mutex lock;
  std::string lastError;
  HttpStream* answer = nullptr;
  int64_t told = 0;  // the file's size, by the first server that knew it
};

void URLLoaderHttp::Job::run() {
  if (path.empty()) {
    LDebug::Warning("DownLoadFile param url is null");
    return fail("http error");
  }
  double wait = kWait;
  while (!urls.empty()) {
    const auto [url, place] = urls[current %= urls.size()];
    const float before = progress;
    const auto leave = [&] { urls.erase(urls.begin() + ptrdiff_t(current--)); };
    try {
      attempt(url);
      md5 = MD5Checker::CountMD5ByFile(path);
      if (md5.empty()) throw IoError("another client has taken it away: " + path);
      server = place;
      progress = 1.01f;
      return;
    } catch (const DiskFault& e) {
      return fail(diskFault = e.what());
    } catch (const Aborted&) {
      return fail("http stop");
    } catch (const TooLong& e) {
      fail(e.what());
      deleteFile(path);
      leave();
    } catch (const HttpError& e) {
      fail(e.what());
      if (e.status == 403 || e.status == 404 || e.status == 410) leave();
      if (e.status == 416) deleteFile(path);  // what is here is no part of that file
    } catch (const std::exception& e) {
      fail(e.what());
    }
    LDebug::Warning("下载失败" + url + " ,error:" + error() + ", 切换CDN重试");
    ++current;
    timeout = std::min(2 * timeout, kLongestTimeout);
    if (progress > before) wait = kWait;
    for (const double end = secondsSinceStart() + wait; !stopped() && secondsSinceStart() < end;) sleepFor(0.01);
    wait = std::min(2 * wait, kMost);
  }
  if (fileExists(path) && fileSize(path) == 0) deleteFile(path);  // nobody had any of it
  fail(error().empty() ? "http url is null" : "http error " + error());
}

void URLLoaderHttp::Job::attempt(const std::string& url) {
  if (stopped()) throw Aborted("");
  FileStream file = onDisk([&] { return FileStream(path, FileStream::Append); });
  int64_t have = onDisk([&] { return file.size(); });
  const auto restart = [&] {
    onDisk([&] { file.resize(0); });
    have = 0;
  };
  {
    const LogAs routine(LogOrigin::Routine);  // an earlier run was ended meanwhile
    if (have > 0) LDebug::Warning("file exists:" + path + ", 当前文件大小为", have, "字节");
    const int64_t size = sizeAt(url);
    if (size > 0 && size == have) return LDebug::Log("资源本px地已下载px完成", url, " 1.01", 2);
    if (size < have) {  // or it isn't known
      LDebug::Warning("服务器px拿到的px文件大小" + toText(size) + " 比本地缓px存的大小", have,
                      "要小，本地缓存不px能断点续传，需要px重新下载");
      restart();
    }
  }

  Answer answer(*this, requestFor(url, have, timeout));
  answer.begin();
  if (have > 0 && !answer.header("Content-Range").starts_with("bytes " + toText(have) + "-")) {
    restart();
    if (answer.status() == 206) throw IoError("another part than the one that was asked for: " + url);
    // The server doesn't know ranges: this is the whole file.
  }
  const int64_t total = answer.length() < 0 ? 0 : have + answer.length();
  keepTo(total, url);
  const auto tell = [&] {
    if (total > 0) progress = std::max(progress.load(), float(double(have) / double(total)));
  };
  tell();
  Pace pace{speed};
  Bytes piece(kPiece);
  while (const size_t n = answer.read(piece.data(), allowed(pace, answer.received()))) {
    keepTo(have + int64_t(n), url);
    onDisk([&] { file.write(ByteView(piece.data(), n)); });
    have += int64_t(n);
    lastByte = secondsSinceStart();
    tell();
    if (stopped()) throw Aborted("");
  }
  onDisk([&] { file.close(); });
  if (answer.cut() || (total > 0 && have != total)) {
    LDebug::Warning("下载提px前终止, 稍后重试:" + url + " , size(" + toText(have) + ") / totalSize(", total, ")");
    throw IoError("网络原因, 下载px提前终止, 稍后自动重试: " + url);
  }
}

// How much may be read now; waits until it is something.
size_t URLLoaderHttp::Job::allowed(Pace& pace, int64_t received) const {
  for (;; sleepFor(0.001)) {
    if (const int32_t now = speed; now != pace.speed) pace = {now, secondsSinceStart(), received};
    if (received == 0 || pace.speed <= 0 || stopped()) return kPiece;
    const double due = (secondsSinceStart() - pace.begin) * pace.speed - double(received - pace.received);
    if (due >= 1) return size_t(std::min(due, double(kPiece)));
  }
}

URLLoaderHttp::~URLLoaderHttp() {
  if (m_job) m_job->end();
}

void URLLoaderHttp::Load(const ResourcePtr& res) {
  m_dyRes = res;
  m_job = std::make_shared<Job>();
  m_job->path = DataConfig::s_HttpsTempfilePath;
  m_job->most = DynamicResource::s_nMostBytes;
  for (int32_t place = 0; const std::string& url : DataConfig::s_vDynamicResPath) {
    if (!url.empty()) m_job->urls.emplace_back(url, place);
    ++place;
  }
  m_job->current = size_t(std::max(0, DataConfig::s_nCurUseHttpUrl));
  m_job->speed = GlobalConfig::s_nDownloadSpeed;
  ThreadPoolSingleton::Inst()->QueueWorkItem([job = m_job] { job->run(); },
                                             [job = m_job](int32_t) { job->done = true; }, eWorkerThreadType::eWorkerIO,
                                             "URLLoaderHttp");
}

ResourcePtr URLLoaderHttp::Update() {
  if (!m_dyRes) return nullptr;
  if (!m_job) return std::exchange(m_dyRes, nullptr);
  m_job->speed = GlobalConfig::s_nDownloadSpeed;
  m_dyRes->SetDownLoadProcess(m_job->progress);
  auto& res = static_cast<DynamicResource&>(*m_dyRes);
  const double silence = secondsSinceStart() - m_job->lastByte;
  res.m_strTrouble = silence > kPatience ? m_job->error() : "";
  const bool stopped = DataConfig::s_vDynamicResCanStopDownLoad && DownLoadHelperManager::s_bStopHttps;
  if (stopped || res.m_bDropped || (res.m_fPatience > 0 && silence > res.m_fPatience)) m_job->end();
  if (!m_job->done) return nullptr;
  if (m_job->md5.empty())
    LDebug::Warning(m_job->path + ": ", m_job->error());
  else
    DataConfig::s_nCurUseHttpUrl = m_job->server;
  res.m_strMD5 = m_job->md5;
  res.m_strDiskFault = m_job->diskFault;
  if (!m_dyRes->IsDestroyed()) m_dyRes->SetStream(std::make_shared<KerrowStream>(Bytes()));  // the data is the file
  m_job = nullptr;
  return nullptr;
}

}  // namespace client
