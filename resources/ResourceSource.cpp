/*
 * Holds the one source that the resource system asks for files. Inst makes a PlainFiles on first
 * use, and again after SetInst was given none.
 */
#include "resources/ResourceSource.h"

#include "core/streams/FileHelper.h"
#include "resources/PlainFiles.h"

namespace client {

namespace {
std::unique_ptr<ResourceSource> s_inst;
}

ResourceSource& ResourceSource::Inst() {
  if (!s_inst) s_inst = std::make_unique<PlainFiles>();
  return *s_inst;
}
void ResourceSource::SetInst(std::unique_ptr<ResourceSource> source) { s_inst = std::move(source); }

int32_t ResourceSource::LoadVersion() { return FileHelper::LoadVersion(FileHelper::VersionPath()); }

}  // namespace client
