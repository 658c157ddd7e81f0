// Knowledge parameters and the values of added properties. Reals are stored as they are given: lengths in
// millimetres, angles in degrees, areas, volumes, masses and densities in SI units.
#pragma once

#include "norvlumo/api/values/magnitude_codes.h"
#include "norvlumo/api/values/owning_value.h"

// The value of an added property: whichever field the property's type names. The property owns the text.
struct NORVLUMO_API KvWAPVal {
  bool booleanValue = false;
  int integerValue = 0;
  double realValue = 0.0;
  char* textValue = nullptr;
};

namespace norvlumo {
struct ParameterValueFields {
  int valueCount = 0;  // of the array that the parameter's type uses
  bool booleanValue = false;
  int* integerValues = nullptr;
  double* realValues = nullptr;
  char** textValues = nullptr;

  void ForEachOwned(auto own) {
    own(integerValues, valueCount);
    own(realValues, valueCount);
    own(textValues, valueCount);
  }
};
}  // namespace norvlumo

// The value of a boolean parameter, or the list of values of any other.
struct NORVLUMO_API KvWParamVal : norvlumo::OwningValue<norvlumo::ParameterValueFields> {};

namespace norvlumo {
struct ParameterFields {
  char* name = nullptr;
  int type = KvW_INTEGER;  // a magnitude code
  KvWParamVal values;
  int currentValue = 0;     // position in the list, from 1 (else -13000); 0 is the first, too
  bool hasRange = false;    // not of booleans and texts
  bool firstState = false;  // two marks that are stored with it; their meaning is not known
  bool secondState = false;
  double rangeLowerBound = 0.0;
  double rangeUpperBound = 0.0;

  void ForEachOwned(auto own) { own(name); }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWParameter : norvlumo::OwningValue<norvlumo::ParameterFields> {};

// Parameters that the host keeps.
struct NORVLUMO_API KvWParameterSet {
  KvWParameter* parameters = nullptr;
  int count = 0;
};
