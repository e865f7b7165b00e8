#include "base/files.h"
#include "client/lobby/room_text_code.h"

#include <cstdio>

// write_counts OUTPUT TEXT...: makes a huff.dat that suits these texts and can code any other.
int main(int count, char** arguments)
{
    if (count < 3) {
        std::fputs("usage: write_counts OUTPUT TEXT...\n", stderr);
        return 2;
    }
    ByteCounts counts;
    counts.fill(1);
    for (int i = 2; i < count; ++i)
        for (const std::string& line : SplitLines(ReadRequiredFile(arguments[i])))
            CountText(counts, line);
    return SaveFile(arguments[1], CountsFile(counts)) ? 0 : 1;
}
