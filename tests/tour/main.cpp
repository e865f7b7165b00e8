#include "client/child_process.h"
#include "tour/tour.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <map>
#include <sstream>

namespace {

constexpr char usage[] = "tour --save FOLDER [--size 1280x800] [STATION ...]\n"
                         "tour --list\n";

// A station with one of these in the client's log has failed.
constexpr const char* complaints[] = {"missing picture", "too short"};

std::multimap<std::string, const Station*>& Stations()
{
    static std::multimap<std::string, const Station*> stations;
    return stations;
}

struct Request {
    std::filesystem::path Folder;
    int Width = 0, Height = 0;
    std::vector<std::string> Names;
};

// Of the station that this process plays.
std::string picture_path; // without detail and ending
bool has_picture = false;

std::optional<Request> ReadRequest(const std::vector<std::string>& words)
{
    Request request;
    for (size_t i = 0; i < words.size(); ++i) {
        const bool has_value = i + 1 < words.size();
        if (words[i] == "--save" && has_value) {
            request.Folder = std::filesystem::absolute(words[++i]);
        } else if (words[i] == "--size" && has_value) {
            if (std::sscanf(words[++i].c_str(), "%dx%d", &request.Width, &request.Height) != 2)
                return {};
        } else {
            request.Names.push_back(words[i]);
        }
    }
    if (request.Folder.empty())
        return {};
    if (request.Names.empty())
        for (const auto& [name, station] : Stations())
            request.Names.push_back(name);
    return request;
}

// False when the log complains.
bool Play(const Station& station, const Request& request)
{
    picture_path = request.Folder / station.Name;
    PlayerOptions options = station.Options;
    if (request.Width) {
        options.Width = request.Width;
        options.Height = request.Height;
    }
    Player player(options);
    station.Play(player);
    if (!has_picture)
        TakePicture(player);

    bool clean = true;
    std::istringstream log(player.ClientLog());
    for (std::string line; std::getline(log, line);) {
        if (std::ranges::any_of(
                complaints, [&](auto text) { return line.find(text) != line.npos; })) {
            std::puts(line.c_str());
            clean = false;
        }
    }
    return clean;
}

bool Visit(const std::string& name, const Request& request)
{
    if (const size_t count = Stations().count(name); count != 1) {
        std::printf("%zu stations are called %s\n", count, name.c_str());
        return false;
    }
    const Station& station = *Stations().find(name)->second;
    const int status = InChildProcess([&] { EndTestProcess(Play(station, request) ? 0 : 1); });
    std::printf("%s%s\n", name.c_str(), status == 0 ? "" : " FAILED");
    return status == 0;
}

} // namespace

Station::Station(const char* name, void (*play)(Player& player), PlayerOptions options)
    : Name(name), Play(play), Options(std::move(options))
{
    Stations().emplace(name, this);
}

void TakePicture(Player& player, const std::string& detail)
{
    player.SavePicture(picture_path + (detail.empty() ? "" : "_" + detail) + ".png");
    has_picture = true;
}

int main(int count, char** arguments)
{
    const std::vector<std::string> words(arguments + 1, arguments + count);
    if (words == std::vector<std::string>{"--list"}) {
        for (const auto& [name, station] : Stations())
            std::puts(name.c_str());
        return 0;
    }
    const std::optional<Request> request = ReadRequest(words);
    if (!request) {
        std::fputs(usage, stderr);
        return 1;
    }
    std::filesystem::create_directories(request->Folder);
    bool all_reached = true;
    for (const std::string& name : request->Names)
        all_reached &= Visit(name, *request);
    return all_reached ? 0 : 1;
}
