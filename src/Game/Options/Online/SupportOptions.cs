using DorvoBrumo.Support;

namespace Core.Options;

/// <summary>Options for contacting support.</summary>
sealed class SupportOptions : DebugOptions
{
    const string SupportCategory = "Support";

    [Option(SupportCategory)] public void SendBugReport() => BugReportUtility.SendAutomated("SR panel");

    [Option(SupportCategory)] public void HelpshiftConversation() => WithSupportKit(static kit => kit.ShowConversation());

    [Option(SupportCategory)] public void HelpshiftFAQs() => WithSupportKit(static kit => kit.ShowFAQs());

    static void WithSupportKit(Action<HelpshiftService> show)
    {
        if (HelpshiftService.HasInstance) show(HelpshiftService.Instance);
        else Log.Warning("[DebugOptions] There is no support kit here; players write with the ticket form.");
    }
}
