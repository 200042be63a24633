namespace Foundation;

/// <summary>The result of a request. Connection failures, timeouts and error statuses are reported here, not thrown.</summary>
/// <param name="Success">The server answered, with a status that stands for success.</param>
/// <param name="ResponseCode">0 when no answer came.</param>
public readonly record struct RequestResult(bool Success, long ResponseCode, string ResponseText, string? ResponseError)
{
    public override string ToString() =>
        Success ? $"( SUCCESS|{ResponseCode} - {ResponseText} )" : $"( FAIL|{ResponseCode} - {ResponseError} )";
}
