#pragma once

#include "client/test_server.h"
#include "practice/server/serve_downloads.h"

#include <map>
#include <string>
#include <vector>

// A web server that answers what the test says. Whoever signs in after it has joined the practice
// server downloads from it, or from where its Url is made to point.
struct ScriptedWeb : practice::WebServer {
    using WebServer::Answer;
    using WebServer::WebServer;

    static ScriptedWeb& Join(Server& server)
    {
        server.Add<ScriptedWeb>();
        return server.Get<ScriptedWeb>();
    }

    static Answer File(const std::string& content)
    {
        return {
            "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(content.size()) + "\r\n\r\n" +
            content};
    }

    std::map<std::string, Answer> Answers = {{"/brklinks.txt", File("")}}; // all else is not found
    std::vector<std::string> Paths;                                        // that were asked for

private:
    Answer AnswerTo(const std::string& path) override
    {
        Paths.push_back(path);
        return Answers.contains(path) ? Answers[path] : Answer{"HTTP/1.1 404 No\r\n\r\n"};
    }
};
