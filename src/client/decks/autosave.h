#pragma once

#include <string>

struct ValdrinDeck;

// A file in which a deck outlives the program. What goes wrong with it is logged.
class Autosave {
public:
    explicit Autosave(std::string name) : name_(std::move(name)) {}

    // False when there is no such file or it is no deck, and then the deck is as it was.
    bool Read(ValdrinDeck& deck);

    // Writes only when the text has changed.
    void Keep(const ValdrinDeck& deck);

    // A file that it has neither read nor written stays: somebody may still want to mend it.
    void Remove();

private:
    const std::string name_;
    std::string text_; // of the file, as far as it is known
};
