#pragma once

#include <string>
#include <string_view>

// The texts that the player reads, looked up by their English wording, which serves when there is
// no translation. Main thread only.
//
// Values stand in brackets, so that a translation can put them where its language needs them:
// GetString("[3] weeks"). The brackets never show.

std::string GetString(std::string_view english);

// The translation of a format, to be used with SPrintF. A translation whose conversions don't fit
// those of the English format is left out.
std::string GetFormat(std::string_view english);

// Replaces all translations by those of a language out of a translation file. The language
// "backwards" spells every text of the file backwards, to show the texts that miss in it.
void OpenLanguageFile(const std::string& name, std::string_view language);
