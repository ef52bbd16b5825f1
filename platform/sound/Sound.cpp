/*
 * Turns wave files and computed tones into blocks of samples and plays them in turn through ALSA.
 * Callers parse or compute on their own thread and put the result into the queue of the one
 * Player, whose worker thread takes the blocks out and writes them to the device. The queue and
 * the event that tells of silence change under one lock, so that WaitForSounds cannot see silence
 * while a sound is still queued.
 */
#include "sound/Sound.h"

#include "core/File.h"
#include "core/Log.h"
#include "core/Resource.h"
#include "core/Thread.h"

#include <alsa/asoundlib.h>
#include <atomic>
#include <cmath>
#include <deque>
#include <numbers>

namespace
{
struct Samples {
    unsigned channels = 1;
    unsigned rate = 22050;
    unsigned bits = 16;
    CString bytes;
};

// Reads a little-endian number from its last byte down: 0x22 0x56 gives 0x56 << 8 | 0x22 = 22050.
// The caller makes sure that the bytes are there. The cast keeps bytes from 0x80 up from becoming
// negative.
unsigned ReadNumber(std::string_view bytes, std::size_t at, int count)
{
    unsigned number = 0;
    while (count-- > 0)
        number = number << 8 | static_cast<unsigned char>(bytes[at + count]);
    return number;
}

std::optional<Samples> ParseWave(std::string_view file)
{
    constexpr unsigned kPlainSamples = 1;
    if (file.size() < 12 || !file.starts_with("RIFF") || file.substr(8, 4) != "WAVE") return {};
    std::optional<Samples> samples;
    for (std::size_t at = 12; at + 8 <= file.size();) {
        // A length that reaches beyond the file is cut by substr to what is there.
        const std::string_view name = file.substr(at, 4), chunk = file.substr(at + 8, ReadNumber(file, at + 4, 4));
        // Chunks begin at even offsets: one of 1 byte takes 8 + 1 + 1 = 10.
        at += 8 + chunk.size() + chunk.size() % 2;
        if (name == "fmt " && chunk.size() >= 16 && ReadNumber(chunk, 0, 2) == kPlainSamples)
            samples = {ReadNumber(chunk, 2, 2), ReadNumber(chunk, 4, 4), ReadNumber(chunk, 14, 2)};
        // Samples mean nothing before their format is known, so an earlier data chunk is passed
        // over.
        if (name != "data" || !samples) continue;
        samples->bytes = chunk;
        // Play divides by the frame size, which these conditions keep above zero.
        const bool isKnown = (samples->bits == 8 || samples->bits == 16) && samples->channels > 0 && samples->rate > 0;
        return isKnown ? samples : std::nullopt;
    }
    return {};
}

// The library would fill the terminal with every place where it has looked for a device.
void KeepQuiet(const char*, int, const char*, int, const char*, ...) {}

class Player
{
public:
    // Never ended: a device that hangs must not hold the program's end up.
    static Player& Get()
    {
        static Player& player = *new Player;
        return player;
    }

    void Add(Samples samples)
    {
        // The sound being played has already left the queue and does not count.
        constexpr std::size_t kMostWaiting = 3;
        const std::scoped_lock lock(lock_);
        if (waiting_.size() < kMostWaiting) waiting_.push_back(std::move(samples));
        // Under the lock: otherwise Take could find the queue empty, and set the event just after
        // this reset.
        quiet.ResetEvent();
        due_.SetEvent();
    }

    const CEvent quiet{CEvent::Reset::ByHand, true};

private:
    std::optional<Samples> Take()
    {
        const std::scoped_lock lock(lock_);
        if (waiting_.empty()) {
            // Run comes back here only after Play has returned, so an empty queue means that the
            // last sound is over, not merely begun.
            quiet.SetEvent();
            return {};
        }
        Samples next = std::move(waiting_.front());
        waiting_.pop_front();
        return next;
    }

    void Run()
    {
        snd_lib_error_set_handler(KeepQuiet);
        while (due_.Wait()) {
            // Several sounds may have come for one wake-up, so the queue is emptied before the
            // next wait.
            while (const std::optional<Samples> samples = Take()) {
                const int error = Play(*samples);
                if (error < 0 && !std::exchange(hasComplained_, true))
                    LogLine(Format("This machine plays no sound: %s", snd_strerror(error)));
            }
        }
    }

    // The device is opened for each sound: headphones come and go.
    int Play(const Samples& samples) const
    {
        constexpr unsigned kLatency = 100'000; // microseconds
        snd_pcm_t* device = nullptr;
        if (const int error = snd_pcm_open(&device, "default", SND_PCM_STREAM_PLAYBACK, 0); error < 0) return error;
        const std::unique_ptr<snd_pcm_t, int (*)(snd_pcm_t*)> closing(device, snd_pcm_close);
        // Wave files hold 8-bit samples unsigned, but 16-bit ones signed.
        const snd_pcm_format_t format = samples.bits == 8 ? SND_PCM_FORMAT_U8 : SND_PCM_FORMAT_S16_LE;
        int error = snd_pcm_set_params(
            device, format, SND_PCM_ACCESS_RW_INTERLEAVED, samples.channels, samples.rate, 1, kLatency);

        // One sample for each channel: 16-bit stereo has 2 * 16 / 8 = 4 bytes.
        const std::size_t frame = samples.channels * samples.bits / 8;
        for (std::string_view rest = samples.bytes; error >= 0 && rest.size() >= frame;) {
            const auto written = snd_pcm_writei(device, rest.data(), std::min<std::size_t>(rest.size() / frame, 1024));
            // After an underrun or a suspend this makes the device ready and returns 0, so the
            // same frames are tried again. Other errors stay negative and end the loop.
            if (written < 0) error = snd_pcm_recover(device, static_cast<int>(written), 1);
            else rest.remove_prefix(written * frame);
        }
        // Closing at once would cut off what is still in the device's buffer.
        if (error >= 0) snd_pcm_drain(device);
        return error;
    }

    CCriticalSection lock_;
    std::deque<Samples> waiting_;
    const CEvent due_;
    bool hasComplained_ = false;
    // Declared last, because members are made in this order and the thread uses those above as
    // soon as it runs.
    CWorkerThread thread_{[this](const CEvent&) { Run(); }};
};
} // namespace

bool PlayWave(std::string_view file)
{
    std::optional<Samples> samples = ParseWave(file);
    if (samples) Player::Get().Add(std::move(*samples));
    return samples.has_value();
}

bool PlaySound(FileId resource)
{
    const FileResource* const file = FindResource(resource);
    return file && PlayWave(file->content);
}

bool PlaySoundFile(const CString& path)
{
    CString file;
    return ReadFile(path, file) && PlayWave(file);
}

// It swells and fades, or it would begin and end with a click.
void Beep(int hertz, int milliseconds)
{
    constexpr double kLoudness = 9000, kSlope = 200;
    Samples tone;
    // The clamp comes before the division and keeps the product within an int: 22050 * 10000 =
    // 220,500,000. The usual 600 ms give 13230 samples.
    const int count = static_cast<int>(tone.rate) * std::clamp(milliseconds, 0, 10'000) / 1000;
    for (int at = 0; at < count; ++at) {
        // Rises over the first 200 samples, about 9 ms, and falls over the last 200: sample 100
        // has half the loudness.
        const double swell = std::min(1.0, std::min(at, count - at) / kSlope);
        const int value = static_cast<int>(kLoudness * swell * std::sin(2 * std::numbers::pi * hertz * at / tone.rate));
        tone.bytes += {static_cast<char>(value), static_cast<char>(value >> 8)};
    }
    Player::Get().Add(std::move(tone));
}

bool WaitForSounds(int milliseconds) { return Player::Get().quiet.Wait(milliseconds); }
