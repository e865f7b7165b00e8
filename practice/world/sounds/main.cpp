#include "base/files.h"
#include "base/log.h"
#include "practice/world/sounds/wav_file.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <string>
#include <vector>

// Makes the sounds of the practice world with a wooden block, wooden bars and small brass bells,
// and writes them as files into a folder.

namespace {

constexpr int rate = 22'050;

// An instrument is the sum of its partials.
struct Partial {
    double Pitch;    // as a multiple of the note's
    double Loudness; // at the start
    double Decay;    // the seconds in which it falls to a third, for the note A4
};
using Instrument = std::vector<Partial>;

const Instrument block = {{1, 1, .03}, {1.62, .5, .015}, {2.93, .2, .008}};
const Instrument bar = {{1, 1, .09}, {3.98, .22, .03}, {9.9, .05, .008}};
const Instrument bell = {
    {1, 1, .42}, {1.004, .5, .35}, {2, .3, .25}, {2.98, .16, .14}, {4.21, .06, .07}};

// The pitches of the one scale that all sounds share. Its F is sharp.
constexpr double D3 = 146.8, A3 = 220, D4 = 293.7, E4 = 329.6, F4 = 370, A4 = 440, B4 = 493.9,
                 D5 = 587.3, E5 = 659.3, F5 = 740, A5 = 880;

struct Note {
    double Start;
    const Instrument& Played;
    double Pitch;
    double Loudness = 1;
};

struct Sound {
    const char* Name;
    double Loudness; // 1 for what calls the player
    double Seconds;
    std::vector<Note> Notes;
    bool Loops = false; // what rings on is heard at the start again
};

const Sound sounds[] = {
    {"click", .5, .15, {{0, block, A5}}},
    {"cancel", .5, .25, {{0, block, F5}, {.07, block, B4}}},
    {"tick", .4, 2, {{0, block, A5}, {1, block, F5}}, true},
    {"lifegain", .5, .5, {{0, bar, A4}, {.125, bar, D5}, {.25, bar, E5, .7}}, true},
    {"lifeloss", .5, .5, {{0, bar, E4}, {.125, bar, D4}, {.25, bar, A3, .7}}, true},
    {"chirp", .8, .9, {{0, bar, A4}, {.09, bar, D5}, {.09, bell, D5, .5}}},
    {"bell", 1, 1.6, {{0, bell, A4}, {0, bar, A4, .5}}},
    {"challeng", 1, 1.6, {{0, bell, D4}, {.16, bell, A4}, {.32, bell, D5}, {.32, bar, D5, .4}}},
    {"announce", 1, 2, {{0, bell, F5, .8}, {.35, bell, D5}}},
    {"openpack",
     .7,
     .8,
     {{0, bar, D4},
      {.05, bar, E4},
      {.1, bar, A4},
      {.15, bar, B4},
      {.2, bar, D5},
      {.25, bell, F5, .3}}},
    {"win",
     1,
     2.4,
     {{0, bar, D4},
      {.14, bar, F4},
      {.28, bar, A4},
      {.42, bar, D5},
      {.42, bell, D4, .6},
      {.42, bell, A4, .5},
      {.42, bell, F5, .4}}},
    {"lose",
     .9,
     2,
     {{0, bar, B4}, {.22, bar, A4}, {.44, bar, E4}, {.7, bar, D4}, {.7, bell, D3, .5}}},
};

void Play(const Note& note, const Sound& sound, std::vector<double>& samples)
{
    constexpr double attack = .003;
    for (const Partial& partial : note.Played) {
        const double frequency = note.Pitch * partial.Pitch;
        const double decay = partial.Decay * std::sqrt(A4 / note.Pitch);
        for (size_t i = 0; i < size_t(8 * decay * rate); ++i) {
            size_t place = size_t(note.Start * rate) + i;
            if (place >= samples.size() && !sound.Loops)
                break;
            const double time = double(i) / rate;
            samples[place % samples.size()] +=
                note.Loudness * partial.Loudness * std::min(time / attack, 1.) *
                std::exp(-time / decay) * std::sin(2 * M_PI * frequency * time);
        }
    }
}

// The greatest loudness over a twentieth of a second.
double LoudnessOf(const std::vector<double>& samples)
{
    constexpr size_t part = rate / 20;
    double greatest = 0;
    for (size_t start = 0; start + part <= samples.size(); start += part / 4) {
        double sum = 0;
        for (size_t i = start; i < start + part; ++i)
            sum += samples[i] * samples[i];
        greatest = std::max(greatest, std::sqrt(sum / part));
    }
    return greatest;
}

Bytes Record(const Sound& sound)
{
    std::vector<double> samples(size_t(sound.Seconds * rate));
    for (const Note& note : sound.Notes)
        Play(note, sound, samples);
    const double volume = .15 * sound.Loudness / LoudnessOf(samples); // several at once stay clear
    ByteWriter bytes;
    for (size_t i = 0; i < samples.size(); ++i) {
        const double end = sound.Loops ? 1 : std::min(double(samples.size() - i) / (.1 * rate), 1.);
        bytes.U16(uint16_t(int16_t(std::lround(32'767 * volume * end * samples[i]))));
    }
    return WavFile({.Rate = rate}, bytes.Written());
}

} // namespace

int main(int, char** arguments)
{
    LogEnabled = false;
    for (const Sound& sound : sounds) {
        const std::string name = std::string(arguments[1]) + "/" + sound.Name + ".wav";
        if (!SaveFile(name, Record(sound))) {
            std::fprintf(stderr, "cannot write %s\n", name.c_str());
            return 1;
        }
    }
}
