/*
 * Packs one faulty language file after another and checks that the error names the file, the line
 * and the mistake. A temporary folder holds a view with the single label "title" and the language
 * file, which is rewritten for each case. Both are handed to the job as rows, so the styles can be
 * held against the view. The engine classes are registered before the first job, and the pack
 * managers are ended after the last.
 */
#include <gtest/gtest.h>

#include "demo/pack/types/Types.h"
#include "engine/Classes.h"
#include "platform/app/paths.h"
#include "platform/io/file.h"
#include "tests/platform/app/temp_home.h"

using namespace client;

TEST(LanguageFiles, MistakesAreNamedByLine) {
  const std::pair<const char*, const char*> cases[] = {
      {R"("text": {})", "a language has \"fonts\""},
      {R"("images": {"-a": [{"text": "x", "fontName": "none"}]})", "there is no font \"none\""},
      {R"("styles": {"nowhere": {}})", "there is no view \"nowhere\""},
      {R"("styles": {"sign": {"name": {}}})", "the view \"sign\" has no label \"name\""},
      {R"("styles": {"sign": {"title": {"mFontSize": 20}}})", "a style has no \"mFontSize\""},
      {R"("styles": {"sign": {"title": {"fontSize": "big"}}})", "fontSize"},
      {R"("styles": {"sign": {"title": {"color": "#FF0000", "effectColor": "red"}}})", "\"red\" is no colour"},
  };
  const TempHome home;
  registerEngineClasses();
  const std::string folder = temporaryFolder(), view = folder + "/views/sign.view.json", file = folder + "/xx.json";
  replaceFile(view, std::string_view(R"({"children": [{"name": "title", "UILabel": {"mText": "Inn"}}]})"));
  const Sources content({folder, "demo/content"});
  const std::vector<SourceRow> rows{
      {std::make_shared<ResInfo>("language_xx", "custom/", 1, eResType::eCustom, 0, 262), file},
      {std::make_shared<ResInfo>("sign", "ui/", 1, eResType::ePlumeResource, 0, 115000001), view}};
  for (const auto& [member, fault] : cases) {
    replaceFile(file, "{\n" + std::string(member) + "}", false);
    PackJob job(rows[0], rows, content);
    try {
      FindPackType(eResType::eCustom)->pack(job);
      ADD_FAILURE() << member;
    } catch (const SourceError& e) {
      const std::string_view what = e.what();
      EXPECT_TRUE(what.starts_with(file + ":2: ") && what.find(fault) != what.npos) << what;
    }
  }
  EndPackManagers();
}
