#include "client/collection/collection_files.h"

#include "base/files.h"
#include "base/log.h"
#include "session/user_files.h"

#include <algorithm>

namespace {

template <class Content>
Content ReadOrEmpty(const std::string& name, Result<Content> (*decode)(ByteView))
{
    const std::optional<Bytes> file = ReadFile(name, false);
    if (!file)
        return {};
    Result<Content> content = decode(*file);
    if (content)
        return std::move(*content);
    Log("%s is passed over: %s", name.c_str(), content.Reason().c_str());
    return {};
}

} // namespace

std::string OwnCollectionFile(std::string_view user_name)
{
    return FileNameOfUser(user_name) + ".dat";
}

std::string TradeCollectionFile(std::string_view partner_name)
{
    return "trades/" + OwnCollectionFile(partner_name);
}

std::vector<CardCopy> ReadCollection(const std::string& file)
{
    return ReadOrEmpty(file, DecodeCopies);
}

void WriteCollection(const std::string& file, const CardCollection& collection)
{
    if (!SaveFile(file, collection.Encoded()))
        Log("%s cannot be written", file.c_str());
}

std::map<int, uint32_t> ReadPaperCounts()
{
    return ReadOrEmpty("phys.dat", DecodePaperCounts);
}

MD5Digest CalcTradeCollectionSums(std::string_view partner_name)
{
    CardCollection kept;
    kept.AddNewCardsToCollection(ReadCollection(TradeCollectionFile(partner_name)));
    return kept.Digest();
}
