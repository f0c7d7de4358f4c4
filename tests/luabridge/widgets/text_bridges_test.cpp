#include "engine/lua/CallBackManager.h"
#include "luabridge/Widgets.h"
#include "platform/gfx/render/renderer.h"
#include "platform/registry/invoke.h"
#include "tests/engine/scripts.h"
#include "tests/ui/stage.h"
#include "tests/ui/text/block_font.h"
#include "ui/text/UILabel.h"
#include "ui/text/input/UIInput.h"
#include "ui/text/printer/PlumeTextForScripts.h"
#include "ui/views/UIMaterial.h"

using namespace client;

namespace {

// One view, 1: part 1 is a label, 2 its font, 3 a field, 4 a material, 5 one without a renderer.
struct TextBridges : Scripts {
  UIStage stage{200, 100};
  UILabel& label = stage.widget<UILabel>({}, {100, 40});
  UIFont& font = addBlockFont(label.object());
  UIInput& field = stage.widget<UILabel>({}, {100, 40}).object().add<UIInput>();
  Material& shared = stage.keep(create<Material>(Shader::find("Unlit/Transparent Colored")));
  std::vector<Component*> parts{
      nullptr, &label, &font, &field, &field.object().add<UIMaterial>(), &label.object().add<UIMaterial>()};

  TextBridges() {
    label.setBitmapFont(&font);
    label.setFontSize(20);
    field.label = field.object().get<UILabel>();
    field.object().add<MeshRenderer>().setSharedMaterial(&shared);
    start();
    uiDirectory().exists = [](int32_t id) { return id == 1; };
    uiDirectory().component = [this](int32_t, int32_t id) { return size_t(id) < parts.size() ? parts[id] : nullptr; };
    run(R"(local B = luaBridge.UIBridge
           L, F, I, M, E = B.UILabelBridge, B.UIFontBridge, B.UIInputBridge, B.UIMaterialBridge, B.EventDelegateBridge)");
  }
  ~TextBridges() override { uiDirectory() = {}; }

  // Runs them in order.
  void expect(std::initializer_list<std::pair<const char*, const char*>> cases) {
    for (const auto& [code, result] : cases) {
      run(std::string("local ok, v = pcall(function() ") + code + " end) if ok then note(v) else note 'error' end");
      EXPECT_EQ(notes(), result) << code;
    }
  }
};

}  // namespace

TEST_F(TextBridges, Labels) {
  expect({
      {R"(L.textSet(1, 1, 'a\\nb') return L.printedSize(1, 1).y)", "40"},
      {"L.textSet(1, 1, nil) return #L.text(1, 1)", "0"},
      {"L.textSet(2, 1, 'x') L.textSet(1, 2, 'x')", "nil"},
      {"return L.text(1, 2)", "error"},
      {"L.multiLineSet(1, 1, false) return L.maxLineCount(1, 1)", "1"},
      {"L.effectStyleSet(1, 1, 3) return L.quadsPerCharacter(1, 1)", "9"},
      {"L.effectColorSet(1, 1, {1, 0.5, 0, 1}) return L.effectColor(1, 1).g", "0.5"},
      {"L.gradientTopSet(1, 1, {1, 1, 1})", "error"},
      {"L.textSet(1, 1, '[url=你]go[/url] on') return L.GetUrlAtPositionVec2(1, 1, -20, 0)", "你"},
      {"return L.GetUrlAtPositionVec2(1, 1, 20, 0)", "nil"},
      {"return L.GetLocalCorners(1, 1)[3].x", "50"},
      {"return L.Wrap(1, 1, 'too long for one line', '', 100)", "false"},
      {"L.multiLineSet(1, 1, true) return L.Wrap(1, 1, 'Lin 你好世界世界世界世界世', '', 40)", "true"},
      {"return L.CalculateOffsetToFit(1, 1, '你好世界你好世界你好世界')", "2"},
      {"return L.SubstringCalculateOffset(1, 1, '[b]你好世界', 1, 2)", "[b]好世"},
      {"return L.SubstringCalculateOffset(1, 1, '[b]a😀😀c', 2, 2)", "[b]😀"},
      {R"(L.supportEncodingSet(1, 1, false) L.textSet(1, 1, 'a\\nb') return #L.text(1, 1))", "4"},
      {"return L.SubstringCalculateOffset(1, 1, 'a😀😀c', 2, 2)", "😀"},
      {"return L.SubstringCalculateOffset(1, 1, 'abc', 2, 2)", "error"},
  });
  EXPECT_EQ(faults, "找不到Label 1 2\n");

  if (!findClass("PlumeText")) registerPlumeText();
  run("L.spacingXSet(1, 1, 7) L.UpdatePlumeText(1, 1)");
  EXPECT_EQ(accessStatic("PlumeText", "spacingX").text(), "7") << "scripts measure with it";
}

TEST_F(TextBridges, FontsAndMaterials) {
  expect({
      {"F.AddSymbol(1, 2, ':)', 'a') F.AddSymbol(1, 2, ':)', 'b') return F.UsesSprite(1, 2, 'a')", "false"},
      {"F.RenameSymbolBefore(1, 2, ':)', ':D') F.RemoveSymbol(1, 2, ':D') return F.hasSymbols(1, 2)", "false"},
      {"M.SetMainTexAlpha(1, 4, 0.5) M.SetMainTexAlpha(1, 1, 0)", "nil"},
      {"M.SetAlphaPropertyBlock(2, 4, 0.5)", "error"},
      {"M.SetAlphaPropertyBlock(1, 5, 0.5)", "nil"},
      {"M.SetMainTexAlpha(1, 5, 0.5)", "error"},
      {"M.SetMainTexOffset(1, 4, 0.25, 0) return M.GetTextureOffset(1, 4, '_MainTex').x", "0.25"},
      {"M.new():SetFloat(1, 4, '_Cut', 2) return M.new():GetFloat(1, 4, '_Cut')", "2"},
      {"M.SetFloat(1, 4, '_Cut', 2)", "error"},
  });
  EXPECT_EQ(shared.color().a, 0.5f);
}

TEST_F(TextBridges, FieldsReportUnderEachBridgesId) {
  expect({
      {"I.SetCharacterLimit(1, 3, 4) I.SetText(1, 3, '你好abc') return I.GetTextByteLength(1, 3)", "10"},
      {"I.AddChangeEventHandler(1, 3, 3) I.AddSubmitEventHandler(1, 3, 4) E.AddEventInputChangeHandler(1, 3, 5)",
       "nil"},
      {"I.SetSymbolStr(1, 3, '[FF0000]hi[-]') I.Submit(1, 3) return I.GetValue(1, 3)", "hi"},
      {"I.RemoveChangeEventHandler(1, 3, 0) E.RemoveEventInputChangeHandler(1, 3) I.SetValue(1, 3, 'x')", "nil"},
      {"I.SetSelected(1, 3, true) return I.GetIsSelected(1, 3)", "true"},
      {"I.RemoveFocus(1, 3) return I.GetSelected(1, 3)", "false"},
  });
  CallBackManager::Inst()->ExecuteAction();
  EXPECT_EQ(notes(), "CallEventCallbackDic 3; intBuffer0=3,5,4");
}
