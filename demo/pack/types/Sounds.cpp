// Sounds, and the configuration that lists their events.
//
// A sound is a bank: a folder with a bank.json (platform/media/studio.h) and its files; an event is called like the
// last word of its path. The configuration's source is the master bank, which has the buses, VCAs and snapshots. For a
// client that plays plain clips each sound is one file, and its event is called like its row.
#include <algorithm>

#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "demo/pack/maps/JsonFields.h"
#include "demo/pack/types/Types.h"
#include "objects/sound/clips/CorvaSoundCollection.h"
#include "objects/sound/studio/BankCollection.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "tools/banks/BankFile.h"

namespace client {

Bytes PackBundle(PackJob& job);

namespace {

// What would not load in the client is refused here.
Bytes bankOf(const std::string& folder) {
  return Blaming(joinPath(folder, "bank.json"), [&] { return BankOfFolder(folder); });
}

// The studio passes over what it doesn't know, and such an event would be silent or deaf to the volumes, which the
// master bank names.
std::string pathOf(const Json& event, size_t index, const std::vector<std::string>& volumes) {
  std::string path, vca;
  std::vector<std::string> files;
  JsonFields::Read(event, "events[" + std::to_string(index) + "]", [&](JsonFields& f) {
    f.need("path", path)("files", files)("vca", vca);
    f.check(path.starts_with("event:/"), "path", "begins with event:/");
    const bool known = vca.empty() || volumes.empty() || std::ranges::count(volumes, vca);
    f.check(known, "vca", "is one of " + join(volumes, ", "));
    for (const char* other : {"3d", "loop", "volume", "fadeOut", "min", "max", "params"}) f.take(other);
  });
  return path;
}

Json bankIn(PackJob& job, const std::string& folder) {
  const std::string file = joinPath(folder, "bank.json");
  return Blaming(file, [&] { return parseJson(readText(job.use(file))); });
}

struct Event {
  std::string name, path;
  bool loops = false;
};

std::vector<Event> eventsOf(PackJob& job, const SourceRow& sound, const std::vector<std::string>& volumes = {}) {
  if (!folderExists(sound.source)) return {{toLower(sound.row->m_OrgName)}};
  const std::string file = joinPath(sound.source, "bank.json");
  const Json bank = bankIn(job, sound.source);
  std::vector<Event> all;
  for (const Json& event : bank["events"].items()) {
    const std::string path = Blaming(file, [&] { return pathOf(event, all.size(), volumes); });
    all.push_back({toLower(path.substr(path.rfind('/') + 1)), path, event["loop"].boolean()});
  }
  return all;
}

std::shared_ptr<SoundEvent> newEvent(const std::string& path) {
  if (path.empty()) return std::make_shared<CorvaSoundEvent>();
  const auto event = std::make_shared<FModEvent>();
  event->m_eventPath = path;
  return event;
}

}  // namespace

int32_t SoundOfEvent(PackJob& job, const std::string& name, bool* loops) {
  for (const SourceRow* one : job.ofType(eResType::eSound))
    for (const Event& event : eventsOf(job, *one)) {
      if (event.name != name) continue;
      if (loops) *loops = event.loops;
      return one->row->m_ResID;
    }
  return 0;
}

Bytes PackSound(PackJob& job) {
  return folderExists(job.source) ? UtilCompress::CompressInZlib(bankOf(job.source)) : PackBundle(job);
}

Bytes PackSoundConfig(PackJob& job) {
  BankCollection banks;
  CorvaSoundCollection clips;
  std::vector<std::string> volumes;
  const Json master = folderExists(job.source) ? bankIn(job, job.source) : Json();
  for (const Json& vca : master["vcas"].items()) volumes.push_back(vca.text());
  for (const SourceRow* one : job.ofType(eResType::eSound)) {
    SoundCollection& list = folderExists(one->source) ? static_cast<SoundCollection&>(banks) : clips;
    for (const auto& [name, path, loops] : eventsOf(job, *one, volumes)) {
      if (list.GetEvent(name)) throw SourceError(one->source, 0, "another event is called \"" + name + "\" too");
      const std::shared_ptr<SoundEvent> event = newEvent(path);
      event->setName(name);
      event->m_dataIndex = int32_t(list.m_soundDataList.size());
      list.m_soundEventMap.set(name, event);
    }
    SoundData& data = *list.m_soundDataList.emplace_back(std::make_shared<SoundData>());
    data.SetName(one->row->m_OrgName);
    data.m_resID = one->row->m_ResID;
  }
  KerrowStream out;
  if (clips.m_soundDataList.empty()) {
    banks.m_master.SetName("master");
    banks.m_master.m_data = bankOf(job.source);
    banks.Write(out);
  } else {
    if (!banks.m_soundDataList.empty())
      throw SourceError(job.sourceOf(eResType::eSound, clips.m_soundDataList[0]->m_name), 0,
                        "the other sounds are banks, so this must be a folder with a bank.json too");
    clips.Write(out);
  }
  return UtilCompress::CompressInZlib(out.PopBuffer());
}

}  // namespace client
