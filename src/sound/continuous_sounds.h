#pragma once

#include "base/bytes.h"

#include <string>

// Sounds that go on until they are stopped, such as the ticking of a clock. Four are heard at a
// time, those with the highest volume times importance; the others wait for their turn. A sound
// with a sample and an importance is heard as soon as it can be. Main thread only.
class ContinuousSound {
public:
    ContinuousSound() = default;
    ~ContinuousSound() { Stop(); }
    ContinuousSound(const ContinuousSound&) = delete;
    ContinuousSound& operator=(const ContinuousSound&) = delete;

    void SetSample(const std::string& name); // of a sound file
    void SetVolume(int volume);              // 0 to 127
    void SetImportance(int level);           // 0 silences it, as from the start
    void Stop() { SetImportance(0); }

    // Says whether it is heard now.
    bool Play();

    // Set for a sound that PauseAllContSounds and EndAllSounds leave alone.
    bool KeepsPlaying = false;

private:
    void Rethink();
    void Wait();
    void Leave();
    static void FillChannels();
    static int PriorityOf(const ContinuousSound* sound) { return sound ? sound->priority_ : 0; }

    const Bytes* sample_ = nullptr;
    int given_volume_ = -1;
    int volume_ = 100;
    int level_ = 0;
    int priority_ = 0; // above 0 while it is heard or waits
};

void PauseAllContSounds(bool paused);

// Exit steps.
void EndAllSounds(); // effects, too
void KillContinuousSounds();
