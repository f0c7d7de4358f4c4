// FilePack: a package of resource files: one of the installation (PACK_HEADER) or a packet of an update
// (VERSION_DIFF_TAG). Each file goes to where its resource looks for that version.
//
//   FilePack pack(path, FilePack::PACK_HEADER);      // throws BadData before anything is written
//   pack.Unpack(ResInfo::s_writablePath);            // all, or nothing and an exception
//
// Any thread, one at a time.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/streams/FileStreamProxy.h"

namespace client {

class KerrowStream;

class FilePack {
 public:
  static constexpr std::string_view PACK_HEADER = "vrn_pack", VERSION_DIFF_TAG = "vrn";

  struct File {
    std::string name;  // folder and file, without version and extension
    int32_t version, type, length;
    std::optional<std::string> md5;  // none when it isn't checked
    int64_t offset = 0;              // in the package
    std::string path;                // below the target folder
  };

  FilePack(const std::string& path, std::string_view tag);
  const std::vector<File>& Files() const { return m_files; }

  struct Options {
    bool keepExisting = false;  // as updates do: those of the right size and checksum aren't written again
    bool checkMD5 = true;
    int32_t restAfter = 0;  // lets others have the disk for a moment after so many files
  };
  void Unpack(const std::string& folder, const Options& options);
  void Unpack(const std::string& folder) { Unpack(folder, Options()); }

  // A packet of an update that lies in memory, unchecked. False, and nothing is written, when it is something else;
  // one that is cut short throws.
  static bool UnZipFromStream(KerrowStream& binStream, const std::string& saveDir);

 private:
  void readChecks(bool update);
  void write(const File& file, const std::string& target, const Options& options);

  const std::string m_path;
  FileStreamProxy m_stream;
  const std::string m_beside;  // follows the names of files until all are complete; its own
  std::vector<File> m_files;
  std::string m_checksFault;  // why its checksums are no good; counts only for those who check them
};

}  // namespace client
