// What the interface costs: ./test --bench ui. A function for each concern, and a line for it in main.
#include "core/config/GlobalConfig.h"
#include "platform/gfx/text/font.h"
#include "platform/object/phases.h"
#include "scene/picking/Collider2DQuick.h"
#include "tests/bench.h"
#include "tests/ui/stage.h"
#include "ui/events/UICamera.h"
#include "ui/text/UILabel.h"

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

}  // namespace

int main() {
  Bench bench;
  quietFrames(bench);
  mergedDrawCalls(bench);
  wrapping(bench);
  picks(bench);
  return bench.result();
}
