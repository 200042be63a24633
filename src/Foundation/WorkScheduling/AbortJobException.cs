namespace Foundation.WorkScheduling;

/// <summary>Thrown by a job that must not be retried.</summary>
public sealed class AbortJobException(string message) : Exception(message)
{
    /// <summary>The first one among a failure and its causes.</summary>
    internal static AbortJobException? FindIn(Exception? failure)
    {
        for (; failure != null; failure = failure.InnerException)
        {
            if (failure is AbortJobException abort) return abort;
            if (failure is AggregateException several)
                return several.InnerExceptions.Select(FindIn).FirstOrDefault(static found => found != null);
        }
        return null;
    }
}
