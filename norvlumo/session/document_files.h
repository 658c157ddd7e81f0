// Paths and files as the documents' operations see them. Paths are UTF-8, with slashes or backslashes.
#pragma once

#include <string>
#include <string_view>

namespace norvlumo {

struct PathParts {
  std::string drive;      // with its colon
  std::string folder;     // with its last slash
  std::string name;       // without extension
  std::string extension;  // with its point

  // The path of a file beside this one: "part.xml" of "part.CATPart".
  std::string WithExtension(std::string_view other) const { return (drive + folder + name).append(other); }
};

}  // namespace norvlumo

class DocumentFiles {
public:
  static norvlumo::PathParts SplitPath(std::string_view path);

  // 0 when every byte is at most 127, else -1.
  static int IsNameAscii(std::string_view text);
  // After the last backslash all must be ASCII. After a slash stands any name but that of a device.
  static bool IsFileNameAccepted(std::string_view path);

  // 0 when the path exists and allows the mode: 0 none, 2 writing, 4 reading, 6 both. Else -1.
  static int CheckFileAccess(std::string_view path, int mode);
};
