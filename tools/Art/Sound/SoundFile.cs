namespace Art.Sound;

/// <summary>Normalises samples and writes them as OGG files.</summary>
static class SoundFile
{
    /// <summary>Softens the peaks a little, fades out the end, and writes a mono effect normalised to the given peak.</summary>
    public static void WriteEffect(string name, Synth synth, double peakDb, string folder = "sound")
    {
        double loudest = synth.Samples.Max(Math.Abs);
        double[] samples = synth.Samples[..LengthHeard(synth.Samples, loudest)];
        int fade = Synth.Rate / 50;
        for (int i = 0; i < samples.Length; i++)
            samples[i] = Math.Tanh(samples[i] / loudest * 1.3) * Math.Min(1, (samples.Length - 1 - i) / (double)fade);
        Write($"{folder}/{name}", samples, 1, peakDb, quality: 4);
    }

    /// <summary>A tail that nobody hears would keep one of the game's few voices busy.</summary>
    static int LengthHeard(double[] samples, double loudest)
    {
        const double silence = .004;
        int last = Array.FindLastIndex(samples, sample => Math.Abs(sample) > loudest * silence);
        return Math.Min(last + Synth.Rate / 50, samples.Length);
    }

    /// <summary>Writes a mono effect that repeats after so many seconds; what sounds longer goes on in its start.</summary>
    public static void WriteLoop(string name, Synth synth, double seconds, double peakDb)
    {
        double[] samples = synth.Samples[..(int)(seconds * Synth.Rate)];
        for (int i = samples.Length; i < synth.Samples.Length; i++) samples[i % samples.Length] += synth.Samples[i];
        Write($"sound/{name}", samples, 1, peakDb, quality: 2);
    }

    /// <summary>Writes mono or interleaved stereo samples, normalised to the given peak.</summary>
    public static void Write(string path, double[] samples, int channels, double peakDb, int quality)
    {
        double gain = Math.Pow(10, peakDb / 20) / samples.Max(Math.Abs) * short.MaxValue;
        string raw = Path.Combine(Folders.Work, Path.GetFileName(path) + ".raw");
        string ogg = Path.Combine(Folders.Content, path + ".ogg");
        Directory.CreateDirectory(Path.GetDirectoryName(ogg)!);
        using (var file = new BinaryWriter(File.Create(raw)))
        {
            foreach (double sample in samples) file.Write((short)Math.Round(sample * gain));
        }
        Command.Run(
            "oggenc", ["-Q", "-r", "-R", $"{Synth.Rate}", "-C", $"{channels}", "-q", $"{quality}", "-s", "1", raw, "-o", ogg]);
        File.Delete(raw);
    }
}
