#pragma once

#include <string>

struct ValdrinDeck;

// A file in which a deck outlives the program. The player is told when it fails him. Main thread
// only.
class Autosave {
public:
    explicit Autosave(std::string name) : name_(std::move(name)) {}

    // False when there is no such file or it is no deck, and then the deck is as it was. What is no
    // deck gets another name and stays: somebody may still want to mend it.
    bool Read(ValdrinDeck& deck);

    // Writes only when the text has changed. False while the deck is nowhere but here.
    [[nodiscard]] bool Keep(const ValdrinDeck& deck);

    // Only a file that it has read or written.
    void Remove();

private:
    const std::string name_;
    std::string text_; // of the deck, as far as it is known
    bool is_written_ = true;
};

// For the deck without a game. Clients that run in one folder have one each. At its start a client
// takes up what none of them holds, if possible one with a deck.
Autosave& AutosaveOfThisClient();
