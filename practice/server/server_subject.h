#pragma once

#include "base/bytes.h"
#include "net/packet_types.h"
#include "practice/server/server_user.h"

#include <functional>
#include <vector>

class SocketConnection;

namespace practice {

class Server;

// What the server does about one subject. Its constructor names the packets that it handles and
// asks server_.Options for its own; serve_notices.h is a small example. The server owns it.
//
// Nothing sleeps: what is to happen later goes to Server::After. A subject keeps card ids, never
// records, since in a test the client reads the cards anew.
class Subject {
public:
    explicit Subject(Server& server) : server_(server) {}
    virtual ~Subject() = default;

    // Just before a user is told of his account: the time to fill it in. Nothing is sent here.
    virtual void FillAccount(User&) {}

    // What it keeps from one run of the server to the next. It is asked in every pass, and told
    // right after its constructor, if there is anything.
    virtual void Remember(ByteWriter&) const {}
    virtual void Recall(ByteReader) {}

    virtual void LoggedIn(User&) {}
    virtual void CameBack(User&) {} // on a new line, and has got what he had missed
    virtual void SignedOut(User&) {}

    // For a subject with lines of its own: the server wakes up when one of them has data, and lets
    // the subject work in every pass.
    virtual void AddSockets(std::vector<SocketConnection*>&) {}
    virtual void Work() {}

protected:
    // Handles the packets of a type that users send on the login line. The reader stands behind
    // the header. Where subjects share a type, their handlers say whether they have taken the
    // packet. These are asked first; one without a result gets what they leave.
    template <class Own>
    void On(PacketKind type, bool (Own::*handler)(User&, ByteReader))
    {
        AddRow(type, true, std::bind_front(handler, static_cast<Own*>(this)));
    }
    template <class Own>
    void On(PacketKind type, void (Own::*handler)(User&, ByteReader))
    {
        AddRow(type, false, [this, handler](User& user, ByteReader packet) {
            (static_cast<Own*>(this)->*handler)(user, packet);
            return true;
        });
    }

    Server& server_;

private:
    void AddRow(PacketKind type, bool may_decline, std::function<bool(User&, ByteReader)> take);
};

} // namespace practice
