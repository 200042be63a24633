/*
 * Adds support actions to the debug options: one sends an automated bug report, the others open a
 * Helpshift screen, or do nothing while there is no HelpshiftService instance.
 */
using DorvoBrumo.Support;

namespace Core.Options;

/// <summary>Options for contacting support.</summary>
public sealed partial class DebugOptions
{
    const string SupportCategory = "Support";

    [Option(SupportCategory)] public void SendBugReport() => BugReportUtility.SendAutomated("SR panel");

    [Option(SupportCategory)]
    public void HelpshiftConversation()
    {
        if (HelpshiftService.HasInstance) HelpshiftService.Instance.ShowConversation();
    }

    [Option(SupportCategory)]
    public void HelpshiftFAQs()
    {
        if (HelpshiftService.HasInstance) HelpshiftService.Instance.ShowFAQs();
    }
}
