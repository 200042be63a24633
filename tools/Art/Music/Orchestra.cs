using System.Runtime.InteropServices;
using Art.Sound;

namespace Art.Music;

/// <summary>Renders scores with the sound font and writes them as the game's music files.</summary>
static class Orchestra
{
    const string SoundFont = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3";

    /// <summary>The length of the cross-fade at the loop's seam, in samples.</summary>
    const int Seam = 2048;

    /// <summary>Plays a piece three times and keeps the second, so that the tail of its end sounds in its start.</summary>
    public static void WriteLoop(string name, Midi midi, int beats, Action<double> play)
    {
        for (int pass = 0; pass < 3; pass++) play(pass * beats);
        double[] played = Play(name, midi);
        int length = (int)Math.Round(beats * 60 / midi.BeatsPerMinute * Synth.Rate) * 2;
        double[] loop = played[length..(length * 2)];
        for (int i = 0; i < Seam; i++)
        {
            double share = (i / 2 + 1) / (Seam / 2 + 1.0);
            loop[i] = played[length * 2 + i] * (1 - share) + loop[i] * share;
        }
        Level(loop);
        SoundFile.Write($"music/{name}", loop, channels: 2, peakDb: 20 * Math.Log10(loop.Max(Math.Abs)), quality: 4);
    }

    public static void WriteJingle(string name, Midi midi, double seconds)
    {
        double[] played = Play(name, midi);
        Array.Resize(ref played, (int)(seconds * Synth.Rate) * 2);
        int fade = Synth.Rate;
        for (int i = 0; i < fade; i++) played[^(i + 1)] *= i / (double)fade;
        SoundFile.Write($"music/{name}", played, channels: 2, peakDb: -3, quality: 4);
    }

    /// <summary>Normalises a loop to -20 dB on average, with peaks soft-limited to -3 dB.</summary>
    static void Level(double[] samples)
    {
        const double peak = .7, knee = .4;
        double average = Math.Sqrt(samples.Average(s => s * s));
        for (int i = 0; i < samples.Length; i++)
        {
            double sample = samples[i] * .1 / average, size = Math.Abs(sample);
            samples[i] = size <= knee
                ? sample
                : Math.Sign(sample) * (knee + (peak - knee) * Math.Tanh((size - knee) / (peak - knee)));
        }
    }

    /// <summary>Returns interleaved stereo samples.</summary>
    static double[] Play(string name, Midi midi)
    {
        string notes = Path.Combine(Folders.Work, name + ".mid"), raw = Path.Combine(Folders.Work, name + ".raw");
        midi.Save(notes);
        Command.Run(
            "fluidsynth", ["-niq", "-g", "0.3", "-r", $"{Synth.Rate}", "-T", "raw", "-O", "s16", "-F", raw, SoundFont, notes]);
        var samples = MemoryMarshal.Cast<byte, short>(File.ReadAllBytes(raw)).ToArray();
        File.Delete(raw);
        return [.. samples.Select(sample => (double)sample / short.MaxValue)];
    }
}
