// A small interface for tests and measurements: a root whose units are the screen's pixels, its camera and panel, and
// an atlas.
//
//   UIStage stage(256, 128);
//   UISprite& frame = stage.sprite("frame", {0, 0}, {100, 40});
//   const Picture picture = stage.draw();       // runs a whole frame
#pragma once

#include <functional>
#include <mutex>

#include "engine/Classes.h"
#include "platform/app/loop.h"
#include "platform/app/screen.h"
#include "platform/base/image.h"
#include "platform/gfx/device/screen.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/services.h"
#include "ui/base/PlumeTools.h"
#include "ui/panels/UIDrawCall.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIRoot.h"
#include "ui/sprites/UISprite.h"

namespace client {

class UIStage {
 public:
  static constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1}, kYellow{1, 1, 0, 1};

  Ref<UIPanel> panel;  // on the root
  Ref<UIRoot> root;
  Ref<Camera> camera;  // clears to black
  // 16 pixels each: "white"; "quarters": red, green, blue, yellow clockwise from the bottom left; "frame": blue with a
  // border of 4 in red and corners in yellow.
  Ref<UIAtlas> atlas;

  UIStage(int width, int height) {
    static std::once_flag registered;
    std::call_once(registered, registerEngineClasses);
    setManualStep(1.0 / 50);
    setResolution(width, height, false);
    panel = &PlumeTools::CreateUIRoot(false, -1);
    root = panel->object().get<UIRoot>();
    root->minimumHeight = 2;
    root->UpdateScale();
    camera = panel->object().getInChildren<Camera>();
    camera->background = Color::black();
    atlas = &makeAtlas();
  }
  ~UIStage() {
    if (root) destroyNow(root->owner());
    for (const Ref<Object>& object : made_) destroyNow(object);
  }
  UIStage(const UIStage&) = delete;

  // --- Things to show. A place is that of the centre, from the middle of the parent.

  template <class W>
  W& widget(Vec2 at, glm::ivec2 size, const Component* parent = nullptr) {
    SceneObject& go = PlumeTools::AddChildStepLayer(parent ? parent->owner() : panel->owner());
    go.transform().setLocalPosition(Vec3(at, 0));
    W& added = go.add<W>();
    added.SetDimensions(size.x, size.y);
    added.setDepth(nextDepth_++);
    return added;
  }
  UISprite& sprite(const std::string& name, Vec2 at, glm::ivec2 size, const Component* parent = nullptr) {
    UISprite& added = widget<UISprite>(at, size, parent);
    added.setAtlas(atlas.get());
    added.setSpriteName(name);
    return added;
  }
  // It clips hard when it is given a size.
  UIPanel& subPanel(Vec2 at = {}, Vec2 size = {}, const Component* parent = nullptr) {
    UIPanel& added = PlumeTools::AddChild_Plume<UIPanel>(parent ? parent->owner() : panel->owner());
    added.transform().setLocalPosition(Vec3(at, 0));
    added.setDepth(nextDepth_++);
    if (size.x == 0) return added;
    added.setClipping(eClipping::eSoftClip);
    added.setBaseClipRegion({0, 0, size});
    added.setClipSoftness({0, 0});
    return added;
  }

  // x and y are pixels from the bottom left.
  Texture2D& paint(int width, int height, const std::function<Color(int x, int y)>& color) {
    Texture2D& texture = keep(create<Texture2D>(width, height));
    std::vector<Color> pixels;
    for (int i = 0; i < width * height; ++i) pixels.push_back(color(i % width, i / width));
    texture.setPixels(pixels);
    texture.apply();
    texture.setWrapMode(TextureWrap::Clamp);
    return texture;
  }
  // Another one like `atlas`, with a texture and a material of its own. Edges are repeated, as the packer does it.
  UIAtlas& makeAtlas(const char* shader = "Unlit/Transparent Colored") {
    Material& material = keep(create<Material>(Shader::find(shader)));
    material.setMainTexture(&paint(60, 20, [](int column, int row) {
      const int x = std::clamp(column % 20 - 2, 0, 15), y = std::clamp(row - 2, 0, 15);
      if (column < 20) return Color::white();
      if (column < 40) return x < 8 ? (y < 8 ? kRed : kGreen) : (y < 8 ? kYellow : kBlue);
      const int edges = (x < 4 || x >= 12) + (y < 4 || y >= 12);
      return edges == 0 ? kBlue : edges == 1 ? kRed : kYellow;
    }));
    UIAtlas& made = keep(SceneObject::make("atlas")).add<UIAtlas>();
    for (int i = 0; i < 2; ++i) made.setSpriteMaterial(&material);  // only an exchanged one's shader is asked
    for (const char* name : {"white", "quarters", "frame"}) {
      auto picture = std::make_shared<UISpriteData>();
      picture->name = name;
      picture->SetRect(2 + 20 * int32_t(made.spriteList().size()), 2, 16, 16);
      made.spriteList().push_back(picture);
    }
    made.GetSprite("frame")->SetBorder(4, 4, 4, 4);
    return made;
  }
  // It ends with the stage.
  template <class T>
  T& keep(T* object) {
    made_.push_back(object);
    return *object;
  }

  // --- Frames

  static Picture draw() {
    Picture picture;
    const Delegate<void()> read = [&] { picture = readScreen(); };
    frameSlots().endOfFrame.add(read);
    runFrame();
    frameSlots().endOfFrame.remove(read);
    return picture;
  }
  static UIDrawCall& drawCall(const UIPanel& of, size_t index = 0) {
    return *of.batches.drawCalls().at(index).drawCall;
  }

 private:
  int32_t nextDepth_ = 0;
  std::vector<Ref<Object>> made_;
};

}  // namespace client
