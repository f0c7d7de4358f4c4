// Requests of the scripts to web services. The table LuaHttpManager hears the answer under the script's own number.
#include <map>
#include <vector>

#include "app/util/HttpUtils.h"
#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "luabridge/system/CommonBridge.h"
#include "platform/app/paths.h"
#include "platform/app/wall_clock.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/pack.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/io/url.h"
#include "resources/tables/EncryptResInfo.h"

namespace client {
namespace {

void answer(int32_t session, const std::optional<std::string>& text) {
  // A number of 0 or below means that no script waits for the answer, so nothing is called.
  if (session <= 0) return;
  // Only a missing text is an error. An empty text is an answer like others and goes to
  // OnHttpResponse.
  text ? CsCallLuaMgr::OnHttpResponse(session, *text) : CsCallLuaMgr::OnHttpError(session);
}

// Builds the line for the log with the query cut from the address. Callers that don't want the
// address there at all pass "".
std::string failure(const std::string& what, const std::string& url, const std::string& error) {
  return what + " url：" + withoutQuery(url) + "\n  error：" + error;
}

// Queries and answers hold tokens and accounts, so neither is logged.
void logAnswer(const std::string& url, const std::string& text) {
  CLog::Info("http返回");
  CLog::Info(withoutQuery(url));
  // Counts UTF-16 units, so a character beyond the basic plane counts as 2. A length of 199 is
  // logged, 200 isn't.
  if (const size_t length = utf16Length(text); length < 200) CLog::Info(toText(int64_t(length)));
}

std::optional<Bytes> DecompressFromGzip(ByteView packed) {
  try {
    // Damaged data makes inflate throw. The exception is turned into an empty result, which textOf
    // passes on and scripts that call this function directly get too.
    return inflate(packed, Packing::Gzip, HttpUtils::kMostText);
  } catch (const std::exception&) {
    logError("DecompressFromGzip get server list");
    return {};
  }
}

// An address with "isZip=1" is answered with packed text. Nothing when that is damaged.
std::optional<std::string> textOf(WebRequest& request, const std::string& url, bool log) {
  // An empty body isn't a valid gzip stream and would count as damaged, so it is returned as the
  // empty text it is.
  if (url.find("isZip=1") == url.npos || request.bytes().empty()) return request.text();
  if (log) CLog::Info("http bytes:" + toText(int64_t(request.bytes().size())));
  const auto plain = DecompressFromGzip(request.bytes());
  if (!plain) return {};
  return validUtf8(ByteView(*plain).text());
}

// The parameter logError hides the function of that name, so failures are logged through
// CLog::Error here. log turns on all the lines, logError only that of a failure. Unlike answer,
// this passes on a session of 0 or below as well.
void SendHttpRequest2(int32_t sessionID, std::string url, bool addRandom, bool log, bool logError) {
  if (log) CLog::Info("CommonBridge.SendHttpRequest");
  // Begins with "&", so the address needs a query already: "list?a=1" becomes "list?a=1&v=" and
  // the time. The address changes from second to second, so a cached answer to an older one
  // doesn't match.
  if (addRandom) url += "&v=" + timeText("yyyymmddhhmmss");
  if (log) CLog::Info(withoutQuery(url));
  // Everything is captured by copy, because the answer may come after this function has returned.
  HttpUtils::Inst().Get(url, [=](WebRequest& request, const Value&) {
    if (request.failed()) {
      if (log || logError) CLog::Error(failure("http请求错误", url, request.error()));
      return CsCallLuaMgr::OnHttpError(sessionID);
    }
    const auto text = textOf(request, url, log);
    if (log && text) logAnswer(url, *text);
    // The request can succeed and still end as an error for the script, namely when the packed
    // text was damaged.
    text ? CsCallLuaMgr::OnHttpResponse(sessionID, *text) : CsCallLuaMgr::OnHttpError(sessionID);
  });
}

void PostWWW(const std::string& postUrl, int32_t callid, const std::vector<std::string>& paramKeys,
             const std::vector<std::string>& paramDatas) {
  // Checked before the form is built, so nothing is sent on a mismatch. Three keys with two values
  // throw; two keys with three values send two fields and ignore the third value.
  if (paramDatas.size() < paramKeys.size()) throw OutOfRange("a field of the form has no value");
  WebForm form;
  for (size_t i = 0; i < paramKeys.size(); ++i) form.add(paramKeys[i], paramDatas[i]);
  HttpUtils::Inst().Post(postUrl, form, [=](WebRequest& request) {
    if (request.failed()) CLog::Error(failure("http pos 错误", "", request.error()));
    answer(callid, request.failed() ? std::nullopt : std::optional(request.text()));
  });
}

void PostWebRequestAsync(const std::string& postUrl, const std::string& paramData, const std::string& contentType,
                         const std::string& encoding, const std::string& responseEncoding, int32_t callid) {
  const auto answered = [=](const std::string& text, const std::string& error, const Value&) {
    if (!error.empty()) logError(failure("http pos 错误", "", error));
    // Success is judged by the error text alone: if there is one, the text that came with it is
    // dropped.
    answer(callid, error.empty() ? std::optional(text) : std::nullopt);
  };
  HttpUtils::Inst().PostWebRequestAsync(postUrl, paramData, contentType, encoding, responseEncoding, answered);
}

// Whoever asks for a text that is on its way waits for the same request.
void LuaCallCSLoadTextByUrl(const std::string& url, int32_t callBackId) {
  static std::map<std::string, std::vector<int32_t>> textLoadDic;
  auto& waiting = textLoadDic[url];
  waiting.push_back(callBackId);
  // Only the first to ask starts a request. If 7 and then 8 ask for the same address before the
  // answer, there is one Get, and both are called with its text.
  if (waiting.size() > 1) return;
  HttpUtils::Inst().Get(url, [url](WebRequest& request, const Value&) {
    // The list is taken out and its entry erased before any callback runs. A callback that asks
    // for the same address again thus starts a new request, instead of joining a list that is
    // already being served.
    const std::vector<int32_t> callbacks = std::move(textLoadDic[url]);
    textLoadDic.erase(url);
    if (request.failed()) {
      const std::string what = failure("http请求错误", url, request.error());
      CLog::Error(what);
      return logError(what);
    }
    logAnswer(url, request.text());
    for (const int32_t id : callbacks) CallBackManager::CallStringDelegate(id, request.text());
  });
}

// The installation's notice, if it has one; else "".
void LoadGainInfoNotice(int32_t callbackId) {
  const std::string name = "/gaininfonotice.json", to = BuildConfig::GetWritePath() + name;
  const auto loaded = [=](WebRequest& request) {
    std::string text;
    try {
      // A missing file is an ordinary case, so it is logged as information and not as an error.
      if (request.failed())
        logInfo("没有gaininfonotice文件，走原来的读表逻辑");
      else
        text = readText(to);
    } catch (const std::exception& e) {
      logError(std::string("gaininfonotice文件加载失败！") + e.what());
    }
    // Reached on every way through the code above, also when reading threw, so the script gets its
    // call with "" at least.
    CallBackManager::CallStringDelegate(callbackId, text);
  };
  // The file is first copied from the installation's assets to the write folder, from where the
  // callback reads it.
  HttpUtils::Inst().DownloadFile(assetsFolder() + name, to, loaded, false);
}

// As web forms write it: a blank is "+".
std::string EscapeURL(std::string_view token) {
  // "+" belongs to the list because it stands for a blank in the result: "a b+c" becomes
  // "a+b%2bc".
  constexpr std::string_view special = "@&;:<>=?'/\\!#%+$,{}|^[]\"`";
  std::string escaped;
  for (const char c : token) {
    if (c == ' ')
      escaped += '+';
    else if (c < 32 || c > 126 || special.find(c) != special.npos)
      escaped += "%" + toLower(hex(uint8_t(c), 2));
    else
      escaped += c;
  }
  return escaped;
}

}  // namespace

void describeHttp(LuaClass<CommonBridge>& c) {
  // The shorter form for scripts: failures are logged even if log is false.
  c.fn("SendHttpRequest", [](int32_t sessionID, const std::string& url, bool addRandom, bool log) {
    SendHttpRequest2(sessionID, url, addRandom, log, true);
  });
  c.fn("SendHttpRequest2", &SendHttpRequest2);
  c.fn("PostWWW", &PostWWW);
  // Takes no number from the script, so no answer goes back to it.
  c.fn("PostWebRequest",
       [](const std::string& url, const std::string& data) { HttpUtils::PostInBackground(url, data); });
  c.fn("PostWebRequestAsync", &PostWebRequestAsync);
  c.fn("LuaCallCSLoadTextByUrl", &LuaCallCSLoadTextByUrl).fn("LoadGainInfoNotice", &LoadGainInfoNotice);
  c.fn("DecompressFromGzip", &DecompressFromGzip);
  c.fn("Decode", [](ByteView) -> std::optional<Bytes> { return {}; });
  c.fn("EscapeURL", &EscapeURL);
  // The key is asked for at each call, so a change of it takes effect at once.
  c.fn("GetEncodeUrl",
       [](std::string_view url) { return EncryptResInfo::GetEncodeUrl(url, BuildConfig::GetCurPackResKey()); });
  c.fn("GetEncodeStr",
       [](std::string_view text) { return EncryptResInfo::PxFacadeEncodeStr(text, BuildConfig::GetCurPackResKey()); });
}

}  // namespace client
