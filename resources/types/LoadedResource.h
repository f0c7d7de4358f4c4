// LoadedResource: base of resources whose files a loader reads. All holders share what comes out of it, and it ends
// with the resource.
//
//   class MeshResource final : public LoadedResource<MeshLoader> {
//    public:
//     using LoadedResource::LoadedResource;
//     bool IsSupportParallel() const override { return true; }   // parsing touches no engine object
//
//    protected:
//     std::unique_ptr<MeshLoader> MakeLoader() override { ... GetOrgName(), GetStream() ... }
//   };
//
// A loader offers ProceedParsing(0, 0), which reads all, IsVaild(), and on the main thread GetResult() and Destroy().
#pragma once

#include "core/LDebug.h"
#include "core/streams/KerrowStream.h"
#include "resources/Resource.h"

namespace client {

template <class Loader>
class LoadedResource : public Resource {
 public:
  using Resource::Resource;

  bool IsLoadBytes() const override { return true; }
  void LoadCustomByParallel() override {
    if (!_LoadByCustom()) throw BadData("its content is wrong");
  }
  void OnLoaded(int32_t nUseData) override {
    if (m_loader) m_result = TakeResult(*m_loader);
    Resource::OnLoaded(nUseData);
  }
  bool IsLoaded() const override { return !m_result.isNone(); }

 protected:
  virtual std::unique_ptr<Loader> MakeLoader() = 0;
  // What the log says of an empty file, if anything. It can be read, and gives nothing.
  virtual std::string EmptyText() const { return ""; }
  // What holders get.
  virtual Value TakeResult(Loader& loader) {
    const auto result = loader.GetResult();
    return result ? Value(result) : Value();
  }

  bool _LoadByCustom() override {
    if (!GetStream() || GetStream()->Length() == 0) {
      if (!EmptyText().empty() && !HasFailed()) LDebug::Error(EmptyText() + GetOrgName());
      return true;
    }
    m_loader = MakeLoader();
    m_loader->ProceedParsing(0, 0);
    return m_loader->IsVaild();
  }
  void _DestoryRes() override {
    if (m_loader) m_loader->Destroy();
    m_loader = nullptr;
    m_result = {};
  }
  Value InstantiateGameObject(int32_t layer) override {
    Resource::InstantiateGameObject(layer);
    return m_result;
  }
  void ComBinGameobject1(const Value&, int32_t) override {}
  void UnComBinGameobject1(const Value&) override {}

  Value m_result;

 private:
  std::unique_ptr<Loader> m_loader;
};

}  // namespace client
