using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Social;

/// <summary>How the steps of a sign-in are written into the log.</summary>
static class SignInLog
{
    public static void LogInfo(string line) => Log.Message("[SocialLogin] " + line);

    public static void Warn(string line) => Log.Warning("[SocialLogin] " + line);

    /// <summary>Formats a call's result for the log.</summary>
    public static string Describe<T>(CallResult<T>? result, Func<T?, string> rest) =>
        result == null ? "no answer" : $"success={result.Success} errorCode={result.ErrorCode} {rest(result.Value1)}";

    public static string JoinProviders(IEnumerable<string>? providers) => string.Join(',', providers ?? []);

    public static string DescribeAccount(PlayerAccountSummary? account) =>
        account == null ? "none" : $"{account.Id} '{account.Username}' L{account.Level}";

    /// <summary>The cause inside the wrappings of tasks.</summary>
    public static Exception Unwrap(Exception exception)
    {
        while (exception is AggregateException { InnerExceptions: [var only] }) exception = only;
        return exception;
    }
}
