#include "client/lobby/room_text_code.h"

#include "base/files.h"

#include <algorithm>
#include <bit>
#include <utility>
#include <vector>

std::optional<ByteCounts> CalcFreq;

namespace {

constexpr char counts_file[] = "huff.dat";
constexpr int longest_word = 31;

std::optional<RoomTextCode> the_code;

// Which of two equally frequent bytes gets the longer word depends on the order in which this very
// quicksort leaves them: no other sort may take its place.
void SortByCount(std::vector<uint8_t>& bytes, int low, int high, const ByteCounts& counts)
{
    if (low >= high)
        return;
    std::swap(bytes[low], bytes[(low + high) / 2]);
    const uint32_t pivot = counts[bytes[low]];
    int i = low + 1, j = high;
    for (;;) {
        while (i <= j && counts[bytes[i]] <= pivot)
            ++i;
        while (counts[bytes[j]] > pivot)
            --j;
        if (i >= j)
            break;
        std::swap(bytes[i++], bytes[j--]);
    }
    std::swap(bytes[low], bytes[j]);
    SortByCount(bytes, low, j - 1, counts);
    SortByCount(bytes, j + 1, high, counts);
}

// An inner node of the code's tree. They are numbered as they are made: the root is the last, and
// the nodes of a level follow each other.
struct Node {
    uint32_t Weight = 0;
    int Parent = 0;
    bool IsFirstChild = false;
};

std::vector<Node> BuildTree(const std::vector<uint32_t>& leaves)
{
    std::vector<Node> nodes(leaves.size() - 1);
    size_t leaf = 0, orphan = 0;
    for (size_t next = 0; next < nodes.size(); ++next) {
        for (const bool first : {true, false}) {
            const bool takes_node =
                leaf == leaves.size() || (orphan < next && nodes[orphan].Weight < leaves[leaf]);
            if (takes_node) {
                nodes[next].Weight += nodes[orphan].Weight;
                nodes[orphan].Parent = int(next);
                nodes[orphan++].IsFirstChild = first;
            } else {
                nodes[next].Weight += leaves[leaf++];
            }
        }
    }
    return nodes;
}

// The first node of the level that ends before `end`, but none below `least`.
int LevelStart(const std::vector<Node>& nodes, int end, int least)
{
    int start = end;
    while (start > least && nodes[start - 1].Parent >= end)
        --start;
    return start;
}

// How many nodes, from the first on, must be arranged anew so that no word gets too long.
int CountTooDeep(const std::vector<Node>& nodes)
{
    int deep = int(nodes.size()) - 1;
    for (int level = 1; level <= longest_word - 2; ++level)
        deep = LevelStart(nodes, deep, 0);
    return nodes[0].Parent >= deep ? 0 : deep;
}

// The depths of the leaves, from the most frequent one on. The nodes that lie too deep become a
// balanced tree that hangs as low as it can.
std::vector<uint8_t> LeafDepths(const std::vector<Node>& nodes)
{
    const int deep = CountTooDeep(nodes);
    const int balanced_from = deep ? longest_word - int(std::bit_width(unsigned(deep - 1))) : 0;

    std::vector<uint8_t> depths;
    int end = int(nodes.size()) - 1, places = 2, moved = 0;
    for (int depth = 1; places > 0; ++depth) {
        int start = LevelStart(nodes, end, deep);
        int balanced = 0; // nodes of the balanced tree at this depth
        if (deep && depth == balanced_from - 1) {
            balanced = 1;
            // Its root takes the place of a leaf, or of a node that then moves one level down.
            if (nodes[start].IsFirstChild && nodes[start].Parent == end)
                ++start;
        } else if (deep && depth >= balanced_from) {
            balanced = std::min(1 << std::min(depth - balanced_from, 8), deep - moved);
        }
        moved += balanced;
        const int inner = end - start + balanced;
        depths.insert(depths.end(), std::max(places - inner, 0), uint8_t(depth));
        places = 2 * inner;
        end = start;
    }
    return depths;
}

std::array<uint8_t, 256> WordLengths(const ByteCounts& counts)
{
    std::vector<uint8_t> bytes;
    for (int byte = 0; byte < 256; ++byte)
        if (counts[byte])
            bytes.push_back(uint8_t(byte));
    SortByCount(bytes, 0, int(bytes.size()) - 1, counts);

    std::vector<uint32_t> leaves;
    for (const uint8_t byte : bytes)
        leaves.push_back(counts[byte]);
    std::vector<uint8_t> depths = {1};
    if (leaves.size() > 1)
        depths = LeafDepths(BuildTree(leaves));
    depths.resize(bytes.size());

    std::array<uint8_t, 256> lengths{};
    for (size_t i = 0; i < bytes.size(); ++i)
        lengths[bytes[bytes.size() - 1 - i]] = depths[i];
    return lengths;
}

// Whether words of these lengths leave no run of bits without a meaning.
bool IsComplete(const std::array<uint8_t, 256>& lengths)
{
    uint64_t covered = 0;
    for (const int length : lengths) {
        if (length > longest_word)
            return false;
        if (length > 0)
            covered += uint64_t(1) << (longest_word - length);
    }
    return covered == uint64_t(1) << longest_word;
}

} // namespace

Result<RoomTextCode> RoomTextCode::FromFile(ByteView file)
{
    ByteReader reader(file);
    ByteCounts counts;
    for (uint32_t& count : counts)
        count = reader.U32();
    if (!reader.Ok() || counts[0] == 0)
        return Error{"huff.dat is damaged"};
    const auto lengths = WordLengths(counts);
    const bool only_ends = std::ranges::count(counts, 0) == 255;
    if (!only_ends && !IsComplete(lengths))
        return Error{"huff.dat gives no code"};
    return RoomTextCode(lengths);
}

RoomTextCode::RoomTextCode(const std::array<uint8_t, 256>& lengths)
{
    uint32_t word = 0, index = 0;
    for (int length = std::ranges::max(lengths); length > 0; --length) {
        first_word_[length] = word;
        first_byte_[length] = index;
        for (int byte = 0; byte < 256; ++byte) {
            if (lengths[byte] == length) {
                words_[byte] = {word++, length};
                bytes_[index++] = uint8_t(byte);
            }
        }
        word /= 2;
    }
    for (uint32_t bits = 0; bits < 256; ++bits) {
        uint8_t length = 1;
        while (length <= 8 && bits >> (8 - length) < first_word_[length])
            ++length;
        short_lengths_[bits] = length;
    }
}

std::string RoomTextCode::Decode(ByteReader& reader) const
{
    // The look at the next word may pass the end of good bytes, so it has a reader of its own.
    const auto next_word = [&] { return ByteReader(reader).U32(); };

    std::string text;
    uint64_t two_words = reader.U32();
    two_words = two_words << 32 | next_word();
    int left = 31; // unread bits of the first of them
    while (reader.Ok()) {
        const auto window = uint32_t(two_words >> left);
        int length = short_lengths_[window >> 24];
        while (window >> (32 - length) < first_word_[length])
            ++length;
        const uint32_t rank = (window >> (32 - length)) - first_word_[length];
        const uint8_t byte = bytes_[first_byte_[length] + rank];
        left -= length;
        if (left < 0) {
            left += 32;
            reader.Skip(4);
            two_words = two_words << 32 | next_word();
        }
        if (byte == 0)
            break;
        text += char(byte);
    }
    reader.Skip(1);
    return text;
}

void InitSHC()
{
    the_code = OrFail(ReadEitherCopy(RoomTextCode::FromFile, counts_file));
}

bool ReplaceRoomTextCode()
{
    static bool was_tried = false;
    const auto given = ReadFile(GetCDPath() + counts_file);
    if (!given || std::exchange(was_tried, true))
        return false;
    auto code = RoomTextCode::FromFile(*given);
    if (code)
        the_code = std::move(*code);
    return bool(code);
}

const RoomTextCode& TheRoomTextCode()
{
    return the_code.value();
}

Bytes CountsFile(const ByteCounts& counts)
{
    ByteWriter file;
    for (const uint32_t count : counts)
        file.U32(count);
    return file.Written();
}

void StartCountingRoomTexts()
{
    CalcFreq.emplace().fill(1);
}

void CountText(ByteCounts& counts, std::string_view text)
{
    for (const char character : text)
        ++counts[uint8_t(character)];
    ++counts[0];
}
