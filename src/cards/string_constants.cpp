#include "cards/string_constants.h"

#include "base/random_numbers.h"

HashedArrayCollection<SharedText, HashNonConst, 199> ConstantStringTable;

Result<Done> ReadStringConstants(ByteView file)
{
    constexpr uint32_t seed = 0x6D2B83F1;
    Bytes key(file.size());
    SeededRand(seed, key);

    decltype(ConstantStringTable) table;
    ByteReader reader(file);
    size_t used = 0;
    for (uint32_t left = reader.U32(); left > 0 && reader.Ok(); --left) {
        // Each text has its end with it, which is stored as it is.
        const uint32_t size = reader.U32();
        const ByteView scrambled = reader.Raw(size);
        if (scrambled.empty())
            return Error{"damaged strconst.dat"};
        std::string text;
        for (const uint8_t byte : scrambled.first(size - 1))
            text += char(byte ^ key[used++]);
        table.Add(std::make_shared<const std::string>(std::move(text)));
    }
    if (!reader.Ok())
        return Error{"damaged strconst.dat"};
    ConstantStringTable = std::move(table);
    return Done();
}
