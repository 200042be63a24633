/*
 * Adds a third value under key 6 to the two that it inherits under 4 and 5. A tuple of three
 * converts to a success, with its items in the order of the keys.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication;

/// <summary>An answer with three values.</summary>
[MessagePackObject]
public class CallResult<T1, T2, T3> : CallResult<T1, T2>
{
    [Key(6), JsonPropertyName("value3")] public T3? Value3 { get; set; }

    public static implicit operator CallResult<T1, T2, T3>((T1, T2, T3) values) =>
        new() { Success = true, Value1 = values.Item1, Value2 = values.Item2, Value3 = values.Item3 };

    /// <summary>
    /// Each level declares its own conversion, since the inherited one makes only the base type.
    /// </summary>
    public static implicit operator CallResult<T1, T2, T3>(Exception exception) => Failed<CallResult<T1, T2, T3>>(exception);
}
