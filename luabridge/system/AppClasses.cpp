/*
 * Registers C++ classes with the Lua binding: a describe overload fills its LuaClass with the name
 * that scripts use and the functions, variables and values they can reach. Where a C++ signature
 * doesn't suit scripts, a small lambda adapts it, for instance by turning an optional script
 * function into a Delegate through callback. The helpers at the top keep one piece of state,
 * onLoadComplete, which has to change together with BuildConfig::OnLoadComplete, so both are set
 * through setOnLoadComplete.
 */
#include "luabridge/system/AppClasses.h"

#include <algorithm>
#include <map>

#include "app/util/HttpUtils.h"
#include "platform/base/console.h"
#include "platform/lua/shared.h"
#include "ui/controls/UIButton.h"

namespace client {
namespace {

// A script's function, or none, as a callback.
Delegate<void()> callback(const std::optional<LuaFunction>& function) {
  // No function gives an empty delegate, which is what the OnLoadComplete getter further down
  // tests for.
  if (!function) return nullptr;
  // The lambda holds its own copy of the LuaFunction. The parameter is only a reference to the
  // caller's optional, which may be gone when the callback runs.
  return [call = *function] { call.call(); };
}

// BuildConfig's callback as the scripts gave it.
LuaFunction onLoadComplete;
// Sets both forms at once: the LuaFunction that scripts read back and the delegate that C++ calls.
// With only one of them changed, scripts would read another function than the one that runs. No
// function clears both.
void setOnLoadComplete(std::optional<LuaFunction> loaded) {
  onLoadComplete = loaded.value_or(LuaFunction());
  BuildConfig::OnLoadComplete = callback(loaded);
}

// A function of the scripts that other scripts can call as the program does.
template <const auto& entryPoint, class R, class... A>
void add(LuaClass<CsCallLuaMgr>& c, const char* name, const LuaEntryPoint<R(A...)>&) {
  // The entry point is a template argument, so the lambda captures nothing and reaches the static
  // object itself at each call. The unnamed parameter only lets the compiler deduce R and A.
  c.fn(name, [](A... arguments) { return entryPoint(arguments...); });
}

template <class T>
void fillTable(LuaTable to, std::vector<T> values, int32_t count, int32_t first) {
  // The lower limit comes before the conversion to size_t: a count of -1 becomes 0, whereas
  // converting it first would give a huge size.
  to.fill(values, size_t(std::max(count, 0)), first);
}

}  // namespace

void describe(LuaClass<CsCallLuaMgr>& c) {
  using M = CsCallLuaMgr;
  c.name("CsCallLuaMgr");
// Each LUA_CALL entry of the included list becomes one add call, with the entry's name as the name
// for scripts. The table, function and guard of an entry aren't used here.
#define LUA_CALL(name, signature, table, function, guard) add<M::name>(c, #name, M::name);
#include "engine/lua/LuaCalls.inc"
#undef LUA_CALL
  c.fn("InitLuaTable", &M::InitLuaTable).fn("IsInitedTable", &M::IsInitedTable).fn("GetTrack", &M::GetTrack);
  c.fn("InstF_CloseSocketCon", &M::InstF_CloseSocketCon).fn("LuaCallCallTimer", &M::LuaCallCallTimer);
  // Scripts hand over the button, while the C++ function wants its normal sprite.
  c.fn("OnButtonClickSound", [](UIButton& button) { M::OnButtonClickSound(button.normalSprite()); });
  c.fn("LuaGlobalAlertMessage", &M::LuaGlobalAlertMessage).fn("CsCallCustomResLoaded", &M::CsCallCustomResLoaded);

  c.fn("SetListTableByLen", [](LuaTable to, ValueList values, int32_t count, int32_t first) {
    // One value that isn't a number sends the whole list through fillTable. An empty list counts
    // as all numbers and takes the other way.
    if (!std::ranges::all_of(values, &Value::isNumber)) return fillTable(to, values, count, first);
    std::vector<double> numbers;
    for (const Value& each : values) numbers.push_back(each.number());
    // Cuts the list to count and doesn't pad it: of 5 numbers, a count of 3 keeps 3, a count of 8
    // keeps 5 and a count of -1 keeps none. Without the min, resize would add zeros.
    numbers.resize(std::min(numbers.size(), size_t(std::max(count, 0))));
    fillNumbers<double>(to, numbers, first);
  });
  c.fn("SetStringByteListTableByLen", &fillTable<Bytes>);
  c.fn("SetLongListTable", [](LuaTable to, std::vector<int64_t> values, int32_t count, int32_t first) {
    M::SetLongListTable(to, values, count, first);
  });
  c.fn("SetStringByteListTableByLen2",
       [](LuaTable to, ByteView buffer, std::vector<int32_t> places, int32_t count, int32_t first) {
         M::SetStringByteListTableByLen2(to, buffer, places, count, first);
       });
  c.fn("SetDicTable", [](LuaTable to, std::map<std::string, std::string> values) {
    const detail::LuaCall call(to.core(), 0);
    // The table has to be on the stack before the loop, which finds it from there for every pair.
    to.push(call.L);
    for (const auto& [key, value] : values) {
      pushLua(call.context(), key);
      pushLua(call.context(), value);
      // Under the key and the value the table lies at -3. lua_rawset pops both, so the table is on
      // top again for the next pair. It calls no metamethods, and entries with keys not in the map
      // stay as they are.
      lua_rawset(call.L, -3);
    }
  });
}

void describe(LuaClass<LuaArrAccessAPI>& c) {
  using API = LuaArrAccessAPI;
  c.name("LuaArrAccessAPI").var("IsLuajit", &API::IsLuajit).fn("Init", &API::Init);
  c.fn("CreateLuaShareAccess", &API::CreateLuaShareAccess);
  // Ends in the same OnPin as the method of LuaArrAccess, but scripts give the table first and the
  // access second.
  c.fn("PinFunction", [](LuaTable table, LuaArrAccess& access) { access.OnPin(table); });
}

void describe(LuaClass<LuaArrAccess>& c) {
  c.name("LuaArrAccess").whole();
  c.fn("OnPin", [](LuaArrAccess& access, LuaTable table) { access.OnPin(table); });
}

void describe(LuaClass<CustomSingleton>& c) {
  c.name("Singleton").whole();
  // Both spellings get the same factory. The object is held by a shared_ptr, so it lives as long
  // as any owner of that pointer.
  for (const char* name : {"New", "new"})
    c.fn(name, [](bool bAutoUpdate, int32_t eup, int32_t eType) {
      return std::make_shared<CustomSingleton>(bAutoUpdate, eup, eType);
    });
  // The second argument is unnamed and unused; OnDeviceReCreate gets nullptr whatever the script
  // passes.
  c.fn("OnDeviceReCreate", [](CustomSingleton& self, Skip) { self.OnDeviceReCreate(nullptr); });
}

void describe(LuaClass<BuildConfig>& c) {
  c.name("CCore.Config.BuildConfig").whole();
  shareVariable(c, "BuildArgs", &BuildConfig::BuildArgs);
  shareVariable(c, "cdnIpAddressList", &BuildConfig::cdnIpAddressList);
  shareVariable(c, "cdnIpPortList", &BuildConfig::cdnIpPortList);
  // The getter asks the delegate first: if that is empty, scripts read an empty function, even if
  // onLoadComplete still holds an earlier one.
  c.value(
      "OnLoadComplete", [] { return BuildConfig::OnLoadComplete ? onLoadComplete : LuaFunction(); },
      &setOnLoadComplete);
  c.value("splite_packreskey", &BuildConfig::GetCurPackResKey);
  c.fn("LoadConfig", [](std::optional<LuaFunction> loaded) {
    // Stored first, because the next line passes on the delegate that is set here. A call without
    // a function therefore also drops the callback of an earlier call.
    setOnLoadComplete(loaded);
    BuildConfig::LoadConfig(BuildConfig::OnLoadComplete);
  });
}
void describe(LuaClass<SplitPackageConst>& c) {
  c.name("CCore.Config.SplitPackageConst").whole();
  shareVariable(c, "LOADING_STRING", &SplitPackageConst::LOADING_STRING);
}
void describe(LuaClass<MonoParams>& c) { c.name("MonoParams").whole(); }
void describe(LuaClass<StartConfig>& c) { c.name("CCore.Config.StartConfig").whole(); }

void describe(LuaClass<CLog>& c) {
  c.name("CCore.Log.CLogLib.CLog");
  c.fn("Debug", &CLog::Debug).fn("SDebug", &CLog::SDebug);
  // What scripts print shows on a quiet console too.
  const auto print = [](const std::string& str) {
    // Needs a name to live until the end of the lambda; a temporary would be destroyed before
    // CLog::Info runs.
    const LogAs answer(LogOrigin::Answer);
    CLog::Info(str);
  };
  c.fn("Info", print).fn("SInfo", &CLog::SInfo);
  c.fn("InfoU", print).fn("InfoNoLog", &CLog::InfoNoLog);
  c.fn("Warn", &CLog::Warn).fn("SWarn", &CLog::SWarn);
  c.fn("Error", &CLog::Error).fn("SError", &CLog::SError);
  c.fn("ErrorNoLog", &CLog::ErrorNoLog);
  c.fn("Dispose", &CLog::Dispose);
  c.fn("GetLogFiles", &CLog::GetLogFiles);
  c.fn("UploadFiles", [](const std::string& url, const std::string& roleID, std::optional<LuaFunction> onUploadComplete,
                         std::optional<LuaFunction> onError) {
    // CLog::UploadFiles only prepares the work, which HttpUtils then starts. Either script
    // function may be missing and then becomes an empty delegate.
    HttpUtils::Inst().start(CLog::UploadFiles(url, roleID, callback(onUploadComplete), callback(onError)));
  });
}

void describe(LuaClass<FileUtils>& c) {
  c.name("CCore.Util.FileUtils");
  c.fn("CreateFile", &FileUtils::CreateFile).fn("AppendFile", &FileUtils::AppendFile);
  c.fn("ReadFile", &FileUtils::ReadFile).fn("ReadFileToBase64", &FileUtils::ReadFileToBase64);
  c.fn("Base64StringToBytes", &FileUtils::Base64StringToBytes);
  c.fn("BytesToBase64String", &FileUtils::BytesToBase64String);
  c.fn("EnsureDirectory", &FileUtils::EnsureDirectory);
  c.fn("CopyFile", &FileUtils::CopyFile).fn("CopyFileOrDirectory", &FileUtils::CopyFileOrDirectory);
  c.fn("ReName", &FileUtils::ReName).fn("DeleteFile", &FileUtils::DeleteFile);
  c.fn("DeletePath", &FileUtils::DeletePath).fn("DeletePathFiles", &FileUtils::DeletePathFiles);
  c.fn("DeletePathAndCurr", &FileUtils::DeletePathAndCurr).fn("CreateEmptyPath", &FileUtils::CreateEmptyPath);
  c.fn("FindFile", &FileUtils::FindFile);
  c.fn("CombinePath", &FileUtils::CombinePath).fn("GetTimeUrl", &FileUtils::GetTimeUrl);
  c.fn("LogUnitPath", &FileUtils::LogUnitPath);
}

void describe(LuaClass<LogCatch>& c) {
  c.name("CCore.Log.LogCatch").whole();
  // Scripts have no requests of their own, so they name the address to ask.
  c.fn("OnHttpBack", [](LogCatch&, const std::string& url, const std::string& logName) {
    // The lambda copies logName, since the answer may come after this call has returned and the
    // script's string is gone. The LogCatch object itself plays no part.
    HttpUtils::Inst().Get(url, [logName](WebRequest& www, const Value&) { LogCatch::OnHttpBack(www, logName); });
  });
}

void describe(LuaClass<LoginBridge>& c) {
  c.name("CCore.Login.LoginBridge");
  c.fn("GetDirectoryPath", &LoginBridge::GetDirectoryPath);
  c.fn("LoadSavedInfo", &LoginBridge::LoadSavedInfo);
  c.fn("AppendInfo", &LoginBridge::AppendInfo).fn("SaveInfo", &LoginBridge::SaveInfo);
  c.fn("DeleteFile", &LoginBridge::DeleteFile);
  c.fn("SetStringPlayerPrefs", &LoginBridge::SetStringPlayerPrefs);
  c.fn("GetStringPlayerPrefs", &LoginBridge::GetStringPlayerPrefs);
  c.fn("ClearAllPrefs", &LoginBridge::ClearAllPrefs);
  c.fn("GetLocalIp", &LoginBridge::GetLocalIp);
}

void describe(LuaClass<ChatCacheUtil>& c) {
  c.name("CCore.ChatCacheUtil");
  c.fn("LoadCache", &ChatCacheUtil::LoadCache).fn("AddCache", &ChatCacheUtil::AddCache);
  c.fn("DeleteCache", &ChatCacheUtil::DeleteCache).fn("ClearCache", &ChatCacheUtil::ClearCache);
  c.fn("AddCacheToFile", &ChatCacheUtil::AddCacheToFile);
  c.fn("AddChannelCache", &ChatCacheUtil::AddChannelCache).fn("GetChannelCache", &ChatCacheUtil::GetChannelCache);
  c.fn("EecodeStr", &ChatCacheUtil::EecodeStr).fn("DecodeStr", &ChatCacheUtil::DecodeStr);
  c.value("CacheLineMax", [] { return ChatCacheUtil::CacheLineMax; });
  c.value("CachePath", [] { return std::string(ChatCacheUtil::CachePath); });
}

void describe(LuaClass<ClickStreamType>& c) {
  c.name("CCore.ClickStream.ClickStreamType");
  // The reference matters: var gets the address of the element in Steps(). With a copy, it would
  // get the address of a loop variable that ends with its turn.
  for (const int32_t& step : ClickStreamType::Steps()) {
    // Both ends belong to the range: 180510 and 180519 are left out, while 180509 and 180520 are
    // registered.
    const bool engineStep = step >= 180510 && step <= 180519;
    if (!engineStep) c.var(ClickStreamType::NameOf(step).c_str(), &step);
  }
  c.value("ToSdkId", [] { return ClickStreamType::ToSdkId(); });
}

}  // namespace client
