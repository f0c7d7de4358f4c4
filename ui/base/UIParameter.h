// UIParameter: a value that an event delegate hands to its method.
#pragma once

#include <string>

#include "platform/base/value.h"
#include "ui/base/IUIScriptDataStruct.h"

namespace client {

class UIParameter : public IUIScriptDataStruct {
 public:
  Ref<Object> obj;
  std::string field;  // the member of `obj` that is meant
  platform::Value mValue;

  // `mValue` when it is set, else `obj`.
  platform::Value Value() const;
  // The name of the class of `mValue`; "null" without one.
  std::string type() const;

  bool UnSerializable(KerrowStream& stream) override;
  UIParameter* NewEmpty() const override { return new UIParameter(); }
  // Everything but `obj`.
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
  static void describe(ClassOf<UIParameter>& c);
};

}  // namespace client
