// Atlas sprites and texture widgets.
#include "core/LDebug.h"
#include "luabridge/Widgets.h"
#include "luabridge/widgets/Bridges.h"
#include "objects/photo/PhotoSingleton.h"
#include "platform/gfx/texture/render_texture.h"
#include "ui/sprites/UISprite.h"
#include "ui/sprites/UITexture.h"
#include "ui/views/UIResFacade.h"

namespace client {

namespace {

struct UISpriteBridge {};
void describe(LuaClass<UISpriteBridge>& c) {
  using S = UISprite;
  c.name("luaBridge.UIBridge.UISpriteBridge");
  Widgets<S> w(c);
  w.rw("spriteName", &S::spriteName, &S::setSpriteName, Guard::Both);
  // Only the sprite name is handed on. To give the sprite another atlas, scripts call setAtlas.
  c.fn("loadSpriteName",
       [](Ui<S, Guard::Both> s, std::string_view atlasName, const std::string& name) { s->setSpriteName(name); });
  // The atlas is taken from another sprite, so scripts never have to hold an atlas themselves.
  c.fn("setAtlas", [](Ui<S, Guard::Both> s, Ui<S> source) { s->setAtlas(source->atlas()); });
  c.fn("getAtlasName", [](Ui<S> s) { return Ref(s->atlas())->name(); });
  w.rw("name", &S::name, &S::setName).fn("isValid", &S::isValid);
  w.rw("applyGradient", &S::applyGradient, &S::setApplyGradient);
  w.rw("getSpriteType", "setSpriteType", &S::SpriteType, &S::setSpriteType);
  w.fn("GetBorder", &S::GetBorder).fn("GetPixelSize", &S::GetPixelSize);
  w.fn("GetMinWidth", &S::GetMinWidth).fn("GetMinHeight", &S::GetMinHeight);
  w.fn("GetDrawingDimensions", &S::GetDrawingDimensions).fn("GetPremultipliedAlpha", &S::GetPremultipliedAlpha);
  w.fn("MakePixelPerfect", &S::MakePixelPerfect);

  w.fn("SetIconEquipName", &S::setIconEquipName).fn("ClearIconFlowEffect", &S::ClearIconFlowEffect);
  // One name is registered twice, with either three or nine numbers after the sprite. The number
  // of arguments tells the two forms apart, so neither may get optional ones that make them
  // overlap.
  c.fn("SetIconFlowColor", [](Ui<S> s, int c1, int c2, int c3) { s->SetIconFlowColor(c1, c2, c3); });
  c.fn("SetIconFlowColor", [](Ui<S> s, int r1, int g1, int b1, int r2, int g2, int b2, int r3, int g3, int b3) {
    s->SetIconFlowColor(r1, g1, b1, r2, g2, b2, r3, g3, b3);
  });
}

void SetMainTexture(Ui<UITexture, Guard::Find> t, int32_t textureFindId, int32_t alphaFindId, bool isChangeAlpha) {
  Texture* main = UIResFacade::GetTextureByFindId(textureFindId);
  // With isChangeAlpha an alpha id of 0 takes the alpha texture away, and another id is looked up.
  // Without it the alpha texture is left alone. If there is one, an error is logged, but the main
  // texture is still replaced below.
  if (isChangeAlpha)
    t->SetAlphaTexture(alphaFindId != 0 ? UIResFacade::GetTextureByFindId(alphaFindId) : nullptr);
  else if (const Texture* alpha = t->GetAlphaTexture())
    LDebug::Error("不允许把有alpha通道的Texture切换成非alpha通道的！！！" + t->name() + "  UITex.GetAlphaTexture():",
                  alpha->name());
  // Needed wherever a script gives the widget another picture; SetMainTextureByPhoto does the same
  // before it sets its own.
  forgetWebPicture(*t);
  t->SetMainTexture(main);
}

struct UITextureBridge {};
void describe(LuaClass<UITextureBridge>& c) {
  using T = UITexture;
  c.name("luaBridge.UIBridge.UITextureBridge");
  Widgets<T> w(c);
  w.fn("GetPremultipliedAlpha", &T::GetPremultipliedAlpha).fn("GetDrawingDimensions", &T::GetDrawingDimensions);
  w.rw("fixedAspect", &T::fixedAspect, &T::setFixedAspect).fn("MakePixelPerfect", &T::MakePixelPerfect);
  w.fn("GetBorder", &T::GetBorder);
  c.fn("SetBorder", [](Ui<T> t, float x, float y, float z, float w) { t->SetBorder({x, y, z, w}); });
  c.fn("setSize", [](Ui<T> t, int32_t width, int32_t height) {
    // The size is set on the UIWidget that the object returns, which needn't be this texture if
    // the object holds several widgets.
    UIWidget& first = *t->object().get<UIWidget>();
    first.setWidth(width);
    first.setHeight(height);
  });
  // Gives the size of the picture, not of the widget: a picture of 1024 by 512 shown at 200 by 100
  // answers 1024 and 512. It therefore doesn't read back what setSize wrote, and the widget needs
  // a main texture.
  c.fn("GetSize", [](Ui<T> t) {
    const Ref<Texture> texture = t->GetMainTexture();
    return Vec2(texture->width(), texture->height());
  });
  c.fn("SetUVRect",
       [](Ui<T, Guard::Find> t, float x, float y, float width, float height) { t->setUvRect({x, y, width, height}); });
  c.fn("SetMainTexture", &SetMainTexture);
  c.fn("SetMainTextureByPhoto", [](Ui<T, Guard::Find> t, int32_t stageId) {
    forgetWebPicture(*t);
    // Without the singleton the widget is handed null, so it doesn't keep the photo it had.
    PhotoSingleton* photos = PhotoSingleton::Inst();
    t->SetPhotoTexture(photos ? photos->GetTarget(stageId) : nullptr);
  });
}

}  // namespace

void bindSpriteBridges(LuaState& lua) {
  bindLua<UISpriteBridge>(lua);
  bindLua<UITextureBridge>(lua);
}

}  // namespace client
