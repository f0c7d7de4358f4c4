/*
 * Stores each conversation as lines of byte numbers appended to its own file, and each set of
 * channel settings as a file of one line. LoadCache and AddCache both begin with known, which
 * counts the lines already in the file when cacheDic lacks the key, so that messages of earlier
 * runs can be told from new ones. LoadCache decodes the tail of the earlier lines for
 * AddPrivateByJson; AddCache appends and at times drops the oldest lines. The counters in cacheDic
 * must follow each change of the file.
 */
#include "core/storage/ChatCacheUtil.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "core/math/KerrowLong.h"
#include "platform/app/paths.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {
namespace {

// The trim starts at a count of 101 and drops 50 lines at once, so the file isn't rewritten for
// each message.
constexpr int32_t trimAt = 2 * ChatCacheUtil::CacheLineMax + 1;

std::string idText(const ChatCacheUtil::Id& id) { return KerrowLong(id[0], id[1]).ToStringByRadix(10); }
std::string conversationFile(const std::string& key) { return persistentFolder() + ChatCacheUtil::CachePath + key; }
std::string channelFile(const ChatCacheUtil::Id& id) { return persistentFolder() + "/cchannel/" + idText(id); }

// None for a missing file.
std::vector<std::string> linesOf(const std::string& file) {
  if (!fileExists(file)) return {};
  std::vector<std::string> lines = split(readText(file), "\n");
  if (lines.back().empty()) lines.pop_back();
  return lines;
}

std::optional<std::string> decoded(const std::string& line) {
  try {
    return ChatCacheUtil::DecodeStr(line);
  } catch (const BadData&) {
    return {};
  }
}

}  // namespace

// Must run before the first append to a conversation: a line written sooner would count as one of
// an earlier run, and LoadCache would give it to the scripts again.
ChatCacheUtil::Conversation& ChatCacheUtil::known(const std::string& key) {
  const auto found = cacheDic.find(key);
  if (found != cacheDic.end()) return found->second;
  const std::string file = conversationFile(key);
  const auto lines = int32_t(linesOf(file).size());
  // The empty text adds just a line end, so that the next message doesn't join the cut one.
  if (lines > 0 && !readText(file).ends_with('\n')) AddCacheToFile(file, "", "");  // a power failure has cut it
  return cacheDic[key] = {.earlier = lines};
}

void ChatCacheUtil::LoadCache(const Id& selfIDArr, const Id& targetIDArr, int32_t callBackID) {
  const std::string key = ToKey(selfIDArr, targetIDArr);
  Conversation& talk = known(key);
  // With earlier set to 0 a second call finds nothing to load; from here on these lines count
  // toward the trim.
  const auto earlier = size_t(std::exchange(talk.earlier, 0));
  talk.lines += int32_t(earlier);
  if (earlier == 0) return;
  const std::vector<std::string> lines = linesOf(conversationFile(key));
  // With 70 earlier lines the loop takes indexes 20 to 69; messages appended in this run start at
  // 70 and stay out.
  const size_t end = std::min(earlier, lines.size());
  for (size_t i = end - std::min(end, size_t(CacheLineMax)); i < end; ++i) try {
      if (const auto message = decoded(lines[i])) AddPrivateByJson(*message);
    } catch (const std::exception& e) {  // the scripts can't read half a message; the later ones still come
      logException("a stored chat message", e);
    }
}

bool ChatCacheUtil::AddCacheToFile(const std::string& str, const std::string& fileName, const std::string& obj) {
  try {
    appendFile(str + fileName, obj + "\n");
    return true;
  } catch (const IoError& e) {
    logError(e.what());
    return false;
  }
}

void ChatCacheUtil::AddCache(const Id& selfIDArr, const Id& targetIDArr, const std::string& jsonStr) try {
  const std::string key = ToKey(selfIDArr, targetIDArr), file = conversationFile(key);
  Conversation& talk = known(key);
  if (!AddCacheToFile(file, "", EecodeStr(jsonStr)) || ++talk.lines < trimAt) return;
  const std::vector<std::string> lines = linesOf(file);
  std::string rest;
  for (size_t i = CacheLineMax; i < lines.size(); ++i) rest += lines[i] + "\n";
  replaceFile(file, rest);
  talk.earlier = std::max(0, talk.earlier - CacheLineMax);
  talk.lines = CacheLineMax;
} catch (const IoError& e) {
  logError(e.what());
}

void ChatCacheUtil::DeleteCache(const Id& selfIDArr, const Id& targetIDArr) {
  const std::string key = ToKey(selfIDArr, targetIDArr);
  deleteFile(conversationFile(key));
  cacheDic.erase(key);
}

void ChatCacheUtil::AddChannelCache(const Id& idArr, int32_t channelInfo, int32_t wifiInfo, int32_t fourGInfo) {
  const std::string settings = toText(channelInfo) + "," + toText(wifiInfo) + "," + toText(fourGInfo);
  replaceFile(channelFile(idArr), EecodeStr(settings) + "\n");
}

std::string ChatCacheUtil::GetChannelCache(const Id& idArr) {
  const std::vector<std::string> lines = linesOf(channelFile(idArr));
  return (lines.empty() ? std::nullopt : decoded(lines[0])).value_or("31,15,6");
}

// A line end inside a message becomes the number 10, so a message can't break its line: "a", line
// end, "b" gives "97,10,98".
std::string ChatCacheUtil::EecodeStr(const std::string& json) {
  std::string line;
  for (const uint8_t byte : ByteView(json)) line.append(line.empty() ? "" : ",").append(toText(int32_t(byte)));
  return line;
}

std::string ChatCacheUtil::DecodeStr(const std::string& json) {
  std::string text;
  for (const std::string_view piece : splitViews(json, ",")) {
    const auto byte = parseInt32(piece);
    if (!byte) throw BadData("this line holds no message");
    text += char(*byte);
  }
  return validUtf8(text);
}

std::string ChatCacheUtil::ToKey(const Id& selfIDArr, const Id& targetIDArr) {
  return idText(selfIDArr) + "_" + idText(targetIDArr);
}

}  // namespace client
