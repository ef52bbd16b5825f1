/*
 * Plays through ALSA devices that each test defines in a configuration of its own: one that writes
 * what it gets to a file, and none at all. Both tests wait for silence before they look at the
 * result, since the playing is done on another thread.
 */
#include "sound/Sound.h"

#include "core/File.h"
#include "core/Log.h"
#include "core/testing/TestFolder.h"

#include <alsa/asoundlib.h>
#include <atomic>

namespace
{
using namespace std::string_literals;

// The odd LIST chunk with its padding byte and the data length of 65535, more than follows, try
// the parser's skipping and cutting.
CString MakeWave(const CString& samples, char bits = 16)
{
    return "RIFF\0\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x22\x56\0\0\0\0\0\0\2\0"s + bits +
           "\0LIST\1\0\0\0x\0data\xFF\xFF\0\0"s + samples;
}

void UseDevice(const CTestFolder& folder, const CString& definition)
{
    const CString path = folder.GetPath() + "/devices.conf";
    ReplaceFile(path, definition);
    setenv("ALSA_CONFIG_PATH", path.c_str(), 1);
    // ALSA keeps the configuration it has read; without this the next open would not see the new
    // path.
    snd_config_update_free_global();
}

TEST(Sound, TheSamplesReachTheDevice)
{
    const CTestFolder folder;
    const CString heard = folder.GetPath() + "/heard", samples(6000, 'a');
    UseDevice(folder, Format(R"(pcm.default { type file; file "%s"; slave.pcm { type null } })", heard));
    for (const CString& damaged : {""s, "RIFF"s, MakeWave(samples, 24), MakeWave("").substr(0, 30)})
        EXPECT_FALSE(PlayWave(damaged));
    EXPECT_TRUE(PlayWave(MakeWave(samples)));
    ASSERT_TRUE(WaitForSounds(30'000));
    CString played;
    ReadFile(heard, played);
    EXPECT_TRUE(played.starts_with(samples));
}

TEST(Sound, AMachineWithoutAnySaysSoOnce)
{
    // Atomic, because the player logs from its own thread.
    static std::atomic<int> lines;
    const CTestFolder folder;
    UseDevice(folder, "");
    SetLogSink([](const CString&) { ++lines; });
    for (int count = 0; count < 3; ++count) {
        Beep();
        ASSERT_TRUE(WaitForSounds(30'000));
    }
    SetLogSink(nullptr);
    EXPECT_EQ(lines, 1);
}
} // namespace
