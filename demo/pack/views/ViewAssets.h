// ViewAssets: what a view refers to with "@name": a file of its own folder, or an atlas, font or picture of the
// content. It opens the bundles of these as the client will have them, and notes them as needs of the view.
#pragma once

#include "demo/pack/PackJob.h"
#include "demo/pack/WrittenJson.h"
#include "platform/assets/bundle.h"

namespace client {

class ViewAssets {
 public:
  explicit ViewAssets(PackJob& job) : job_(job) {}
  ~ViewAssets();

  int32_t viewId() const { return job_.row.m_ResID; }

  // The files of the view's folder that go into its bundle too.
  const std::vector<std::string>& takeFolder(const std::string& folder);

  struct Found {
    Object& asset;
    std::string link;  // as the client's tree says it
  };
  // Throws when there is none of this class.
  Found find(const WrittenJson& name, const ClassInfo& wanted);

 private:
  // nullptr when views can't use such a resource.
  const SourceRow* rowNamed(const std::string& name) const;
  Bundle& open(const SourceRow& row, int depth);

  PackJob& job_;
  Ref<Bundle> own_;
  std::vector<std::string> files_;
  OrderedMap<int32_t, Ref<Bundle>> open_;
};

}  // namespace client
