/*
 * Asks the resource manager for loose files and for custom resources, and checks that each
 * accepted request is answered with the right text, also when the file is missing or the next
 * request is made inside the answer. The fixture writes files whose name is their text, and a
 * shared callback notes what arrives; the tests wait for a number of answers and then compare
 * them.
 */
#include "core/config/DataConfig.h"
#include "resources/types/DynamicResource.h"
#include "tests/resources/resource_world.h"

using namespace client;

namespace {

struct Dynamic : ResourceWorld {
  std::vector<std::string> got;
  StreamPtr last;
  OnDynamicResourceLoaded note = [this](const StreamPtr& stream) {
    last = stream;
    got.push_back(stream ? std::string(stream->GetBuffer().text()) : "none");
  };
  std::string file(const std::string& text) {
    const std::string path = folder + "/" + text;
    replaceFile(path, text);
    return path;
  }
  bool arrive(size_t n) {
    return framesUntil([&] { return got.size() >= n; });
  }
};

TEST_F(Dynamic, EachRequestIsAnsweredOnce) {
  const std::string a = file("a"), b = file("b");
  EXPECT_TRUE(resources.DownDynamicResource("a", a, false, note));
  // Refused requests must leave no answer behind: of these four calls two are accepted, so got
  // ends with two entries.
  EXPECT_FALSE(resources.DownDynamicResource("b", b, false, note));
  EXPECT_FALSE(resources.DownDynamicResource("b", b, false, nullptr));
  EXPECT_TRUE(resources.DownHttpDyResource("b", {b}, false, note));
  ASSERT_TRUE(arrive(2));
  EXPECT_EQ(got, (std::vector<std::string>{"a", "b"}));
  EXPECT_TRUE(last->IsInvalild());  // the bytes were lent

  // A missing file is an answer too, also when it is found out late, and the next request goes on.
  EXPECT_TRUE(resources.DownDynamicResource("", folder + "/missing", false, note));
  ASSERT_TRUE(arrive(3));
  EXPECT_EQ(got.back(), "none");
  // Two paths have the indexes 0 and 1, so 2 lies beyond them; the request is accepted all the
  // same and has to be answered.
  DataConfig::s_nCurUseHttpUrl = 2;
  EXPECT_TRUE(resources.DownHttpDyResource("", {a, b}, false, note));
  DataConfig::s_nCurUseHttpUrl = 0;
  ASSERT_TRUE(arrive(4));

  EXPECT_TRUE(resources.DownDynamicResource("a", a, false, note, 2, true));
  ASSERT_TRUE(arrive(5));
  frames(3);
  EXPECT_EQ(last->ReadNumString(1), "a");  // and now they were given
  EXPECT_EQ(got.size(), 5u);
}

TEST_F(Dynamic, OneRequestMayFollowFromAnother) {
  loadTable();
  const std::string path = file("again");
  OnDynamicResourceLoaded next = [&](const StreamPtr& stream) {
    note(stream);
    if (got.size() < 25) EXPECT_TRUE(resources.DownDynamicResource("", path, false, next, int32_t(got.size()) % 6));
  };
  // The null call starts the chain by noting "none"; 24 requests follow, until got holds 25 and no
  // further one is made.
  next(nullptr);
  ASSERT_TRUE(arrive(25));
  EXPECT_EQ(std::count(got.begin(), got.end(), "again"), 24);
  next = {};
}

TEST_F(Dynamic, ACustomFileIsReadInItsCallback) {
  add(261, eResType::eCustom, "words");
  add(262, eResType::eCustom, "");
  loadTable();
  std::string read;
  const OnResourceLoaded loaded = [&](const ResourcePtr& res) {
    read += res->GetStream()->GetBuffer().text();
    resources.UnLoadResource(res);
  };
  const ResourcePtr res = load(261, loaded), missing = load(262, loaded);
  ASSERT_TRUE(framesUntil([&] { return !read.empty() && missing->IsLoadEnd(); }));
  EXPECT_EQ(read, "words");
  EXPECT_FALSE(missing->IsLoaded());
  pass(0.1f);
  EXPECT_TRUE(res->IsDestroyed());
}

}  // namespace
