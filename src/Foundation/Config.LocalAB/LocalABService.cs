using Engine.Device;
using Engine.Maths;
using Engine.Objects;

namespace Foundation;

/// <summary>Applies this install's variants of the running experiments at every start.</summary>
public sealed partial class LocalABService : Service<LocalABService>
{
    /// <summary>The one setting of an experiment that follows the player to other devices.</summary>
    const string SyncedKey = "progress_offer_config_version";

    [Authored] public List<LocalABTest> Tests { get; set; } = [];

    public override int ExecutionOrder => -5;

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
}
