using Engine.Device;
using Engine.Maths;
using Engine.Objects;

namespace Foundation;

/// <summary>Applies this install's variants of the running experiments at every start.</summary>
public sealed class LocalABService : Service<LocalABService>
{
    /// <summary>The one setting of an experiment that follows the player to other devices.</summary>
    const string SyncedKey = "progress_offer_config_version";

    readonly List<LocalABTest> m_testsEnrolledThisSession = [];

    [Authored] public List<LocalABTest> Tests { get; set; } = [];

    public override int ExecutionOrder => -5;

    public IReadOnlyList<LocalABTest> TestsEnrolledThisSession => m_testsEnrolledThisSession;

    /// <summary>The build with which this install began; 0 when it is older than the record of it.</summary>
    static int InstallBuild => Config.Get("AbInstallBuild", Config.Get("InstallBuild", 0));

    public override void OnCreate()
    {
        base.OnCreate();
        Log.Message($"[LocalABService] Local AB Service: {Tests.Count} tests loaded", this);
        ApplyTests();
    }

    public void ApplyTests()
    {
        foreach (var test in Tests)
        {
            try
            {
                HandleTest(test);
            }
            catch (Exception exception)
            {
                Log.Exception(new InvalidOperationException("[LocalABService] Failed to handle "
                    + "test " + test.TestName, exception), test);
            }
        }
    }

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

    static uint FlagsOf(ConfigEntry entry, bool isKept) =>
        entry.Key == SyncedKey ? ConfigFlags.Synced : isKept ? ConfigFlags.Default : ConfigFlags.DontSave;

    void HandleTest(LocalABTest test)
    {
        if (string.IsNullOrWhiteSpace(test.TestName))
            throw new InvalidDataException("Test name is empty for test asset " + test.Name);
        if (test.Variants.Count == 0) throw new InvalidDataException($"Test {test.TestName} has no variants");

        bool isNew = !Config.TryGet(test.ConfigKey, out string? name);
        if (isNew && InstallBuild < test.MinInstallBuild)
        {
            Log.Message($"[LocalABService] Local AB Test {test.TestName} skipped because min build {test.MinInstallBuild} "
                + $"is higher than install version {InstallBuild}", test);
            return;
        }

        var variant = isNew ? Enrol(test) : test.GetVariant(name!);
        if (variant == null)
        {
            variant = test.Variants[0];
            Log.Error($"[LocalABService] Test {test.TestName} has no variant named {name}. Using first variant "
                + $"{variant.VariantName} instead.", test);
        }
        Apply(test, variant, isNew);
    }

    LocalABVariant Enrol(LocalABTest test)
    {
        var variant = test.SelectVariant(Rng.Shared.Value);
        m_testsEnrolledThisSession.Add(test);
        SetSelectedVariant(test, variant, sendAnalyticsEvent: true);
        Platform.CrashReporter.SetKey(test.ConfigKey, variant.VariantName);
        Platform.ErrorReporter.SetTag("qeb." + test.ConfigKey, variant.VariantName);
        Log.Message($"[LocalABService] Local AB Test {test.TestName} assigned variant {variant.VariantName}", test);
        return variant;
    }

    void Apply(LocalABTest test, LocalABVariant variant, bool isNew)
    {
        var text = StringBuilderPool.Get()
            .Append($"Local AB Test {test.TestName} applying variant {variant.VariantName} with configs: ");
        foreach (var entry in variant.ConfigSet)
        {
            // Once persisted, the first value overrides the defaults of all later builds.
            Config.Set(entry.Key, entry.Value, FlagsOf(entry, isKept: isNew && entry.FirstOpenOnly));
            text.Append($"\n\t{entry.Key} ----> {entry.Value} (FirstOpenOnly: {entry.FirstOpenOnly})");
        }
        Log.Message("[LocalABService] " + StringBuilderPool.GetStringAndRelease(text), test);
    }

    static string AdminKeyOf(LocalABTest test) => test.ConfigKey + "_admin";
}

/// <summary>One variant of a <see cref="LocalABTest"/>: the settings that it applies.</summary>
public sealed class LocalABVariant
{
    [Authored] public string VariantName { get; set; } = "";

    /// <summary>The variant's share of the installs, measured against the weights of the others.</summary>
    [Authored] public float Weight { get; set; } = 1;

    [Authored] public List<ConfigEntry> ConfigSet { get; set; } = [];
}
