#pragma once

#include "base/bytes.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Reads a web server's answer from bytes that come in pieces of any size. Knows no socket.
class HttpAnswer {
public:
    enum class Stage {
        Header,    // more is needed
        Body,      // more is needed; status, lines and length are known
        Complete,  // whatever follows is ignored
        BadHeader, // too long, or with a length that is none
        Broken,    // cut short, or with chunks that make no sense
    };

    // Gives the part of the body that is in these bytes.
    [[nodiscard]] Bytes Take(ByteView bytes);

    // The server has closed the connection in order. That ends a body without a length.
    void TakeEnd();

    Stage Reached() const { return stage_; }
    int Percentage() const; // of the body; 0 when its length is unknown

    // Known when the header is whole, even a bad one. An unreadable status is 0.
    std::optional<int> Status;
    std::vector<std::string> HeaderLines; // without the status line and the lines' ends

private:
    // The line that a body in chunks goes on with.
    enum class ChunkLine { Size, EndOfData };

    bool GatherLine(ByteView& bytes);
    void TakeHeaderLine(std::string line);
    void BeginBody();
    void TakeChunkLine(std::string_view line);
    void TakeData(ByteView& bytes, Bytes& body);

    Stage stage_ = Stage::Header;
    std::string line_;    // as far as it has come
    size_t gathered_ = 0; // bytes of the header, later of a line between chunks
    std::optional<uint64_t> length_;
    uint64_t received_ = 0;
    uint64_t data_left_ = 0; // of the body or the chunk
    bool chunked_ = false;
    ChunkLine next_chunk_line_ = ChunkLine::Size;
};

// The value of the first field with this name, in any letter case.
std::optional<std::string>
FindHeaderField(const std::vector<std::string>& lines, std::string_view name);

// What a status means, in English.
const char* ReasonPhrase(int status);
