/*
 * Lays out packs of files and the texts that announce them. A pack has a tag, the files with their
 * contents, and behind them a checksum for each; a packet of an update also gets the resource ids
 * at its end, a package of an installation doesn't. The sums of an update's packets become the
 * tail of its line in the version list.
 */
#include "demo/pack/UpdateFiles.h"

#include "core/streams/KerrowStream.h"
#include "platform/base/crypto.h"
#include "platform/base/number.h"
#include "resources/download/FilePack.h"

namespace client {

namespace {

Bytes packOf(const std::vector<PackedFile>& files, std::string_view tag) {
  Bytes pack;  // it can be large, so each file is copied only once
  size_t size = 0;
  // An estimate, with 100 bytes for the numbers and the checksum of a file. Should it be too low,
  // the vector grows by itself, at the price of another copy.
  for (const PackedFile& file : files) size += file.content.size() + file.name.size() + 100;
  pack.reserve(size);
  KerrowStream out;
  const auto append = [&](ByteView bytes) { pack.insert(pack.end(), bytes.begin(), bytes.end()); };
  const auto flush = [&] {
    append(out.GetBuffer());
    out.Reset();
  };
  out.WriteString(tag);
  out.WriteInt(int32_t(files.size()));
  for (const PackedFile& file : files) {
    out.WriteString(file.name);
    out.WriteInt(file.version);
    out.WriteInt(file.type);
    out.WriteInt(int32_t(file.content.size()));
    // The fields must reach the pack before the content does, or they would stand behind it.
    flush();
    append(file.content);
  }
  out.WriteShort(0);  // checksums follow
  out.WriteInt(0);
  out.WriteInt(int32_t(files.size()));
  for (const PackedFile& file : files) out.WriteString(md5(file.content));
  flush();
  return pack;
}

void writeIds(KerrowStream& out, const std::vector<int32_t>& ids) {
  out.WriteInt(int32_t(ids.size()));
  for (const int32_t id : ids) out.WriteInt(id);
}

}  // namespace

Bytes WriteUpdatePacket(const std::vector<PackedFile>& files) {
  Bytes packet = packOf(files, FilePack::VERSION_DIFF_TAG);
  std::vector<int32_t> ids;
  for (const PackedFile& file : files) ids.push_back(file.resid);
  KerrowStream end;
  writeIds(end, ids);
  packet.insert(packet.end(), end.GetBuffer().begin(), end.GetBuffer().end());
  return packet;
}

Bytes WriteInstalledPackage(const std::vector<PackedFile>& files) { return packOf(files, FilePack::PACK_HEADER); }

// Two packets of 10 and 20 bytes give "30 2 SUM1 10 SUM2 20": the whole size, the number of
// packets, then the sum and size of each.
std::string UpdateSums(const std::vector<Bytes>& packets) {
  uint64_t size = 0;
  std::string sums;
  for (const Bytes& packet : packets) {
    size += packet.size();
    sums += " " + md5(packet) + " " + toText(uint64_t(packet.size()));
  }
  return toText(size) + " " + toText(uint64_t(packets.size())) + sums;
}

std::string VersionListLine(int32_t from, int32_t to, const std::string& sums) {
  return toText(from) + " " + toText(to) + " " + sums + "\n";
}

Bytes WritePackDescription(const std::vector<InstalledPackage>& packages, const std::vector<int32_t>& extraResources,
                           bool hasExtraPackage) {
  KerrowStream out;
  out.WriteString("vrn_pack_desc");
  out.WriteInt(3);
  out.WriteBool(!packages.empty());
  out.WriteBool(!extraResources.empty());
  out.WriteBool(hasExtraPackage);
  out.WriteInt(0);
  out.WriteInt(int32_t(packages.size()));
  out.WriteInt(0);
  if (!packages.empty()) {
    // Both lists below are written just when their flags above are set, so flags and lists must
    // change together.
    out.WriteInt(int32_t(packages.size()));
    for (const InstalledPackage& package : packages) {
      out.WriteString(package.name);
      writeIds(out, package.resources);
    }
  }
  if (!extraResources.empty()) writeIds(out, extraResources);
  return out.PopBuffer();
}

}  // namespace client
