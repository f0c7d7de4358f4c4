// LoadedResource: a resource whose file a loader reads. All holders share what comes out of it.
//
//   using MeshResource = LoadedResource<MeshLoader>;
//
// A loader offers:
//
//   MeshLoader(std::string name, StreamPtr stream);        // and the resource's number, if it takes one
//   static constexpr bool kOnWorker = true;                // parsing touches no engine object
//   static constexpr bool kPacked = true;                  // the file is packed; see Resource::Compress
//   bool ProceedParsing(float lastFrameTime, float timeout);   // called with 0 and 0: to the end
//   bool IsVaild() const;
//   void SetRelatedResource(const ResourcePtr& res);       // before parsing: each that the resource needs. May be left
//   out Mesh* GetResult();                                     // on the main thread: what holders get, none when it
//   failed void Destroy();                                        // ends that
#pragma once

#include <concepts>

#include "core/KerrowStream.h"
#include "resources/DependResources.h"
#include "resources/Resource.h"

namespace client {

template <class Loader>
class LoadedResource final : public Resource {
 public:
  using Resource::Resource;

  bool Compress() const override { return Loader::kPacked && Resource::Compress(); }
  bool IsLoadBytes() const override { return true; }
  bool IsSupportParallel() const override { return Loader::kOnWorker; }
  void LoadCustomByParallel() override {
    if (!_LoadByCustom()) throw BadData("its content is wrong");
  }
  void OnLoaded(int32_t nUseData) override {
    if (m_loader) {
      const auto result = m_loader->GetResult();
      m_loaded = bool(result);
      m_result = result;
    }
    Resource::OnLoaded(nUseData);
  }
  bool IsLoaded() const override { return m_loaded; }

 protected:
  bool _LoadByCustom() override {
    if (!GetStream() || GetStream()->Length() == 0) throw BadData("its file is empty");
    if constexpr (std::constructible_from<Loader, std::string, StreamPtr, int32_t>)
      m_loader = std::make_unique<Loader>(GetOrgName(), GetStream(), ResID());
    else
      m_loader = std::make_unique<Loader>(GetOrgName(), GetStream());
    if constexpr (requires { m_loader->SetRelatedResource(ResourcePtr()); })
      for (const ResourcePtr& need : DependResource().m_listNeedResource) m_loader->SetRelatedResource(need);
    m_loader->ProceedParsing(0, 0);
    return m_loader->IsVaild();
  }
  void _DestoryRes() override {
    if (m_loader) m_loader->Destroy();
    m_loader = nullptr;
    m_result = {};
    m_loaded = false;
  }
  Value InstantiateGameObject(int32_t layer) override {
    Resource::InstantiateGameObject(layer);
    return m_result;
  }
  void ComBinGameobject1(const Value&, int32_t) override {}
  void UnComBinGameobject1(const Value&) override {}

 private:
  std::unique_ptr<Loader> m_loader;
  Value m_result;
  bool m_loaded = false;
};

}  // namespace client
