#pragma once

#include <string>
#include <vector>

#include "engine/files/resources.h"

// What authoring tools are told about classes and their members. The game itself doesn't read these.

struct PrefabAttribute {
  std::string Name;  // of a template
  bool Persistent = false;
};
struct ConditionalHideAttribute {
  std::string ConditionalSourceField;  // the switch that shows the member
  bool HideInInspector = false;        // else it is only greyed
};
struct MultipleChooseAttribute {};
struct OptionalAttribute {};  // the member may stay empty
struct ShowIf {
  std::string ConditionName;
  bool ConditionValue = true;
};
struct DynamicRangeAttribute {
  float min = 0, max = 0;
  std::string getMin, getMax, lowerBound, upperBound;  // members that give the ends instead
};
struct FilterByNameAttribute {};
struct InlineEditorAttribute {};
struct ReadOnlyAttribute {};
struct WatchValueAttribute {
  std::string afterChange;  // the member to call
};

class ExportAtlases : public engine::Asset {
 public:
  std::vector<engine::Ref<engine::Asset>> atlases;
  bool isOverride = false;
};
