namespace Foundation;

public static class ExceptionExtensions
{
    internal const string SilentKey = "silent";

    /// <summary>A silent exception reaches crash reports only as a small sample. Returns the exception, to be thrown.</summary>
    public static Exception SetSilent(this Exception ex, bool silent = true)
    {
        if (ex == null) throw new ArgumentNullException(nameof(ex), "Cannot mark a null exception as silent.");
        ex.Data[SilentKey] = silent;
        return ex;
    }
}
