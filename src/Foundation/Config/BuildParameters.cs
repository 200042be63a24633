using System.Globalization;
using Engine.Objects;

namespace Foundation;

/// <summary>Information about this build, written into the asset at build time.</summary>
public sealed class BuildParameters : Service<BuildParameters>
{
    const string Branch = "branch=";
    const string NoLogs = "DISABLE_LOGS";

    [Authored] public string BuildNumber { get; set; } = "-1";

    /// <summary>Which of the content servers downloads come from.</summary>
    [Authored] public string CDNEnvironment { get; set; } = "";

    [Authored] public List<string> Parameters { get; set; } = [];

    public override int ExecutionOrder => -1_000_000;

    public int BuildNumberInt => int.Parse(BuildNumber, CultureInfo.InvariantCulture);

    /// <summary>Empty when the build doesn't say.</summary>
    public string BranchName
    {
        get => Parameters.Find(each => each.Contains(Branch))?.Replace(Branch, "") ?? "";
        set => Parameters = [.. Parameters.Where(each => !each.Contains(Branch)).Append(Branch + value).Distinct()];
    }

    public bool LogsEnabled => ApplicationUtility.IsEditor || !Parameters.Contains(NoLogs);

    public static bool Contains(string parameter) => Instance.Parameters.Contains(parameter);

    public override void OnCreate()
    {
        base.OnCreate();
        Log.Message($"[BuildParameters] Build number: {BuildNumberInt}", this);
    }
}
