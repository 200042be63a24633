using System.Globalization;
using System.Numerics;

namespace Foundation;

/// <summary>
/// Computes the short hash tag over an event's ids. It is fast, not cryptographic: it catches accidents and casual forgery.
/// </summary>
public static class HashManager
{
    const int Rotation = 13;
    const int Shift = 32;
    const ulong Multiplier = 0x9E37_79B9_7F4A_7C15;

    /// <param name="key">Not empty.</param>
    /// <param name="seed">What the build and the collector agree on.</param>
    /// <returns>16 hexadecimal digits.</returns>
    public static string CreateHashV2(string message, string key, ulong seed)
    {
        ulong state = seed;
        for (int i = 0; i < message.Length; i++)
        {
            ulong value = message[i] * 31u + key[i % key.Length];
            state = BitOperations.RotateLeft(state, Rotation) ^ value;
        }

        state = (state ^ (state >> Shift)) * Multiplier;
        return (state ^ (state >> Shift)).ToString("x16", CultureInfo.InvariantCulture);
    }
}
