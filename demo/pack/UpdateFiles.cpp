#include "demo/pack/UpdateFiles.h"

#include "core/streams/KerrowStream.h"
#include "platform/base/crypto.h"
#include "platform/base/number.h"
#include "resources/download/FilePack.h"

namespace client {

namespace {

KerrowStream packOf(const std::vector<PackedFile>& files, std::string_view tag) {
  KerrowStream out;
  out.WriteString(tag);
  out.WriteInt(int32_t(files.size()));
  for (const PackedFile& file : files) {
    out.WriteString(file.name);
    out.WriteInt(file.version);
    out.WriteInt(file.type);
    out.WriteInt(int32_t(file.content.size()));
    out.Write(file.content);
  }
  out.WriteShort(0);  // checksums follow
  out.WriteInt(0);
  out.WriteInt(int32_t(files.size()));
  for (const PackedFile& file : files) out.WriteString(md5(file.content));
  return out;
}

void writeIds(KerrowStream& out, const std::vector<int32_t>& ids) {
  out.WriteInt(int32_t(ids.size()));
  for (const int32_t id : ids) out.WriteInt(id);
}

}  // namespace

Bytes WriteUpdatePacket(const std::vector<PackedFile>& files) {
  KerrowStream out = packOf(files, FilePack::VERSION_DIFF_TAG);
  std::vector<int32_t> ids;
  for (const PackedFile& file : files) ids.push_back(file.resid);
  writeIds(out, ids);
  return out.PopBuffer();
}

Bytes WriteInstalledPackage(const std::vector<PackedFile>& files) {
  return packOf(files, FilePack::PACK_HEADER).PopBuffer();
}

std::string VersionListLine(int32_t from, int32_t to, const std::vector<Bytes>& packets) {
  uint64_t size = 0;
  std::string sums;
  for (const Bytes& packet : packets) {
    size += packet.size();
    sums += " " + md5(packet) + " " + toText(uint64_t(packet.size()));
  }
  return toText(from) + " " + toText(to) + " " + toText(size) + " " + toText(uint64_t(packets.size())) + sums + "\n";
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
