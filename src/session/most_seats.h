#pragma once

// No table of the service has more: no waiting room, no draft and no duel.
constexpr int MostSeats = 8;
