#include "base/archive.h"
#include "base/files.h"
#include "base/log.h"
#include "base/packed_file.h"
#include "practice/pack/packer.h"

#include <cstdio>
#include <span>
#include <string>

// Writes, lists and unpacks the client's archives and packed files.

namespace {

int Complain(const std::string& problem)
{
    std::fprintf(stderr, "%s\n", problem.c_str());
    return 1;
}

int Write(const std::string& name, ByteView content)
{
    return SaveFile(name, content) ? 0 : Complain("cannot write " + name);
}

} // namespace

int main(int count, char** arguments)
{
    LogEnabled = false;
    const std::vector<std::string> words(arguments + 1, arguments + count);
    const std::string command = words.empty() ? "" : words[0];
    if (command == "archive" && words.size() > 2) {
        Members members;
        for (const std::string& name : std::span(words).subspan(2)) {
            auto content = ReadFile(name);
            if (!content)
                return Complain("cannot read " + name);
            members.emplace_back(name, std::move(*content));
        }
        return Write(words[1], PackArchive(members));
    }
    if (command == "list" && words.size() == 2) {
        auto archive = FileArchive::Open(words[1]);
        if (!archive)
            return Complain(words[1] + " " + archive.Reason());
        for (const std::string& name : (*archive)->Names())
            std::printf("%9zu %s\n", (*archive)->Read(name).value_or(Bytes()).size(), name.c_str());
        return 0;
    }
    if ((command == "file" || command == "unpack") && words.size() == 3) {
        const auto content = ReadFile(words[1]); // unpacks
        if (!content)
            return Complain("cannot read " + words[1]);
        return Write(words[2], command == "file" ? PackFile(*content) : *content);
    }
    return Complain("pack archive OUT.pig FILE...\n"
                    "pack list FILE.pig\n"
                    "pack file IN OUT\n"
                    "pack unpack IN OUT");
}
