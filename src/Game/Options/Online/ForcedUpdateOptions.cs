using DorvoBrumo.Backend.Version;

namespace Core.Options;

/// <summary>The forced-update check. Once triggered it stays so until the program ends.</summary>
sealed class ForcedUpdateOptions : DebugOptions
{
    const string ForcedUpdateCategory = "Forced Update";

    [Option(ForcedUpdateCategory, "Status")]
    public string ForcedUpdateStatus
    {
        get
        {
            var gate = ForcedUpdateService.Instance;
            string state = !gate.IsUpdateRequired ? $"open, login verdict {(gate.LoginVerdictKnown ? "in" : "pending")}"
                : gate.RequiredBuild < 1 ? $"WALLED ({gate.Reason})"
                : $"WALLED ({gate.Reason}, needs {gate.RequiredBuild})";
            return $"build {gate.CurrentBuild}, checks {(gate.ChecksEnabled ? "on" : "off")}, {state}";
        }
    }

    [Option(ForcedUpdateCategory, "Force: Remote Config")]
    public void ForceUpdateRemoteConfig() => ForceUpdate(ForcedUpdateReason.RemoteConfig);

    [Option(ForcedUpdateCategory, "Force: Newer Save")]
    public void ForceUpdateNewerSave() => ForceUpdate(ForcedUpdateReason.NewerSave);

    [Option(ForcedUpdateCategory, "Force: Server Verdict")]
    public void ForceUpdateServerVerdict() => ForceUpdate(ForcedUpdateReason.Server);

    static void ForceUpdate(ForcedUpdateReason reason) => ForcedUpdateService.Instance.DebugForce(reason);
}
