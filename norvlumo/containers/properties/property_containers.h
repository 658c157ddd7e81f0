// The streams that describe a document at the end of its file.
#pragma once

#include "norvlumo/containers/container_object.h"

class CCatiaV5File;

// The document's own "CATStorageProperty": its kind and identifier.
class CCatStorageProperty1 : public CContainerObject {
public:
  int Write(CCatiaV5File& document);
};

// The "CATStorageProperty" of the application that wrote the document. Up to V5R19 it names the file.
class CCatStorageProperty2 : public CContainerObject {
public:
  int Write(CCatiaV5File& document);
};

// "CATPropertySets": the release that wrote the document, and the time.
class CCatPropertySets : public CContainerObject {
public:
  int Write(CCatiaV5File& document);
};
