#pragma once

#include "base/md5.h"

#include <string>
#include <vector>

// A file list as the client reads it (client/update/file_list.h): these lines and their digest.
inline std::string WriteFileList(const std::vector<std::string>& lines)
{
    std::string list, backwards;
    for (const std::string& line : lines) {
        list += line + "\n";
        backwards.append(line.rbegin(), line.rend());
    }
    return list + "V " + ConvertStringToMD5(backwards) + "\n";
}

// `kind` is "C" or "D".
inline std::string FileLine(const char* kind, const std::string& path, const std::string& content)
{
    return kind + (" " + ConvertStringToMD5(content)) + " " + path;
}

inline std::string PatchLine(
    const std::string& patch_name, const std::string& path, const std::string& old,
    const std::string& result)
{
    return "p " + ConvertStringToMD5(result) + " " + ConvertStringToMD5(old) + " " +
           std::to_string(result.size()) + " " + patch_name + " " + path;
}
