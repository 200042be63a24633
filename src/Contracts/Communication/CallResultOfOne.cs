/*
 * Adds one value under key 4, right after the base's keys 0 to 3. A method can return the bare
 * value or an exception, and either converts to the result.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication;

/// <summary>An answer with one value.</summary>
[MessagePackObject]
public class CallResult<T1> : CallResult
{
    [Key(4), JsonPropertyName("value1")] public T1? Value1 { get; set; }

    public static implicit operator CallResult<T1>(T1 value) => new() { Success = true, Value1 = value };

    public static implicit operator CallResult<T1>(Exception exception) => Failed<CallResult<T1>>(exception);
}
