namespace Foundation;

/// <summary>
/// How a request ended. Nothing here is an exception: no connection, no answer in time, and a refusal all end up here.
/// </summary>
/// <param name="Success">The server answered, with a status that stands for success.</param>
/// <param name="ResponseCode">0 when no answer came.</param>
public readonly record struct RequestResult(bool Success, long ResponseCode, string ResponseText, string? ResponseError)
{
    public override string ToString() =>
        Success ? $"( SUCCESS|{ResponseCode} - {ResponseText} )" : $"( FAIL|{ResponseCode} - {ResponseError} )";
}
