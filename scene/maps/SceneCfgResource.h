// SceneCfgResource: the bytes of a scene file. They stay, so that every visit of the map reads a file of its own.
#pragma once

#include "platform/base/bytes.h"
#include "resources/Resource.h"

namespace client {

class SceneCfgBase;

class SceneCfgResource final : public Resource {
 public:
  using Resource::Resource;
  // Gives the resource singleton a manager for them.
  static void Register();

  // False when the file is damaged.
  bool LoadSceneConfig(SceneCfgBase& cfg) const;

  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return !m_buffer.empty(); }

 protected:
  bool _LoadByCustom() override;
  void _DestoryRes() override { m_buffer = Bytes(); }

 private:
  Bytes m_buffer;
};

}  // namespace client
