#include "client/decks/autosave.h"

#include "base/files.h"
#include "base/log.h"
#include "client/decks/deck_file.h"

bool Autosave::Read(ValdrinDeck& deck)
{
    if (!FindFile(name_, false))
        return false;
    const Result<Done> read = deck.Read(name_);
    if (read)
        text_ = deck.Text();
    else
        Log("The autosave %s is passed over: %s", name_.c_str(), read.Reason().c_str());
    return bool(read);
}

void Autosave::Keep(const ValdrinDeck& deck)
{
    std::string text = deck.Text();
    if (text == text_)
        return;
    if (deck.Write(name_))
        text_ = std::move(text);
    else
        Log("The autosave %s cannot be written", name_.c_str());
}

void Autosave::Remove()
{
    if (!text_.empty() && RemoveFile(name_))
        text_.clear();
}
