/*
 * Fetches one file from the disk or a server and gives it to a Resource as a stream or an asset
 * bundle. A loader starts its work in its constructor; the caller polls isDone() until it is true
 * and then calls GiveTo(), which throws a fault met in the background. The background work holds
 * copies or shared state, not the Resource. Scrambled bytes are put right before they are unpacked
 * or made into a bundle.
 */
#include "resources/download/URLLoaders.h"

#include <algorithm>

#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "resources/download/ABFileStream.h"
#include "resources/download/MD5Checker.h"

namespace client {

namespace {

constexpr int kAnswerTimeout = 5000, kReadTimeout = 3000, kBundleTimeout = 60000;  // milliseconds
// Counts the changed bytes, not the stretch they lie in: with one byte in six changed, the last is
// at offset 2 + 6 * 99999 = 599996, and what follows is plain.
constexpr size_t kScrambledBytes = 100000;

bool isWeb(const std::string& url) { return url.starts_with("http"); }

// Throws BadData when it is damaged.
StreamPtr contentOf(Bytes file, bool packed, const std::string& address) {
  if (packed && file.empty()) throw BadData("the file is empty");  // as a power cut leaves it
  auto content = std::make_shared<KerrowStream>(std::move(file));
  try {
    if (packed) content->UncompressFromFunctionNameNew();
  } catch (const BadData& e) {
    throw BadData("multithread uncompress execption : " + address + ", " + e.what());
  }
  return content;
}

void give(Resource& res, StreamPtr content) {
  res.SkipCompressOnSetStream = true;
  res.SetStream(std::move(content));
  res.SkipCompressOnSetStream = false;
}

void give(Resource& res, const BundleRequest& request, const std::string& place) {
  if (!request.bundle()) throw BadData("m_req.assetBundle is null " + place);
  res.SetAB(request.bundle());
  res.TryLoadAB();
}

// Whether the packer may have scrambled the resource's file.
bool maySplit(Resource& res) {
  // A listed resource is judged by its type, a dynamic one by how its address ends. Yes only means
  // that a key is used; the file's first two bytes still decide.
  if (!res.IsDynamicRes()) return ResType::Type2ExtString(res.GetResInfo()->m_Type) == ResType::ResExt;
  const std::string url = res.GetFullUrl();
  return url.ends_with(ResType::ResExt) || url.ends_with(ResType::ResExtEnc());
}

// Where a downloaded copy is to lie; "" for none.
std::string copyPath(Resource& res) {
  const bool used = GlobalConfig::s_UseCache || GlobalConfig::s_NeedUnpackRes;
  return used && !res.IsDynamicRes() ? res.GetResInfo()->GetWritablePath() : "";
}

void keepCopy(const std::string& path, const Bytes& file) {
  if (path.empty() || fileExists(path)) return;
  try {
    replaceFile(path, file, false);
  } catch (const std::exception& e) {  // it is fetched again next time
    logError(std::string("a download can't be kept: ") + e.what());
  }
}

HttpRequest requestFor(const std::string& url, bool bundle) {
  return {.url = url,
          .answerTimeout = bundle ? kBundleTimeout : kAnswerTimeout,
          .readTimeout = bundle ? kBundleTimeout : kReadTimeout,
          .http10 = equalsIgnoringCase(url.substr(0, 5), "https"),
          .systemProxy = true};
}

}  // namespace

std::unique_ptr<URLLoaderBase> URLLoaderBase::Create(const std::string& url, Resource& res) {
  if (res.IsLoadAssetBundle()) {
    if (isWeb(url)) return std::make_unique<URLLoaderWebRequest>(url, res);
    return std::make_unique<URLLoader>(url, res);
  }
  if (isWeb(url)) return std::make_unique<URLLoaderEx>(url, res);
  return std::make_unique<URLLoaderFile>(url, res);
}

bool URLLoaderBase::DecodeVxFileStream(Bytes& file, ByteView key) {
  // An empty key means no unscrambling, and stopping here also keeps the modulo below from
  // dividing by zero.
  if (key.empty() || file.size() < 2 || file[0] != 0xFF || file[1] != 0xFF) return false;
  // With 15 bytes, offsets 2, 8 and 14 are changed with key bytes 0, 1 and 2; a shorter key starts
  // over. Dropping two bytes and adding two then leaves the length at 15.
  for (size_t i = 0; i < kScrambledBytes && 2 + 6 * i < file.size(); ++i) file[2 + 6 * i] ^= key[i % key.size()];
  file.erase(file.begin(), file.begin() + 2);
  file.resize(file.size() + 2);
  return true;
}

// Bytes from the disk

namespace {

auto reader(const std::string& path, Resource& res) {
  return [path, packed = res.Compress(), key = maySplit(res) ? ABFileStream::Key() : Bytes()] {
    Bytes file = readFile(path);
    URLLoaderBase::DecodeVxFileStream(file, key);
    return contentOf(std::move(file), packed, path);
  };
}

}  // namespace

URLLoaderFile::URLLoaderFile(const std::string& path, Resource& res) {
  // The worker shares m_file, so it can finish even when the loader has been deleted meanwhile.
  const auto read = [file = m_file, content = reader(path, res)] {
    try {
      file->content = content();
    } catch (const std::exception&) {
      file->fault = std::current_exception();
    }
    // Set after content and fault, as the main thread may read both once isDone() is true.
    file->done = true;
    file->done.notify_one();
  };
  // When the pool doesn't take the work it is done here, so that done becomes true in either case.
  if (!ThreadPoolSingleton::Inst()->QueueWorkItem(read, {}, eWorkerThreadType::eWorkerIO)) read();
}

bool URLLoaderFile::isDone() {
  if (manualClock()) m_file->done.wait(false);  // so that every run is the same
  return m_file->done;
}

void URLLoaderFile::GiveTo(Resource& res) {
  if (m_file->fault) std::rethrow_exception(m_file->fault);
  give(res, m_file->content);
}

void URLLoaderFile::Load(const std::string& path, Resource& res) { give(res, reader(path, res)()); }

// Bytes from a server

URLLoaderEx::URLLoaderEx(const std::string& url, Resource& res, bool keepsCopy)
    : m_request(requestFor(url, res.IsLoadAssetBundle())) {
  const bool bundle = res.IsLoadAssetBundle(), packed = !bundle && res.Compress();
  const Bytes key = bundle && maySplit(res) ? ABFileStream::Key() : Bytes();
  const std::string copy = keepsCopy ? copyPath(res) : "", sum = copy.empty() ? "" : res.GetResInfo()->m_MD5;
  // Without a copy the server's file may be another one than the table lists, but it isn't endless.
  if (const int64_t listed = res.IsDynamicRes() ? 0 : res.GetResInfo()->m_Size; listed > 0)
    m_request.setMostBytes(std::max<int64_t>(listed, 64 << 20));
  m_request.setDecoder([url, copy, sum, packed, key](Bytes file) -> std::any {
    try {
      // The sum is counted before unscrambling changes the bytes. Another file than the listed one
      // is still used, just not kept; without a sum nothing is compared.
      const bool isListed = sum.empty() || MD5Checker::Matches(sum, MD5Checker::CountMD5ByByteArray(file));
      if (!isListed) logWarning("it isn't the listed file: " + url);
      DecodeVxFileStream(file, key);
      // Gets a copy of the bytes because keepCopy() needs them afterwards, unscrambled but still
      // packed.
      StreamPtr content = contentOf(file, packed, url);  // a damaged one isn't kept
      if (isListed) keepCopy(copy, file);                // damage that doesn't show would stay for good
      return content;
    } catch (const BadData& e) {
      // Returned as a value, so that check() can find it by its type and throw it in the caller's
      // thread.
      return e;
    }
  });
  m_request.send();
}

void URLLoaderEx::check(const Resource& res) const {
  if (m_request.timedOut()) {
    if (!res.HasFailed()) logError("TimeoutCallback " + m_request.url());
    // With a status the server had begun to answer and the reading stalled; without one no answer
    // came.
    throw IoError(m_request.status() > 0 ? "read timeout" : "resp timeout");
  }
  if (m_request.failed()) throw IoError(m_request.error());
  if (const BadData* damage = m_request.decoded<BadData>()) throw *damage;
}

void URLLoaderEx::GiveTo(Resource& res) {
  check(res);
  give(res, *m_request.decoded<StreamPtr>());
}

URLLoader3W::URLLoader3W(const std::string& url, Resource& res)
    : m_loader(res.IsLoadAssetBundle() ? std::make_unique<URLLoaderWebRequest>(url, res, false)
                                       : std::make_unique<URLLoaderEx>(url, res, false)) {}

// Asset bundles

URLLoader::URLLoader(const std::string& path, Resource& res) : m_path(path) {
  // No throw here: without a request isDone() is true at once and GiveTo() reports the missing
  // file.
  if (!fileExists(path)) return;
  // Opening the file shows whether it is scrambled; such a one is read into the memory.
  if (ABFileStream(path).NeedDecode())
    m_request = std::make_unique<BundleRequest>(Bundle::idOf(path), [path] { return ABFileStream(path).ReadRest(); });
  else
    m_request = std::make_unique<BundleRequest>(path);
}

void URLLoader::GiveTo(Resource& res) {
  if (!m_request) throw FileNotFound("there is no file " + m_path);
  give(res, *m_request, m_path);
}

bool URLLoaderWebRequest::isDone() {
  // The download is followed by a second stage, making the bundle, which this call starts. After a
  // failure or with a damaged file there is nothing to make it from, and the loader is done
  // without one.
  if (!m_request.done() || m_request.failed() || m_request.decoded<BadData>()) return m_request.done();
  if (!m_bundle)
    m_bundle =
        std::make_unique<BundleRequest>(Bundle::idOf(m_request.url()), (*m_request.decoded<StreamPtr>())->PopBuffer());
  return m_bundle->done();
}

void URLLoaderWebRequest::GiveTo(Resource& res) {
  // Must come first, as m_bundle is null after a failed download.
  check(res);
  give(res, *m_bundle, m_request.url());
}

}  // namespace client
