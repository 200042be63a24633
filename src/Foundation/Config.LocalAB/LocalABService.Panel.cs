namespace Foundation;

/// <summary>Developer tools: list the experiments and override the variant.</summary>
public sealed partial class LocalABService
{
    readonly List<LocalABTest> m_testsEnrolledThisSession = [];

    public IReadOnlyList<LocalABTest> TestsEnrolledThisSession => m_testsEnrolledThisSession;

    public LocalABTest? GetTest(string name) => Tests.Find(test => test.TestName == name);

    public string? GetSelectedVariant(string testName)
    {
        var test = GetTest(testName);
        return test != null ? GetSelectedVariant(test) : null;
    }

    /// <summary>The first variant stands for an install that hasn't drawn one.</summary>
    public static string? GetSelectedVariant(LocalABTest test) =>
        Config.TryGet(test.ConfigKey, out string? name) ? name : test.Variants.FirstOrDefault()?.VariantName;

    /// <summary>Takes effect at the next start, or with <see cref="ApplyTests"/>.</summary>
    public static void SetSelectedVariant(LocalABTest test, LocalABVariant variant, bool sendAnalyticsEvent)
    {
        Config.Set(test.ConfigKey, variant.VariantName);
        if (sendAnalyticsEvent)
            TalvenAnalytics.SendEvent(new ABTestInfoAnalyticsEvent(new(test.TestName, variant.VariantName), isLocal: true));
    }

    /// <summary>Takes effect at once, but for settings that an install keeps from its first start.</summary>
    /// <param name="adminOverride">Records that the variant was chosen by hand, not at random.</param>
    public static void ApplyVariant(LocalABTest test, LocalABVariant variant, bool adminOverride)
    {
        Config.Set(test.ConfigKey, variant.VariantName);
        if (adminOverride) Config.Set(AdminKeyOf(test), true);
        foreach (var entry in variant.ConfigSet)
        {
            if (!entry.FirstOpenOnly) Config.Set(entry.Key, entry.Value, FlagsOf(entry, isKept: false));
        }
    }

    /// <summary>One line about how this install came to its variant.</summary>
    public string DescribeTestState(LocalABTest test)
    {
        int install = InstallBuild;
        int min = test.MinInstallBuild;
        bool isOldEnough = install >= min;
        if (!Config.TryGet(test.ConfigKey, out string? _))
            return isOldEnough
                ? $"not enrolled yet — rolls at next boot (install {install} >= min {min})"
                : $"NOT APPLIED — min build {min} > install {install} (legacy install): code defaults";
        if (Config.Get(AdminKeyOf(test), false))
            return "ADMIN override via panel " + (isOldEnough
                ? $"(device also organically eligible, install {install})"
                : $"(device is min-build-excluded: install {install} < {min})");
        string session = m_testsEnrolledThisSession.Contains(test) ? "THIS session" : "in an earlier session";
        return $"enrolled organically {session} (install {install} >= min {min})";
    }

    static string AdminKeyOf(LocalABTest test) => test.ConfigKey + "_admin";
}
