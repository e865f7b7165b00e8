#include "practice/server/all_subjects.h"

#include "practice/server/practice_server.h"
#include "practice/server/serve_notices.h"

namespace practice {

// They hear of a log-in in this order. A constructor can only get those before it.
void AddAllSubjects(Server& server)
{
    server.Add<Notices>();
}

} // namespace practice
