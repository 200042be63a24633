namespace Foundation;

/// <summary>Sizes for hash tables: primes, each a little above twice the one before.</summary>
public static class HashExtensions
{
    public const int LargestPrimeSize = 87_719;

    static readonly int[] s_primes = [3, 7, 17, 37, 79, 163, 331, 673, 1361, 2729, 5471, 10949, 21911, 43853, LargestPrimeSize];

    public static int GetLargerPrimeSize(int size)
    {
        foreach (int prime in s_primes)
        {
            if (prime >= size) return prime;
        }
        throw new ArgumentOutOfRangeException(nameof(size), size, $"Size cannot be larger than {LargestPrimeSize}");
    }
}
