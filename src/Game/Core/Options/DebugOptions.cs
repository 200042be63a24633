using Core.Economy;
using Engine.Loop;

namespace Core.Options;

/// <summary>
/// The rows of the developers' options panel. Each area adds its own in a partial file beside its code, with an
/// <see cref="OptionAttribute"/>, and each event or offer in a <see cref="FeatureOptions"/>. The panel polls the visible rows a few
/// times a second, so no change notifications are needed.
/// </summary>
public sealed partial class DebugOptions
{
    const string NotAvailable = "n/a";

    static DebugOptions() => FreshStart.Add(static () => Current = null);

    /// <summary>Null before the services have started.</summary>
    public static DebugOptions? Current { get; private set; }

    /// <summary>Belongs to no attempt at a level.</summary>
    public static EconomyTransaction AdminTransaction => EconomyTransaction.For("admin_panel", PaymentMethod.Admin).WithGameGuid(null);

    public static void OnStartup() => Current = new DebugOptions();

    static int GetVar(string name) => Variable.Get<IntVariable>(name).Value;

    static void SetVar(string name, int value) => Variable.Get<IntVariable>(name).Value = value;

    static void Report(string text) => Log.Message("[DebugOptions] " + text);

    static void Warn(string text) => Log.Warning("[DebugOptions] " + text);
}
