namespace DorvoBrumo.Support;

/// <summary>Sends a report with the device's logs to the support.</summary>
public static class BugReportUtility
{
    public static bool IsSending => false;

    public static async Promise<bool> SendAsync(string topic, string message, string? commandId = null)
    {
        await Promise.Yield();
        return false;
    }
}
