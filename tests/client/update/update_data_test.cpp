// Answers, requests, lists and the queue: what knows no window and no socket.
#include "base/files.h"
#include "base/log.h"
#include "client/update/download_queue.h"
#include "client/update/file_list.h"
#include "client/update/http_answer.h"
#include "client/update/http_request.h"
#include "damaged.h"
#include "practice/world/updates/list_writer.h"

#include <gmock/gmock.h>

using namespace testing;

namespace {

using Stage = HttpAnswer::Stage;

Bytes Copy(std::string_view text)
{
    return {text.begin(), text.end()};
}

const std::string ok = "HTTP/1.1 200 OK\r\n";
const std::string chunked = ok + "transfer-encoding: Chunked\r\n\r\n";

TEST(HttpAnswerTest, IsReadInPiecesOfAnySize)
{
    const struct {
        std::string Text;
        Stage Reached; // when the server has closed the connection
        std::optional<int> Status;
        std::string Body;
    } cases[] = {
        {ok + "Content-Length: 4\r\n\r\na\r\nb, and more", Stage::Complete, 200, "a\r\nb"},
        {"HTTP/1.0 203\ncontent-length:2 \n\nab", Stage::Complete, 203, "ab"},
        {ok + "Content-Length: 0\r\n\r\n", Stage::Complete, 200, ""},
        {ok + "X: " + std::string(9000, 'x') + "\r\n\r\nall of it", Stage::Complete, 200,
         "all of it"},
        {chunked + "2;x\r\nab\r\nA\r\n01234\r\n789\r\n0\r\n\r\n", Stage::Complete, 200,
         "ab01234\r\n789"},
        {"HTTP/1.1 OK\r\n\r\n", Stage::Complete, 0, ""},
        {"\r\n", Stage::Complete, 0, ""},
        {ok + "Content-Length: 3\r\n\r\nab", Stage::Broken, 200, "ab"},
        {ok + "Content-Le", Stage::Broken, {}, ""},
        {chunked + "2\r\nab\r\n", Stage::Broken, 200, "ab"},
        {chunked + "2\r\nabc\r\n0\r\n\r\n", Stage::Broken, 200, "ab"},
        {chunked + "-2\r\nab\r\n0\r\n\r\n", Stage::Broken, 200, ""},
        {ok + "Content-Length: -1\r\n\r\nab", Stage::BadHeader, 200, ""},
        {ok + "Content-Length: many\r\n\r\nab", Stage::BadHeader, 200, ""},
        {ok + std::string(17'000, 'x') + "\r\n\r\n", Stage::BadHeader, {}, ""},
    };
    for (const auto& [text, reached, status, expected] : cases) {
        for (const size_t size : {1, 7, 100'000}) {
            SCOPED_TRACE(text.substr(0, 80) + " in pieces of " + std::to_string(size));
            HttpAnswer answer;
            std::string body;
            for (size_t at = 0; at < text.size(); at += size)
                for (const uint8_t byte : answer.Take(AsBytes(text.substr(at, size))))
                    body += char(byte);
            answer.TakeEnd();
            EXPECT_EQ(answer.Reached(), reached);
            EXPECT_EQ(answer.Status, status);
            EXPECT_EQ(body, expected);
        }
    }
}

TEST(HttpAnswerTest, CountsThePercentageOfLargeFiles)
{
    HttpAnswer answer;
    (void)answer.Take(AsBytes(ok + "Content-Length: 100000000\r\n\r\n"));
    const Bytes megabyte(1'000'000);
    for (int i = 0; i < 45; ++i)
        (void)answer.Take(megabyte);
    EXPECT_EQ(answer.Percentage(), 45);
}

TEST(HttpAnswerTest, SurvivesDamage)
{
    for (const std::string& good :
         {chunked + "2\r\nab\r\n10\r\n0123456789abcdef\r\n0\r\n\r\n",
          ok + "Content-Length: 10\r\n\r\n0123456789"}) {
        ForEachDamaged(Copy(good), 2000, [](const Bytes& damaged) {
            HttpAnswer answer;
            EXPECT_LE(answer.Take(damaged).size(), damaged.size());
            answer.TakeEnd();
            EXPECT_THAT(answer.Percentage(), AllOf(Ge(0), Le(100)));
        });
    }
}

TEST(HttpRequestTest, HasTheKnownWords)
{
    const std::string url = "HTTP://files.example:81//a b\\c.txt";
    const HttpRequest direct = MakeHttpRequest(url, DateBeforeAllFiles);
    EXPECT_EQ(direct.Host, "files.example");
    EXPECT_EQ(direct.Port, 81);
    EXPECT_EQ(
        direct.Text, "GET /a%20b/c.txt HTTP/1.1\nHost: files.example:81\nConnection: close\n"
                     "User-Agent: ValdrinDorure/1.0\n"
                     "If-Modified-Since: Thu, 28 Apr 1994 14:00:00 GMT\n\n");
    EXPECT_EQ(MakeHttpRequest("files.example/a", "").Port, 80);
    for (const char* hostless : {"", "http://", "http://a:70000/b", "https://a/b"})
        EXPECT_EQ(MakeHttpRequest(hostless, "").Host, "") << hostless;

    ProxyServer = "proxy.example";
    ProxyPort = 3128;
    const std::string start =
        "GET HTTP://files.example:81/a%20b/c.txt HTTP/1.1\r\n"
        "User-Agent: Mozilla/4.0 (compatible; MSIE 5.01; Windows NT 5.0)\r\n"
        "Host: files.example:81\r\nAuthorization: Basic \r\nConnection: close";
    const std::string end = "\r\nIf-Modified-Since: today\r\n\r\n";
    const HttpRequest proxied = MakeHttpRequest(url, "today");
    EXPECT_EQ(proxied.Host, "proxy.example");
    EXPECT_EQ(proxied.Port, 3128);
    EXPECT_EQ(proxied.Text, start + end);
    ProxyAuthentication = "YTpi";
    EXPECT_EQ(
        MakeHttpRequest(url, "today").Text, start + "\nProxy-Authorization: basic YTpi" + end);
    EXPECT_THAT(MakeHttpRequest("host/a", "").Text, StartsWith("GET host//a "));
    ProxyServer = ProxyAuthentication = "";
}

class FileListTest : public Test {
protected:
    FileListTest() { LogEnabled = false; }

    static FileList Read(const std::vector<std::string>& lines)
    {
        return ReadFileList(AsBytes(WriteFileList(lines))).value();
    }

    const std::string digits = ConvertStringToMD5("");
};

TEST_F(FileListTest, IsValidByTheDigestOfItsLinesBackwards)
{
    for (const std::string end : {"\n", "\r\n"}) {
        const std::string lines = "C d41d8cd98f00b204e9800998ecf8427e a.dat" + end +
                                  "D 900150983cd24fb0d6963f7d28e17f72 cardpics\\x.png" + end;
        const std::string last = "V 95567cf2c17aa4d8e145cc8e90b9cb88" + end;
        const auto list = ReadFileList(AsBytes(lines + last + "C " + digits + " too_late"));
        ASSERT_TRUE(list);
        EXPECT_THAT(
            list->Files, ElementsAre(
                             FieldsAre(false, DigestOf(AsBytes("abc")), "cardpics\\x.png"),
                             FieldsAre(true, DigestOf({}), "a.dat")));
        EXPECT_FALSE(ReadFileList(AsBytes(lines)));
        EXPECT_FALSE(ReadFileList(AsBytes("; more" + end + lines + last)));
    }
}

TEST_F(FileListTest, SkipsFaultyLines)
{
    const std::string file = "C " + digits, patch = "p " + digits + " " + digits;
    for (const std::string& line : std::vector<std::string>{
             "", "C", file, file + "0 a", "C " + digits.substr(1) + " a",
             "C g" + digits.substr(1) + " a", "R " + digits + " a", file + " ..\\x", file + " /x",
             file + " c:\\x", file + " a\tb", patch, patch + " 5 a", patch + " -1 a b",
             patch + " 100000001 a b", patch + " 5 ..\\x b", patch + " 5 /x b",
             patch + " 5 c:\\x b", patch + " 5 a ..\\x"}) {
        const FileList list = Read({line});
        EXPECT_EQ(list.Files.size() + list.Patches.size(), 0u) << line;
    }
    EXPECT_THAT(
        Read({patch + "  5  p/a  b/c d"}).Patches,
        ElementsAre(FieldsAre(_, _, 5u, "p/a", "b\\c d")));
}

TEST_F(FileListTest, SurvivesDamage)
{
    const std::string good =
        WriteFileList({FileLine("C", "a\\b", "x"), PatchLine("p/a", "a\\b", "old", "new")});
    ForEachDamaged(Copy(good), 2000, [](const Bytes& damaged) {
        for (const auto& file : ReadFileList(damaged).value_or(FileList()).Files)
            EXPECT_EQ(file.Path, "a\\b");
    });
}

TEST_F(FileListTest, TheUpdatedListOverridesAndAdds)
{
    const FileList merged = MergeFileLists(
        Read({FileLine("C", "a", "1"), FileLine("C", "b", "1")}),
        Read({FileLine("D", "a", "2"), FileLine("C", "c", "2")}));
    const MD5Digest one = DigestOf(AsBytes("1")), two = DigestOf(AsBytes("2"));
    EXPECT_THAT(
        merged.Files,
        ElementsAre(
            FieldsAre(true, two, "c"), FieldsAre(true, one, "b"), FieldsAre(false, two, "a")));
}

TEST(DownloadQueueTest, NewFilesGoFirstAndFailedOnesWaitAtTheEnd)
{
    DownloadQueue queue;
    const auto start = [&] { return queue.Start() ? queue.Head()->Name : "nothing"; };
    queue.AddNewDownload({"a"});
    queue.AddNewDownload({"b"});
    EXPECT_EQ(start(), "nothing");
    queue.CountTick();
    EXPECT_EQ(start(), "b");
    queue.AddNewDownload({"c"});
    EXPECT_EQ(queue.Head()->Name, "b");
    queue.CountTick();
    queue.TryAgainLater();
    queue.AppendDownload({"d"}, 0);
    for (const char* name : {"c", "a"}) {
        EXPECT_EQ(start(), name);
        queue.Finish();
    }
    for (int tick = 0; tick < 3600; ++tick)
        queue.CountTick();
    EXPECT_EQ(start(), "nothing");
    queue.CountTick();
    EXPECT_EQ(start(), "b");
}

TEST(DownloadQueueTest, AFileIsThereOnceAndOnlyArchivesCollectCallbacks)
{
    for (const auto& [ending, expected] : {std::pair{".png", "1"}, {".pig", "321"}}) {
        DownloadQueue queue;
        std::string calls;
        queue.AddNewDownload({std::string("a") + ending, [&] { calls += '1'; }});
        queue.AppendDownload({std::string("A") + ending, [&] { calls += '2'; }}, 0);
        queue.CountTick();
        ASSERT_TRUE(queue.Start());
        queue.AddNewDownload({std::string("a") + ending, [&] { calls += '3'; }});
        for (const DownloadCallback& callback : queue.Finish())
            callback();
        EXPECT_EQ(calls, expected);
        EXPECT_EQ(queue.Head(), nullptr);
    }
}

} // namespace
