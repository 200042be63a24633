using System.Runtime.InteropServices;

namespace Art.Sound;

/// <summary>A finished sound as the ear gets it: how loud, how much of it on a small speaker, how shrill.</summary>
sealed class Hearing
{
    /// <summary>Small speakers play next to nothing below.</summary>
    const double SmallSpeaker = 250;

    /// <summary>The ear is sharpest here, and tires soonest.</summary>
    const double ShrillFrom = 2500, ShrillTo = 6000;

    /// <summary>Seconds over which the ear takes in a sound, and over which broadcasters compare how loud one is.</summary>
    const double Moment = .1, Spell = .4;

    const int Channels = 2;

    readonly double[] m_samples;

    Hearing(double[] samples) => m_samples = samples.Length > 0 ? samples : [0, 0];

    public double Seconds => (double)m_samples.Length / Channels / Synth.Rate;

    public double PeakDb => Decibels(m_samples.Max(Math.Abs));

    /// <summary>Of the loudest tenth of a second, with the frequencies weighted as they are heard.</summary>
    public double Loudness => Loudest(Weighted());

    /// <summary>Of the loudest 0.4 seconds: what makes one sound seem louder than another that is as loud for a moment.</summary>
    public double LastingLoudness => Loudest(Weighted(), Spell);

    /// <summary>How much quieter it is on a small speaker.</summary>
    public double SmallSpeakerLoss => Loudness - Loudest(HighPass(HighPass(Weighted(), SmallSpeaker), SmallSpeaker));

    /// <summary>The shrill part against the whole.</summary>
    public double Shrillness => Loudest(LowPass(HighPass(Weighted(), ShrillFrom), ShrillTo)) - Loudness;

    /// <summary>How much louder it is on the left, in decibels. From about 1.5 on it is heard beside the middle.</summary>
    public double Lean
    {
        get
        {
            double[] weighted = Weighted();
            return Decibels(Size(weighted, 0) / Math.Max(Size(weighted, 1), 1e-6));
        }
    }

    /// <summary>Milliseconds of silence before it begins.</summary>
    public double Delay
    {
        get
        {
            double threshold = m_samples.Max(Math.Abs) * .02;
            return Array.FindIndex(m_samples, sample => Math.Abs(sample) >= threshold) / Channels * 1000.0 / Synth.Rate;
        }
    }

    /// <summary>Reads any file that sox knows.</summary>
    public static Hearing Of(string file)
    {
        string raw = Path.Combine(Folders.Work, Path.GetFileName(file) + ".f64");
        Command.Run("sox", ["-V1", file, "-t", "f64", "-r", $"{Synth.Rate}", "-c", $"{Channels}", raw]);
        double[] samples = MemoryMarshal.Cast<byte, double>(File.ReadAllBytes(raw)).ToArray();
        File.Delete(raw);
        return new Hearing(samples);
    }

    /// <summary>The average strength of one channel.</summary>
    static double Size(double[] samples, int channel) =>
        Math.Sqrt(samples.Where((_, i) => i % Channels == channel).Average(sample => sample * sample));

    static double Decibels(double size) => 20 * Math.Log10(Math.Max(size, 1e-6));

    /// <summary>The level of the loudest window. Sounds shorter than one count as long, since short ones are heard softer.</summary>
    static double Loudest(double[] samples, double seconds = Moment)
    {
        double sum = 0, most = 0;
        int window = (int)(seconds * Synth.Rate) * Channels;
        for (int i = 0; i < samples.Length; i++)
        {
            sum += samples[i] * samples[i];
            if (i >= window) sum -= samples[i - window] * samples[i - window];
            most = Math.Max(most, sum);
        }
        return Decibels(Math.Sqrt(most / window));
    }

    /// <summary>The ear's weighting of ITU-R BS.1770: less bass, and 4 dB more from 2 kHz on.</summary>
    double[] Weighted()
    {
        double[] bright = HighPass(m_samples, 1500);
        double[] shelved = [.. m_samples.Zip(bright, (sample, high) => sample + .58 * high)];
        return HighPass(shelved, 60);
    }

    static double[] HighPass(double[] samples, double pitch) => [.. samples.Zip(LowPass(samples, pitch), (all, low) => all - low)];

    static double[] LowPass(double[] samples, double pitch)
    {
        double[] low = new double[samples.Length];
        double step = 1 - Math.Exp(-Math.Tau * pitch / Synth.Rate);
        for (int i = 0; i < samples.Length; i++)
        {
            double before = i >= Channels ? low[i - Channels] : 0;
            low[i] = before + step * (samples[i] - before);
        }
        return low;
    }
}
