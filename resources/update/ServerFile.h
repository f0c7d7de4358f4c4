// ServerFile: brings one file after the other from the content servers into local files. The whole client has one such
// download at a time (ResourceSingleton::DownHttpDyResource); whoever comes too early asks again each frame.
//
//   m_file.Fetch(folder + name, name, bind<&UpdateChannel::OnPacketDownLoaded>(this));
//   ...each frame:
//   m_file.Update();
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/delegate.h"
#include "resources/Resource.h"

namespace client {

class ServerFile {
 public:
  // Hears the checksum of the complete file, or "" when it was stopped or no server has it.
  using OnDone = Delegate<void(const std::string& md5)>;

  ~ServerFile() { Drop(); }
  // Continues a partial file. In place of an earlier request, if there is one. A file of more bytes isn't taken. With a
  // patience it is given up after so many seconds without a byte, else only when no server has it.
  void Fetch(const std::string& path, const std::string& name, int64_t mostBytes, const OnDone& whenDone,
             double patience = 0);
  // From its beginning, for a file that may be in use: the new one takes its place when it is complete and has that
  // checksum, if one is told.
  void FetchAnew(const std::string& path, const std::string& name, int64_t mostBytes, const std::string& md5,
                 const OnDone& whenDone, double patience = 0);
  // For what a start waits for: there may be a newer release meanwhile, whose files can be had.
  static constexpr double kPatience = 60;
  // For a file whose size nobody has told.
  static constexpr int64_t kMostBytes = 1 << 30;
  void Update();
  // Nobody is told any more. A download that has begun ends and makes room for the next one; what is there stays.
  void Drop();

  // It was asked for and has its turn.
  bool HasBegun() const { return m_request && m_request->res; }
  float Progress() const;  // 0 to 0.99

  // What an update that has failed should say: `error`, unless the disk was at fault. Then it begins with kCannotSave.
  static std::string Blame(const std::string& error);
  static constexpr std::string_view kCannotSave = "缓存文件到本地失败，请检查空间或权限是否足够。";
  // Of the last download, or of what was done with it; the next one forgets it.
  static inline std::string s_DiskFault;

  // Why the servers have sent nothing for 10 seconds; "" while all is well. The download goes on trying.
  static std::string Trouble();
  // The next file is asked from the first server, not from the one that sent the last.
  static void BeginWithFirstServer();

  // The file's address on each of the servers of GlobalConfigIP.
  static std::vector<std::string> Urls(const std::string& name);

 private:
  struct Request {
    std::string path;
    std::vector<std::string> urls;
    int64_t mostBytes;
    OnDone whenDone;
    double patience;
    ResourcePtr res;  // once it has begun
  };
  std::shared_ptr<Request> m_request;
};

}  // namespace client
