namespace ZarederIdeve.Contracts.Constants;

/// <summary>What the server may ask a player's device to do.</summary>
public static class PlayerCommandTypes
{
    public const string SendBugReport = "send_bug_report";

    public static IReadOnlyList<string> All { get; } = [SendBugReport];

    public static bool IsKnown(string? commandType) => All.Contains(commandType);
}
