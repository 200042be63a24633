using Core.Economy;
using Engine.Device;

namespace Core.Options;

/// <summary>
/// Rows of the developers' options panel: each area, event or offer has a class of its own beside its code, whose members carry an
/// <see cref="OptionAttribute"/>. The panel polls the visible rows a few times a second, so no change notifications are needed.
/// </summary>
public abstract class DebugOptions
{
    protected const string NotAvailable = "n/a";

    /// <summary>Categories with rows of several classes.</summary>
    protected const string Account = "Account", LevelCategory = "Level";

    /// <summary>
    /// One of each class; null before the services have started. They are looked for when the panel asks for them, since that loads
    /// every class of the game.
    /// </summary>
    public static IEnumerable<DebugOptions>? Current { get; private set; }

    /// <summary>Belongs to no attempt at a level.</summary>
    protected static EconomyTransaction AdminTransaction => EconomyTransaction.For("admin_panel", PaymentMethod.Admin).WithGameGuid(null);

    public static void OnStartup() => Current =
        from assembly in Service.Services.Select(static service => service.GetType().Assembly).Distinct()
        from type in assembly.GetTypes()
        where type.IsSubclassOf(typeof(DebugOptions))
        select (DebugOptions)Activator.CreateInstance(type)!;

    protected static int GetVar(string name) => Variable.Get<IntVariable>(name).Value;

    protected static void SetVar(string name, int value) => Variable.Get<IntVariable>(name).Value = value;

    protected static string HoursAndMinutes(long ms) =>
        $"{ms / TimeSpan.MillisecondsPerHour}h {ms / TimeSpan.MillisecondsPerMinute % 60}m";

    protected static void CopyToClipboard(string label, string? value, bool isSecret = false)
    {
        if (string.IsNullOrEmpty(value))
        {
            Warn(label + " not available yet.");
            return;
        }

        Clipboard.Current.Text = value;
        Report(isSecret ? $"Copied {label}" : $"Copied {label}: {value}");
    }

    protected static void Report(string text) => Log.Message("[DebugOptions] " + text);

    protected static void Warn(string text) => Log.Warning("[DebugOptions] " + text);
}
