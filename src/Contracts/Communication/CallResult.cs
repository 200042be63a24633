/*
 * Wraps the outcome of a call for MessagePack, by number, and for JSON, by name. Each generic
 * subclass derives from the one before and adds a value, from key 4 on, so a new key here must not
 * collide with theirs. Exceptions convert to a failed result through Failed, and ThrowIfFailed
 * turns a failed result back into an exception.
 */
using System.Runtime.ExceptionServices;
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Errors;

namespace ZarederIdeve.Contracts.Communication;

/// <summary>The envelope of an answer of the hub.</summary>
[MessagePackObject]
public class CallResult
{
    /// <summary>
    /// Makes a new object at each access, as the result can be changed and takes its time when it
    /// is made.
    /// </summary>
    public static CallResult Successful => new() { Success = true };

    /// <summary>The server's clock when it answered.</summary>
    [Key(0), JsonPropertyName("process_time")] public DateTime ServerProcessTime { get; set; } = DateTime.UtcNow;

    /// <summary>
    /// False unless set, so a result made from an error needs only its code and message.
    /// </summary>
    [Key(1), JsonPropertyName("success")] public bool Success { get; set; }

    [Key(2), JsonPropertyName("message")] public string? Message { get; set; }

    /// <summary>One of the <see cref="GameExceptions"/>.</summary>
    [Key(3), JsonPropertyName("error_code")] public int ErrorCode { get; set; } = GameExceptions.NoError;

    /// <summary>A client-side failure; not serialized.</summary>
    [IgnoreMember, JsonIgnore] public Exception? ClientException { get; set; }

    public static implicit operator CallResult(Exception exception) => Failed<CallResult>(exception);

    public void ThrowIfFailed()
    {
        // Comes first so that a local failure surfaces as itself, with its first stack trace. A
        // result read from the wire has no such exception and goes by Success.
        if (ClientException != null) ExceptionDispatchInfo.Throw(ClientException);
        if (!Success) throw new InvalidOperationException($"Call failed: {Message} (GameExceptions: {ErrorCode})");
    }

    private protected static T Failed<T>(Exception exception) where T : CallResult, new() =>
        new() { Message = "Client Exception", ClientException = exception, ErrorCode = GameExceptions.UnknownError };
}
