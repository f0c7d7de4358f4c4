// How DownLoadHelper fetches one file: a loader for each attempt, by where the file lies and what it is.
//
//   auto loader = URLLoaderBase::Create(url, *res);      // reads and unpacks beside the game
//   ...each frame:
//   if (loader->isDone()) loader->GiveTo(*res);          // throws when there is nothing good to give
//
// Deleting one ends it. Main thread only.
#pragma once

#include <atomic>
#include <exception>
#include <memory>
#include <string>

#include "platform/assets/bundle.h"
#include "platform/io/web_request.h"
#include "resources/Resource.h"

namespace client {

class URLLoaderBase {
 public:
  virtual ~URLLoaderBase() = default;
  // For a path or an http address.
  static std::unique_ptr<URLLoaderBase> Create(const std::string& url, Resource& res);

  virtual float progress() const { return 0; }
  virtual bool isDone() = 0;
  // BadData: the file is damaged; IoError: it can't be had.
  virtual void GiveTo(Resource& res) = 0;

  // Unscrambles a file of a split package in place: it begins with 0xFF 0xFF, which is dropped, every sixth byte is
  // XOR the next one of the key, and two zero bytes are put at the end. False, and unchanged, for other files.
  static bool DecodeVxFileStream(Bytes& file, ByteView key);
};

// Bytes from the disk.
class URLLoaderFile final : public URLLoaderBase {
 public:
  URLLoaderFile(const std::string& path, Resource& res);
  bool isDone() override;
  void GiveTo(Resource& res) override;
  // The same at once, in this call.
  static void Load(const std::string& path, Resource& res);

 private:
  struct File {
    StreamPtr content;
    std::exception_ptr fault;
    std::atomic<bool> done = false;
  };
  const std::shared_ptr<File> m_file = std::make_shared<File>();
};

// Bytes from a server. A copy is kept under the resource's writable path, so that it is fetched once; that must be the
// file of the resource table.
class URLLoaderEx : public URLLoaderBase {
 public:
  URLLoaderEx(const std::string& url, Resource& res, bool keepsCopy = true);
  float progress() const override { return m_request.progress(); }
  bool isDone() override { return m_request.done(); }
  void GiveTo(Resource& res) override;

 protected:
  void check(const Resource& res) const;
  WebRequest m_request;
};

// Bytes or an asset bundle from a server, as the resource wants; no copy is kept. For callers that make their own
// loader: Create() never chooses it.
class URLLoader3W final : public URLLoaderBase {
 public:
  URLLoader3W(const std::string& url, Resource& res);
  float progress() const override { return m_loader->progress(); }
  bool isDone() override { return m_loader->isDone(); }
  void GiveTo(Resource& res) override { m_loader->GiveTo(res); }

 private:
  std::unique_ptr<URLLoaderBase> m_loader;
};

// An asset bundle from the disk.
class URLLoader final : public URLLoaderBase {
 public:
  URLLoader(const std::string& path, Resource& res);
  float progress() const override { return m_request ? m_request->progress() : 0; }
  bool isDone() override { return !m_request || m_request->done(); }
  void GiveTo(Resource& res) override;

 private:
  const std::string m_path;
  std::unique_ptr<BundleRequest> m_request;  // none without the file
};

// An asset bundle from a server.
class URLLoaderWebRequest final : public URLLoaderEx {
 public:
  using URLLoaderEx::URLLoaderEx;
  bool isDone() override;
  void GiveTo(Resource& res) override;

 private:
  std::unique_ptr<BundleRequest> m_bundle;
};

}  // namespace client
