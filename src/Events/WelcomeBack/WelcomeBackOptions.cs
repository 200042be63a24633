using Core.LiveOps.WelcomeBack;

namespace Core.Options;

/// <summary>Fakes an absence for the comeback gift.</summary>
sealed class WelcomeBackOptions : DebugOptions
{
    const string WelcomeBack = "Welcome Back";

    [Option(WelcomeBack, "Status", Sort = 1)]
    public string Welcome_Back_Status => WelcomeBackService.Instance.DebugStatus;

    [Option(WelcomeBack, "Away 7 Days (then relaunch)", Sort = 2)] public void Welcome_Back_Away_7() => SetAwayDays(7);

    [Option(WelcomeBack, "Away 15 Days (then relaunch)", Sort = 3)] public void Welcome_Back_Away_15() => SetAwayDays(15);

    [Option(WelcomeBack, "Away 31 Days (then relaunch)", Sort = 4)] public void Welcome_Back_Away_31() => SetAwayDays(31);

    [Option(WelcomeBack, "Reset", Sort = 5)]
    public void Welcome_Back_Reset() => WelcomeBackService.Instance.DebugReset();

    static void SetAwayDays(int days) => WelcomeBackService.Instance.DebugSetAwayDays(days);
}
