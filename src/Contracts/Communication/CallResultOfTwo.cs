/*
 * Adds a second value under key 5 to the one that it inherits under 4. A tuple of two converts to
 * a success.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication;

/// <summary>An answer with two values.</summary>
[MessagePackObject]
public class CallResult<T1, T2> : CallResult<T1>
{
    [Key(5), JsonPropertyName("value2")] public T2? Value2 { get; set; }

    public static implicit operator CallResult<T1, T2>((T1, T2) values) =>
        new() { Success = true, Value1 = values.Item1, Value2 = values.Item2 };

    /// <summary>
    /// Both values keep their defaults in a failed result, so check for success before reading
    /// them.
    /// </summary>
    public static implicit operator CallResult<T1, T2>(Exception exception) => Failed<CallResult<T1, T2>>(exception);
}
