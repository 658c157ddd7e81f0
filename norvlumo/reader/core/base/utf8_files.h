// Files and folders by a path that must be UTF-8. A path of any other text is refused before the system sees
// it.
#pragma once

#include <cstddef>
#include <fstream>
#include <ios>

#include "norvlumo/platform/files.h"

// 0 on success, else -1. The modes are those of CheckFileAccess.
int AccessUtf8(const char* path, int mode);
int RemoveFileUtf8(const char* path);
int MakeDirUtf8(const char* path);
int RemoveDirUtf8(const char* path);
int ChangeDirUtf8(const char* path);

norvlumo::platform::FileHandle OpenFileSharedUtf8(const char* path, const char* mode);
// False leaves the stream without error state.
bool OpenStreamUtf8(const char* path, std::ios::openmode mode, std::ifstream& stream);
// A file descriptor, or -1.
int OpenHandleUtf8(const char* path, int flags, int permission);

// Copies the path into the buffer, which must hold it. Size 0 asks for a new buffer, which the caller
// releases. Null on failure.
char* GetCurrentDirUtf8(char* buffer, std::size_t size);
