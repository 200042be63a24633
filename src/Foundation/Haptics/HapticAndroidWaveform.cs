namespace Foundation.Haptics;

/// <summary>What a vibration motor is told to do, segment by segment.</summary>
/// <param name="Timings">The length of each segment in milliseconds.</param>
/// <param name="Amplitudes">The strength of each, from 0 to 255.</param>
public sealed record HapticAndroidWaveform(long[] Timings, int[] Amplitudes);
