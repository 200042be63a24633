using ZarederIdeve.Contracts.Errors;

namespace ZarederIdeve.Contracts.Communication;

/// <summary>Makes the answer to a call that has failed on the server.</summary>
public static class CallResultHelper
{
    public static CallResult<T> FromException<T>(Exception exception) =>
        new() { ErrorCode = (exception as GameException)?.Code ?? GameExceptions.UnknownError, Message = exception.Message };
}
