namespace Art.Sound;

/// <summary>
/// A small synthesiser: sums of gliding, fading tones and filtered noise. Times are seconds; a fade is the time to -60 dB.
/// </summary>
sealed class Synth(double seconds, int seed = 1)
{
    public const int Rate = 44100;

    readonly Random m_random = new(seed);

    public double[] Samples { get; } = new double[(int)(seconds * Rate)];

    /// <summary>A random number in the range, for this sound's small variations.</summary>
    public double Between(double low, double high) => low + (high - low) * m_random.NextDouble();

    /// <summary>A tone that glides from one pitch to another.</summary>
    public Synth Tone(double at, double from, double to, double glide, double fade, double gain, double attack = .002)
    {
        double phase = 0;
        return Add(at, t =>
        {
            phase += (to + (from - to) * Math.Exp(-t / glide)) / Rate;
            return gain * Envelope(t, attack, fade) * Math.Sin(phase * Math.Tau);
        });
    }

    /// <summary>Something struck: its partials are multiples of the pitch, and fade sooner the higher they are.</summary>
    public Synth Ring(double at, double pitch, double fade, double gain, params double[] partials)
    {
        for (int i = 0; i < partials.Length; i++)
        {
            double partial = pitch * partials[i];
            if (partial < Rate * .45) Tone(at, partial, partial, 1, fade / (1 + i * .7), gain / (1 + i * .9), .0008);
        }
        return this;
    }

    /// <summary>Band-passed noise around a gliding pitch; a width of 1 is broad, .1 almost a whistle.</summary>
    public Synth Noise(
        double at, double from, double to, double glide, double width, double fade, double gain, double attack = .001)
    {
        double low = 0, band = 0, soft = 0;
        return Add(at, t =>
        {
            double pitch = Math.Min(to + (from - to) * Math.Exp(-t / glide), Rate * .3);
            double g = Math.Tan(Math.PI * pitch / Rate);
            double high = (m_random.NextDouble() * 2 - 1 - (width + g) * band - low) / (1 + g * (width + g));
            double middle = g * high + band;
            double below = g * middle + low;
            (band, low) = (g * high + middle, g * middle + below);
            soft += (1 - Math.Exp(-Math.Tau * pitch * 1.4 / Rate)) * (middle * width - soft);
            return gain * Envelope(t, attack, fade) * soft;
        });
    }

    public Synth Noise(double at, double pitch, double fade, double gain) => Noise(at, pitch, pitch, 1, 1.4, fade, gain);

    /// <summary>The soft echoes of a small wooden room: a few hundred, ever fainter and duller.</summary>
    public Synth Room(double share = .16, double length = .28)
    {
        double[] dry = [.. Samples];
        double[] dull = new double[dry.Length];
        for (int i = 1; i < dry.Length; i++) dull[i] = dull[i - 1] + .35 * (dry[i] - dull[i - 1]);
        var echoes = new Random(5);
        for (int echo = 0; echo < 260; echo++)
        {
            double t = .004 + length * echoes.NextDouble();
            double gain = share * .3 * Math.Pow(.001, t / length / 1.2) * (echoes.Next(2) * 2 - 1);
            int delay = (int)(t * Rate);
            for (int i = delay; i < Samples.Length; i++) Samples[i] += gain * dull[i - delay];
        }
        return this;
    }

    Synth Add(double at, Func<double, double> sample)
    {
        int start = (int)(at * Rate);
        for (int i = start; i < Samples.Length; i++) Samples[i] += sample((i - start) / (double)Rate);
        return this;
    }

    static double Envelope(double t, double attack, double fade) => Math.Min(1, t / attack) * Math.Pow(.001, t / fade);
}
