// Where documents under construction keep their temporary files.
#pragma once

#include <string>

// The folder that the host named through CKvWSetTemporaryDir; empty when it named none.
std::string GetTemporaryDir();

namespace norvlumo {

// That folder, or the one that the environment gives.
std::string FolderForTemporaryFiles();

}  // namespace norvlumo
