/*
 * Registers the types for atlases, sprites, textures and their per-frame drivers with the registry
 * through registerClass, one call for one class; SplitSprite follows UISprite, which its describe
 * names as its base.
 */
#include "ui/Classes.h"

#include "platform/registry/registry.h"
#include "ui/sprites/SplitSprite.h"
#include "ui/sprites/SpriteDrivers.h"
#include "ui/sprites/UI2DSprite.h"
#include "ui/sprites/UISpriteAnimation.h"
#include "ui/sprites/UITexture.h"

namespace client {

void registerSpriteClasses() {
  registerClass<UISpriteData>();
  registerClass<UIAtlas>();
  registerClass<UIBasicSprite>();
  registerClass<UISprite>();
  registerClass<VrnSprite>();
  registerClass<SplitSprite>();
  registerClass<UITexture>();
  registerClass<UIPhotoTexture>();
  registerClass<UI2DSprite>();
  registerClass<UISpriteAnimation>();
  registerClass<UI2DSpriteAnimation>();
  registerClass<SpriteFill>();
  registerClass<SpriteUV>();
}

}  // namespace client
