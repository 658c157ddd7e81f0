// The streams that describe a document as a whole and stand at the front of its file.
#pragma once

#include "norvlumo/containers/container_object.h"

class CCatiaV5File;

// "Format": the version of the format. A release writes one version, and later ones share it at times.
class CFormat : public CContainerObject {
public:
  int Write(CCatiaV5File& document);
};

// "GesToler": the tolerances of the model, and the lengths of "Data" and "Indexe".
class CGesToler : public CContainerObject {
public:
  int Write(CCatiaV5File& document);
};

// "Indexe" and "Data": the containers of the document, see container_table.h.
class CIndexe : public CContainerObject {
public:
  int Write(CCatiaV5File& document);
};
class CData : public CContainerObject {
public:
  // The whole stream; in a product and a material document all that stands before its spec stream.
  int Write(CCatiaV5File& document);
  // All that stands after the spec stream of a product.
  int WriteContainerList(CCatiaV5File& product);
};

class CProject : public CContainerObject {
public:
  int Write(CCatiaV5File& document);
};
class CProjectHeader : public CContainerObject {
public:
  int Write(CCatiaV5File& document);
};
class CTimeStamp : public CContainerObject {
public:
  int Write(CCatiaV5File& document);
};
