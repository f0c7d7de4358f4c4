// Web requests against a server that misbehaves.
#include "app/sdk/SyloSDKInterface.h"
#include "app/util/HttpUtils.h"
#include "core/log/CLog.h"
#include "core/streams/ZipUtils.h"
#include "platform/app/paths.h"
#include "platform/app/settings.h"
#include "platform/assets/bundle.h"
#include "platform/base/image.h"
#include "platform/base/pack.h"
#include "platform/gfx/texture/texture.h"
#include "platform/media/audio_clip.h"
#include "platform/phone/plugin.h"
#include "tests/app/web_world.h"

using namespace client;

namespace {

struct HttpUtilsTest : WebWorld {
  const std::string folder = temporaryFolder() + "/http";
};

TEST_F(HttpUtilsTest, DownloadsReplaceAFileWholeOrNotAtAll) {
  // The cut answer below announces twice this length, so it breaks off after half of what was
  // promised.
  const std::string body(100'000, 'x');
  server.serve("/good", body);
  server.on("/moved", [](const Request&) { return Answer{.status = 302, .headers = {"Location: /good"}}; });
  server.on("/slow", [&](const Request&) { return Answer{.body = body, .pause = 0.2}; });
  server.on("/cut", [&](const Request&) { return Answer{.body = body, .announced = 200'000}; });
  server.on("/silent", [](const Request&) { return Answer{.silent = true}; });
  struct Case {
    std::string path, file;
    bool good;
  };
  // A target is either a new file in a folder that doesn't exist yet, a file with old content, a
  // missing file, or a folder, which no file can replace. The last one fails even though the
  // server's answer is good.
  const Case cases[] = {{"/good", "new/file", true}, {"/moved", "old", true},   {"/slow", "old", true},
                        {"/none", "old", false},     {"/cut", "old", false},    {"/silent", "old", false},
                        {"/none", "missing", false}, {"/good", "folder", false}};
  makeFolders(folder + "/folder");
  for (const Case& c : cases) {
    const std::string file = folder + "/" + c.file, url = server.url(c.path);
    if (c.file == "old") replaceFile(file, "old");
    // The request is looked at inside the callback, and just its outcome is carried out of it.
    bool done = false, failed = false;
    HttpUtils::Inst().DownloadFile(url, file, [&](WebRequest& r) {
      done = true;
      failed = r.failed();
    });
    waitUntil(done);
    EXPECT_EQ(failed, !c.good) << c.path;
    // What must be there afterwards: the whole body after a success, the old content after a
    // failure, or still no file where there was none.
    if (c.file != "folder")
      EXPECT_EQ(fileExists(file) ? readText(file) : "none", c.good ? body : c.file == "old" ? "old" : "none") << c.path;
    // An error is logged exactly for the failures. The console is cleared after each case, so an
    // earlier message can't be taken for a new one.
    EXPECT_EQ(console.find("_DownloadFile：" + url + "  \n Error:") != console.npos, !c.good) << c.path;
    console.clear();
  }
  // The one file is "old"; the other good download lies a folder deeper.
  EXPECT_EQ(listFiles(folder).size(), 1u);  // nothing half-written lies about
}

TEST_F(HttpUtilsTest, ADamagedArchiveIsRefused) {
  ZipWriter writer;
  writer.add("a.txt", Bytes(5000, 'a'), 0);
  Bytes archive = writer.finish();
  // Flips one bit inside the stored 5000 bytes. The archive's directory stays readable, so the
  // damage shows only when the content is checked against its checksum.
  archive[1000] ^= 1;
  server.serve("/damaged.zip", std::string(ByteView(archive).text()));
  bool done = false;
  HttpUtils::Inst().DownloadFile(server.url("/damaged.zip"), folder + "/damaged.zip",
                                 [&](WebRequest&) { done = true; });
  waitUntil(done);
  // The download itself succeeds, as the server sent what it announced. Unpacking is what throws,
  // and it must not leave the damaged file behind.
  EXPECT_THROW(ZipUtils::UnZip(folder + "/damaged.zip", folder + "/unzipped", true), BadData);
  EXPECT_FALSE(fileExists(folder + "/unzipped/a.txt"));
}

TEST_F(HttpUtilsTest, PicturesAndBundles) {
  const Bytes png = encodePng({2, 1, {255, 0, 0, 255, 0, 255, 0, 255}});
  server.serve("/icon.png", std::string(ByteView(png).text()));
  // A bundle is an archive here; the picture in it is loaded by its name without the extension.
  ZipWriter writer;
  writer.add("icon.png", png);
  server.serve("/icons_v2.assetbundle", std::string(ByteView(writer.finish()).text()));
  server.serve("/text", "no picture");

  int textures = 0, none = 0;
  bool done = false;
  const auto count = [&](const std::string&, Texture2D* texture) {
    ++(texture ? textures : none);
    done = true;
  };
  // A picture, a text that can't be decoded, and an address that doesn't exist. The callback comes
  // for all three, with null for the last two.
  for (const char* path : {"/icon.png", "/text", "/none"}) {
    HttpUtils::Inst().GetTextureStr(server.url(path), count, folder + "/pictures" + path);
    waitUntil(done);
    done = false;
  }
  EXPECT_EQ(textures, 1);
  EXPECT_EQ(none, 2);
  EXPECT_EQ(readFile(folder + "/pictures/icon.png"), png);
  // Just the real picture is stored. A stored text would be found again at the next request and
  // fail once more.
  EXPECT_EQ(listFiles(folder + "/pictures").size(), 1u);

  HttpUtils::Inst().GetAssetBundle(server.url("/icons_v2.assetbundle"), [&](Bundle* bundle) {
    done = true;
    ASSERT_TRUE(bundle);
    // The id is the file name without "_v2" and the extension.
    EXPECT_EQ(bundle->id(), "icons");
    EXPECT_TRUE(bundle->load<Texture2D>("icon"));
    bundle->unload(true);
  });
  waitUntil(done);

  const std::vector<int16_t> samples(480, 1000);
  server.serve("/beep.wav", std::string(ByteView(encodeWav(samples, 1, 48000)).text()));
  // The bundle's callback has left this true, and the wait below would end at once.
  done = false;
  // Unlike the textures, a failed sound makes no callback at all.
  HttpUtils::Inst().GetAudioClip(server.url("/text"), [](AudioClip*) { ADD_FAILURE(); });
  HttpUtils::Inst().GetAudioClip(server.url("/beep.wav"), [&](AudioClip* clip) {
    done = true;
    // 480 samples on one channel are 480 frames, or 10 ms at 48000 a second.
    EXPECT_EQ(clip->frames(), 480);
  });
  waitUntil(done);
}

TEST_F(HttpUtilsTest, PostedTextsStayOutOfTheLog) {
  server.on("/login", [](const Request& request) {
    // D6 D0 is 中 in both GB2312 and GBK. The server handles plain bytes, so the conversion both
    // ways is left to the client.
    return request.body.find("secret") == std::string::npos ? Answer{.status = 403} : Answer{.body = "token \xD6\xD0"};
  });
  std::string data, error, parm;
  bool done = false;
  const auto keep = [&](const std::string& d, const std::string& e, const Value& p) {
    data = d, error = e, parm = p.text(), done = true;
  };
  HttpUtils::Inst().PostWebRequestAsync(server.url("/login"), "secret 中", "", "gb2312", "gbk", keep, 7);
  waitUntil(done);
  EXPECT_EQ(data, "token 中");
  EXPECT_EQ(error, "");
  // The 7 is handed through to the callback untouched.
  EXPECT_EQ(parm, "7");
  // The body goes out in the charset that the header names; if the two differed, the server would
  // misread it.
  EXPECT_EQ(server.requests()[0].body, "secret \xD6\xD0");
  EXPECT_EQ(server.requests()[0].headers.at("content-type"), "application/x-www-form-urlencoded;charset=gb2312");
  done = false;
  HttpUtils::Inst().PostWebRequestAsync(server.url("/login"), "private", "", "", "", keep);
  waitUntil(done);
  // Without "secret" the server answers 403: the data is empty, and the error starts with the
  // address.
  EXPECT_EQ(data, "");
  EXPECT_TRUE(error.starts_with("url:" + server.url("/login") + " error:")) << error;
  EXPECT_NE(console.find("PostWebRequestAsync Data"), console.npos);
  EXPECT_NE(console.find("PostWebRequestAsync Error"), console.npos);
  // Covers the text that was sent, the answer and the text of the failed request. The log has the
  // headings checked above, but not the contents.
  for (const char* text : {"secret", "token", "private"}) EXPECT_EQ(console.find(text), console.npos) << text;
  // An unknown charset throws from the call itself and isn't told through a callback.
  EXPECT_THROW(HttpUtils::Inst().PostWebRequestAsync("http://x", "", "", "klingon"), Error);
}

TEST_F(HttpUtilsTest, OtherRequests) {
  server.on("/echo", [](const Request& request) { return Answer{.body = request.method + " " + request.body}; });
  std::string answers;
  bool done = false;
  const auto keep = [&](WebRequest& r) {
    answers += r.text() + " ";
    done = true;
  };
  HttpUtils::Inst().Get(
      server.url("/echo"),
      [&](WebRequest& r, const Value& parm) {
        answers += parm.text() + ":";
        keep(r);
      },
      "mine");
  waitUntil(done);
  WebForm form;
  form.add("a", "1 2");
  done = false;
  HttpUtils::Inst().Post(server.url("/echo"), form, keep);
  waitUntil(done);
  // The answer to the GET is "GET " with an empty body behind it, and keep() adds another space,
  // hence the two in a row.
  EXPECT_EQ(answers, "mine:GET  POST a=1%202 ");
  done = false;
  // The flag takes the result, so the wait ends only if the server has accepted the data.
  HttpUtils::Inst().Put(server.url("/echo"), Bytes{'x'}, [&](bool taken) { done = taken; }, "text/plain");
  waitUntil(done);
  EXPECT_EQ(server.requests().back().method, "PUT");

  plugin::setScript(parseJson(R"({"GetIMEI": {"text": "123"}})"));
  // The device's number is put on a line of its own in front of the text. A failed request gives
  // an empty string and doesn't throw.
  EXPECT_EQ(HttpUtils::PostWebRequest(server.url("/echo"), "text"), "POST IMEI:123\ntext");
  EXPECT_EQ(HttpUtils::PostWebRequest(server.url("/none"), "text"), "");
  // The script is shared by the whole program, so later tests need the usual one back.
  plugin::setScript(plugin::defaultScript());

  server.serve("/file", std::string(1234, 'x'));
  EXPECT_EQ(HttpUtils::GetFileContentLength(server.url("/file")), 1234);
  EXPECT_EQ(HttpUtils::GetFileContentLength(server.url("/none")), 0);
}

TEST_F(HttpUtilsTest, WhatIsPostedLastArrives) {
  HttpUtils::PostInBackground(server.url("/last"), "text");
  // Quitting waits for posts that are still under way. The check below therefore needs no wait of
  // its own, and without that a last message would be lost.
  HttpUtils::Inst().onQuit();
  EXPECT_EQ(server.requests().size(), 1u);
}

TEST_F(HttpUtilsTest, ThePublisherNumbersPurchases) {
  setSetting("sylo.billing", server.url(""));
  struct Case {
    Answer answer;
    const char* number;  // none: an error
  };
  // Only code 1 together with a text gives a number. A null, another code or an empty 204 answer
  // gives an empty one, which is no error. A missing transaction_id or a failed request throws.
  for (const Case& c : {Case{{.body = "{\"return_code\":1,\n\"transaction_id\":\"t1\"}"}, "t1"},
                        {{.body = R"({"return_code":1,"transaction_id":null})"}, ""},
                        {{.body = R"({"return_code":2,"transaction_id":"t1"})"}, ""},
                        {{.body = R"({"return_code":"no","transaction_id":"t1"})"}, ""},
                        {{.status = 204}, ""},
                        {{.body = R"({"return_code":1})"}, nullptr},
                        {{.status = 500}, nullptr}}) {
    // Any other body is answered with 400, so the cases with a number also show that the text is
    // posted unchanged.
    server.on("/v2/billing/tid", [&](const Request& r) { return r.body == "{}" ? c.answer : Answer{.status = 400}; });
    if (c.number)
      EXPECT_EQ(SyloSDKInterface::RequestTransactionID("{}"), c.number) << c.answer.body;
    else
      EXPECT_THROW(SyloSDKInterface::RequestTransactionID("{}"), Error) << c.answer.body;
  }
  setSetting("sylo.billing", "");
}

}  // namespace
