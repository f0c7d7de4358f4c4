// ChatCacheUtil: the private conversations and the chat settings of each player on this device. Main thread.
//
// A conversation is one file, a line each message: its bytes as numbers, "97,98,99". Ids are two numbers, the low half
// first.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <unordered_map>

#include "core/Platform.h"
#include "platform/base/delegate.h"

namespace client {

class ChatCacheUtil {
 public:
  using Id = std::array<uint32_t, 2>;
  static constexpr int32_t CacheLineMax = 50;  // messages that are loaded
  static constexpr const char* CachePath = "/cc/";

  // Gives the last messages of earlier runs to the scripts, oldest first; once, until the conversation or all is
  // forgotten. Those that were added in this run the scripts have already.
  static void LoadCache(const Id& selfIDArr, const Id& targetIDArr, int32_t callBackID);
  static void AddCache(const Id& selfIDArr, const Id& targetIDArr, const std::string& jsonStr);
  static void DeleteCache(const Id& selfIDArr, const Id& targetIDArr);
  // A line to the end of any file, with its folder; false, and an error, when that fails.
  static bool AddCacheToFile(const std::string& str, const std::string& fileName, const std::string& obj);
  static void ClearCache() { cacheDic.clear(); }  // the files stay

  static void AddChannelCache(const Id& idArr, int32_t channelInfo, int32_t wifiInfo, int32_t fourGInfo);
  // The three numbers, "31,15,6" when none were saved.
  static std::string GetChannelCache(const Id& idArr);

  static std::string EecodeStr(const std::string& json);
  static std::string DecodeStr(const std::string& json);  // throws BadData
  static std::string ToKey(const Id& selfIDArr, const Id& targetIDArr);

  // Takes each message that LoadCache finds; whoever calls the scripts fills it.
  static inline Delegate<void(const std::string& json)> AddPrivateByJson;

 private:
  struct Conversation {
    int32_t lines = 0;    // loaded or written in this run; many trim the file
    int32_t earlier = 0;  // the file's first lines: from earlier runs, and not yet loaded
  };
  static Conversation& known(const std::string& key);
  static inline std::unordered_map<std::string, Conversation> cacheDic;
};

}  // namespace client
