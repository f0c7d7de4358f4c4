// What the interface costs: ./test --bench ui. A function for each concern, and a line for it in main.
#include "components/picking/Collider2DQuick.h"
#include "core/config/GlobalConfig.h"
#include "luabridge/Bridges.h"
#include "objects/UIObjectSingleton.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/gfx/text/font.h"
#include "platform/lua/state.h"
#include "platform/object/clone.h"
#include "platform/object/phases.h"
#include "platform/registry/tree.h"
#include "tests/bench.h"
#include "tests/ui/lists/list_world.h"
#include "tests/ui/stage.h"
#include "ui/events/UICamera.h"
#include "ui/lists/MyUIScrollView.h"
#include "ui/text/UILabel.h"
#include "ui/views/PrefabBinder.h"
#include "ui/views/UIResFacade.h"

using namespace client;

namespace {

// A frame without its picture, which says nothing under software drawing.
void updateOnly() {
  beginFrameTime();
  runUpdatePhase();
  runLatePhase();
}

uint32_t meshRevisions() {
  uint32_t sum = 0;
  for (const Ref<UIDrawCall>& dc : UIDrawCall::activeList())
    sum += dc->object().get<MeshFilter>()->sharedMesh()->revision();
  return sum;
}

// A thousand fields of a bag, each a sliced frame with an icon.
void quietFrames(Bench& bench) {
  UIStage stage(1280, 720);
  std::vector<UISprite*> all;
  for (int i = 0; i < 1000; ++i) {
    UISprite& field = stage.sprite("frame", Vec2(i % 40 * 30 - 600, i / 40 * 28 - 340), {28, 26});
    field.setSpriteType(eUISpriteType::eSliced);
    all.insert(all.end(), {&field, &stage.sprite("quarters", {}, {20, 20}, &field)});
  }
  updateOnly();
  const auto changeAll = [&] {
    for (UISprite* sprite : all) sprite->MarkAsChanged();
    updateOnly();
  };
  bench.atMost("a quiet frame of 2,000 widgets / one in which all change", 0.2, updateOnly, changeAll);
  const uint32_t before = meshRevisions();
  for (int i = 0; i < 10; ++i) updateOnly();
  bench.atMost("changes of meshes in quiet frames", 0, meshRevisions() - before);
}

// Frames around their neighbours, five levels deep.
void anchors(Bench& bench) {
  UIStage stage(1280, 720);
  std::vector<UIWidget*> frames;
  const Component* parent = nullptr;
  for (int i = 0; i < 500; ++i) {
    if (i % 5 == 0) parent = stage.panel.get();
    UISprite& target = stage.sprite("frame", Vec2(i, 0), {40, 30}, parent);
    UISprite& frame = stage.sprite("frame", {}, {9, 9}, parent);
    frame.SetAnchorGoAbs(target.owner(), -8, -8, 8, 8);
    frames.push_back(&frame);
    parent = &target;
  }
  updateOnly();
  const auto placed = [&](eAnchorUpdate when) {
    return [&frames, when] {
      for (UIWidget* frame : frames) frame->updateAnchors = when;
      for (int i = 0; i < 20; ++i) updateOnly();
    };
  };
  bench.atMost("frames with 500 anchors that follow all the time / that were placed once", 8,
               placed(eAnchorUpdate::eOnUpdate), placed(eAnchorUpdate::eOnEnable));
}

// Pages of a gallery: rows of a frame, an icon from one of three further atlases and a label, in nested clips.
void mergedDrawCalls(Bench& bench) {
  UIStage stage(1280, 720);
  UIAtlas* icons[] = {&stage.makeAtlas(), &stage.makeAtlas(), &stage.makeAtlas()};
  const UIPanel* panel = stage.panel.get();
  for (int level = 0; level < 4; ++level) {
    for (int row = 0; row < 6; ++row) {
      UISprite& frame = stage.sprite("frame", Vec2(0, row * 50 - 125), {300, 44}, panel);
      stage.sprite("quarters", {-120, 0}, {36, 36}, &frame).setAtlas(icons[row % 3]);
      UILabel& label = stage.widget<UILabel>({20, 0}, {200, 30}, &frame);
      label.setTrueTypeFont(&Font::builtIn());
      label.setText("Row " + std::to_string(row));
    }
    panel = &stage.subPanel({}, Vec2(600 - 50 * level), panel);
  }
  const auto drawCalls = [](bool merged) {
    GlobalConfig::s_bMergerUIDrawCall = merged;
    updateOnly();
    return double(UIDrawCall::activeList().size());
  };
  const double merged = drawCalls(true), plain = drawCalls(false);
  bench.atMost("merged draw calls / plain ones", 0.5, merged / plain);
}

// Words, tags and Chinese in a label of a chat's width. The Chinese comes last, because it ends breaking between words.
void wrapping(Bench& bench) {
  const TextSettings settings{.dynamicFont = &Font::builtIn(), .fontSize = 20, .regionWidth = 400, .encoding = true};
  const auto wrap = [&](size_t length) {
    std::u16string text;
    while (text.size() < length * 3 / 4) text += u"The [FFD802]bard[-] tunes his strings by the door ";
    while (text.size() < length) text += u"吟游诗人正在调试琴弦";
    return [&settings, text] {
      for (int i = 0; i < 20; ++i) benchmark::DoNotOptimize(WrapText(settings, text));
    };
  };
  bench.atMost("wrapping 2,000 characters / 200", 12, wrap(2000), wrap(200));
}

// A bag of a thousand fields, of which all or a tenth can be tapped.
void picks(Bench& bench) {
  UIStage stage(1280, 720);
  std::vector<Collider2DQuick*> fields;
  for (int i = 0; i < 1000; ++i) {
    SceneObject& field = stage.sprite("frame", Vec2(i % 40 * 30 - 600, i / 40 * 28 - 340), {28, 26}).object();
    PlumeTools::AddWidgetCollider(&field);
    fields.push_back(field.get<Collider2DQuick>());
  }
  updateOnly();
  int missed = 0;
  const auto among = [&](size_t count) {
    return [&, count] {
      for (size_t i = 0; i < fields.size(); ++i) fields[i]->setEnabled(i < count);
      for (int i = 0; i < 1000; ++i) missed += !UICamera::_Raycast({40 + i, 20, 0});
    };
  };
  bench.atMost("a pick among 1,000 colliders / among 100", 12, among(1000), among(100));
  bench.atMost("picks that found nothing", 0, missed);
}

// A view of 98 rows, each with a binder of its own, a frame and a label.
Json bigView() {
  const auto component = [](const ClassInfo& type, const std::string& fields) {
    return R"({"type": ")" + type.name() + R"(", "fields": {)" + fields + "}}";
  };
  const auto variable = [](int id, int node, const ClassInfo& type) {
    return R"({"Id": )" + toText(id) + R"(, "gObj": "#)" + toText(node) + R"(", "TypeName": ")" + type.name() + "\"}";
  };
  const ClassInfo &binder = classOf<PrefabBinder>(), &sprite = classOf<UISprite>(), &label = classOf<UILabel>();
  std::vector<std::string> rows, bound;
  for (int row = 1; row <= PrefabBinder::kLastId; ++row) {
    const int text = 1000 + row;
    bound.push_back(variable(row, row, binder));
    rows.push_back(
        R"({"name": "row", "layer": 5, "pos": [0, 40, 0], "id": )" + toText(row) + R"(, "components": [)" +
        component(sprite, R"("mSpriteName": "frame", "mType": "eSliced", "mWidth": 400, "mHeight": 36, "mDepth": 1)") +
        "," + component(binder, R"("Variables": [)" + variable(1, row, sprite) + "," + variable(2, text, label) + "]") +
        R"(], "children": [{"name": "text", "layer": 5, "id": )" + toText(text) + R"(, "components": [)" +
        component(label, R"("mText": "A row", "mFontSize": 22, "mWidth": 300, "mHeight": 30, "mDepth": 2)") + "]}]}");
  }
  return parseJson(R"({"name": "view", "active": false, "components": [)" +
                   component(binder, R"("Variables": [)" + join(bound, ",") + "]") + R"(], "children": [)" +
                   join(rows, ",") + "]}");
}

void viewsAndBinders(Bench& bench) {
  UIStage stage(1280, 720);
  const Json tree = bigView();
  SceneObject& view = stage.keep(readTree(tree));
  // Each is destroyed outside the measurement; kept, they would measure how fast the system hands out new memory.
  const auto seconds = [](const auto& make) {
    const auto start = std::chrono::steady_clock::now();
    SceneObject* made = make();
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
    destroyNow(made);
    freeDeadMemory();
    return took.count();
  };
  double copying = 1e9, reading = 1e9;
  for (int turn = 0; turn < 200; ++turn) {
    copying = std::min(copying, seconds([&] {
                         SceneObject* copy = clone(view);
                         copy->get<PrefabBinder>()->setIsPrefabRoot(true);
                         return copy;
                       }));
    reading = std::min(reading, seconds([&] { return readTree(tree); }));
  }
  bench.atMost("copying a view and building its binder / reading its tree", 0.5, copying / reading);

  UIObjectSingleton objects;
  LuaState lua;
  bindBridges(lua);
  const std::string findId = toText(UIResFacade::inst().CreateCellByGameObject(view));
  const auto calling = [&](const std::string& function, const std::string& arguments) {
    return [&lua, code = "local f = " + function + " for i = 1, 20000 do f(" + arguments + ") end"] {
      lua.run(code, "bench");
    };
  };
  bench.atMost("a getter through the binder / a bare function", 2,
               calling("luaBridge.UIBridge.UIWidgetBridge.width", findId + ", 5001"),
               calling("CCore.UI.UIUtilBridge.IsLocChange", "1, 2, 3, 4"));
  objects.UnInitSingleton();
}

// Forth and back through a reusable grid, with the script that fills its rows.
struct ScrollingRows : ListWorld {
  void TestBody() override {}
  void measure(Bench& bench) {
    run(R"(filled = 0
           list = require 'Core.List'.new(v.long, 'row', {show = function(item) item.text.text, filled = 'Row', filled + 1 end})
           list:set(100))");
    waitFor("filled > 0");
    auto& view = control<MyUIScrollView>("scroller");
    const auto through = [&](int rows) {
      return [&, rows] {
        run("list:set(" + std::to_string(rows) + ")");
        for (int step = 0; step < 200; ++step) {
          view.MoveRelative({0, step < 100 ? 70 : -70, 0});
          updateOnly();
        }
      };
    };
    bench.atMost("scrolling through 10,000 reusable rows / through 100", 1.3, through(10000), through(100));
    bench.check("the rows were filled", is("filled > 1000"));
  }
};

}  // namespace

int main() {
  Bench bench;
  quietFrames(bench);
  anchors(bench);
  mergedDrawCalls(bench);
  wrapping(bench);
  picks(bench);
  viewsAndBinders(bench);
  ScrollingRows().measure(bench);
  return bench.result();
}
