#pragma once

namespace practice {

class Server;

// Makes a bare server the whole practice server.
void AddAllSubjects(Server& server);

} // namespace practice
