#include "base/log.h"
#include "cards/string_constants.h"
#include "client/session/login_session.h"

namespace {

// Asks for what the windows show first: the buddies, and whether both sides have the same texts.
void SendFirstRequests(ByteView)
{
    const auto send = [](const ByteWriter& packet) {
        Session.HandleDatagramToLoginServer(packet.Written());
    };
    send(ByteWriter().At(10).U16(151));
    send(ByteWriter().At(10).U16(228).U32(ConstantStringTable.N()));
}

void ShowNotice(ByteView packet)
{
    ByteReader reader(packet);
    const bool ends_log_in = reader.At(12).U8() & 1;
    ServerNotice notice{reader.Text(1023)};
    notice.TooBusy = notice.Text.find("server is too busy") != notice.Text.npos;
    if (const size_t end = notice.Text.find('\xFF'); end != notice.Text.npos) {
        notice.HelpLink = notice.Text.substr(end + 1, 255);
        notice.Text.resize(end);
    }
    Session.Shell->ShowNotice(notice);
    if (!ends_log_in)
        return;
    Session.SetSignInStatus(SignInStep::None);
    if (!notice.TooBusy)
        Session.CancelRetry(); // trying again would only be refused again
}

void ShowTournament(ByteView packet)
{
    ByteReader reader(packet);
    TournamentStatus status;
    status.TournamentID = reader.At(12).U32();
    status.RoomID = reader.U32();
    status.State = reader.U32();
    status.EndTime = reader.U32();
    status.Round = reader.U8();
    const char* const name = Session.MyName.c_str();
    Log("TESLOG (%s) PKTYPE_TOURNAMENT_EVENT_STATUS RECEIVED", name);
    Log("TESLOG (%s) ID is %d, Time is %d, CurRound is %d", name, int(status.TournamentID),
        int(status.EndTime), status.Round);
    Session.Shell->ShowTournament(status);
}

void AskQuestion(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t number = reader.At(12).U32();
    Session.Shell->AskQuestion(number, reader.Text(1023));
}

void OpenVoiceChat(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t user_id = reader.At(12).U32();
    Session.Shell->OpenVoiceChat(user_id, reader.Text(31));
}

void CloseVoiceChat(ByteView packet)
{
    const uint32_t user_id = ByteReader(packet).At(12).U32();
    Log("%u recieved vce cancel pkt from %u", Session.MyUserID, user_id);
    Session.Shell->CloseVoiceChat(user_id);
}

} // namespace

void LoginSession::Dispatch(ByteView received)
{
    // A packet that isn't here is ignored.
    static constexpr struct {
        int Type;
        size_t LeastSize; // up to the last number that the handler always reads
        void (*Handle)(ByteView packet);
    } handlers[] = {
        {2, 532, [](ByteView packet) { Session.AcceptLogIn(packet); }},
        {47, 13, ShowNotice},
        {103, 12, [](ByteView) { Session.SetSignInStatus(SignInStep::LoadingCollection); }},
        {141, 29, ShowTournament},
        {158, 16, AskQuestion},
        {175, 18, [](ByteView packet) { Session.FollowRedirect(packet); }},
        {177, 12, [](ByteView) { Session.WaitForBusyServers(); }},
        {179, 16, OpenVoiceChat},
        {181, 16, CloseVoiceChat},
        {206, 12, [](ByteView) { Session.SetSignInStatus(SignInStep::Accepted); }},
        {221, 12, SendFirstRequests},
        {0xFFFF, 12, [](ByteView) { Session.SendLogIn(); }},
    };
    const int type = PacketType(received);
    for (const auto& handler : handlers) {
        if (handler.Type != type)
            continue;
        if (received.size() >= handler.LeastSize)
            handler.Handle(received);
        else
            Log("packet %d of %zu bytes is too short", type, received.size());
        return;
    }
}
