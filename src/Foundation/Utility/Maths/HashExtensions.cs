namespace Foundation;

/// <summary>Sizes for hash tables: primes, each a little above twice the one before.</summary>
public static class HashExtensions
{
    static readonly int[] s_primes = [3, 7, 17, 37, 79, 163, 331, 673, 1361, 2729, 5471, 10949, 21911, 43853, 87719];

    public static int GetLargerPrimeSize(int size)
    {
        foreach (int prime in s_primes)
        {
            if (prime >= size) return prime;
        }
        throw new ArgumentOutOfRangeException(nameof(size), size, $"Size cannot be larger than {s_primes[^1]}");
    }
}
