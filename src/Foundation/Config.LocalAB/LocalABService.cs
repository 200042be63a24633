using Engine.Device;
using Engine.Maths;
using Engine.Objects;

namespace Foundation;

/// <summary>Applies this install's variants of the running experiments at every start.</summary>
public sealed partial class LocalABService : Service<LocalABService>
{
    /// <summary>The one setting of an experiment that follows the player to other devices.</summary>
    const string SyncedKey = "progress_offer_config_version";

    ILogger<LocalABService> m_log = null!;

    [Authored] public List<LocalABTest> Tests { get; set; } = [];

    public override int ExecutionOrder => -5;

    /// <summary>The build with which this install began; 0 when it is older than the record of it.</summary>
    static int InstallBuild => Config.Get("AbInstallBuild", Config.Get("InstallBuild", 0));

    public override void OnCreate()
    {
        base.OnCreate();
        m_log = Log.GetLogger(this);
        m_log.LogFormat(this, "Local AB Service: {0} tests loaded", Tests.Count);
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
                m_log.LogException(new InvalidOperationException("Failed to handle test " + test.TestName, exception), test);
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
            m_log.LogFormat(test, "Local AB Test {0} skipped because min build {1} is higher than install version {2}",
                test.TestName, test.MinInstallBuild, InstallBuild);
            return;
        }

        var variant = isNew ? Enrol(test) : test.GetVariant(name!);
        if (variant == null)
        {
            variant = test.Variants[0];
            m_log.LogError(
                $"Test {test.TestName} has no variant named {name}. Using first variant {variant.VariantName} instead.", test);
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
        m_log.Log($"Local AB Test {test.TestName} assigned variant {variant.VariantName}", test);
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
        m_log.Log(StringBuilderPool.GetStringAndRelease(text), test);
    }
}
