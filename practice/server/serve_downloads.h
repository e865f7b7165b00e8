#pragma once

#include "net/real_tcp_connection.h"
#include "practice/server/server_subject.h"

#include <memory>
#include <string>
#include <vector>

namespace practice {

// A web server on a free port, which players are told of when they sign in. It answers one request
// on each connection.
class WebServer : public Subject {
public:
    explicit WebServer(Server& server);

    std::string Url; // with its closing slash

protected:
    struct Answer {
        std::string Text;
        bool Closes = true; // the connection, when it is sent
    };

    // In the path blanks are blanks again.
    virtual Answer AnswerTo(const std::string& path) = 0;

private:
    struct Visitor {
        std::unique_ptr<RealTCPConnection> Line;
        std::string Request;
        std::optional<Answer> Reply;
        size_t Sent = 0;
    };

    void FillAccount(User& user) override;
    void AddSockets(std::vector<SocketConnection*>& lines) override;
    void Work() override;

    void Receive(Visitor& visitor);
    void SendMore(Visitor& visitor);

    RealTCPConnection listener_;
    std::vector<Visitor> visitors_;
    bool will_wake_ = false;
};

// Serves the files of a folder.
class Downloads : public WebServer {
public:
    explicit Downloads(Server& server);

private:
    Answer AnswerTo(const std::string& path) override;

    const std::string folder_;
};

} // namespace practice
