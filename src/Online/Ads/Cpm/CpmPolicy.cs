using Jint;
using Jint.Native;

namespace DorvoBrumo.Ads;

/// <summary>Takes the slots and their floors from a script. A faulty script costs revenue at most; ads still load.</summary>
/// <param name="noScriptSource">What <see cref="ScriptSource"/> says when no script is used.</param>
sealed class CpmPolicy(
    AdFormat[] formats, bool useScript, Func<LaunchScopedJsRuntime?>? runtimeProvider, Func<object?>? buildContext,
    string noScriptSource, Action<string, string> trace)
{
    public const int ScriptContract = 2;
    public const string ContractVariable = "ADMON_ECPM_CONTRACT";
    public const string VariantVariable = "ADMON_ECPM_VARIANT";

    public static readonly string[] RequiredFunctions = ["intrSlots", "rwdSlots", "intrDynFlr", "rwdDynFlr"];

    const string Defaults = "defaults";
    const int MaxSourcesTried = 3;
    const int MaxSlots = 8;
    const int MaxUnitLength = 32;
    const double ImpossibleFloor = 10_000;

    bool m_policyResolved;
    bool m_floorsDisabled;

    /// <summary>The slots under <see cref="SdkControls"/> by the name of their format; null means all.</summary>
    Dictionary<string, HashSet<int>>? m_controlsScope;

    /// <summary>The script is running. It may ask whether ads are ready, which must not start another load meanwhile.</summary>
    public bool IsCalling { get; private set; }

    public string Variant { get; private set; } = "A";

    public string ScriptSource { get; private set; } = Defaults;

    public string ScriptFingerprint { get; private set; } = "";

    /// <summary>Why the defaults apply or floors are off; empty if all is well.</summary>
    public string FallbackReason { get; private set; } = "";

    /// <summary>The SDK must not retry or preload some slots by itself.</summary>
    public bool SdkControls { get; private set; }

    /// <summary>A slot only loads when all before it hold an ad.</summary>
    public bool StrictEscalation { get; private set; }

    public bool UsesScript => useScript && ScriptSource != Defaults;

    LaunchScopedJsRuntime? Runtime => runtimeProvider?.Invoke();

    /// <returns>The script's variant.</returns>
    /// <exception cref="InvalidDataException">The script doesn't keep the contract.</exception>
    public static string ValidateScript(Jint.Engine script)
    {
        if (!LaunchScopedJsRuntime.Declares(script, ContractVariable, ScriptContract))
        {
            var declared = script.GetValue(ContractVariable);
            throw new InvalidDataException(
                $"{ContractVariable} is '{(declared.IsUndefined() ? "missing" : declared.ToString())}', expected {ScriptContract}");
        }

        string variant = LaunchScopedJsRuntime.RequireIdentity(script, VariantVariable);
        LaunchScopedJsRuntime.RequireFunctions(script, RequiredFunctions);
        return variant;
    }

    public void EnsureResolved()
    {
        if (m_policyResolved) return;
        m_policyResolved = true;
        foreach (var format in formats)
            format.Slots = string.IsNullOrEmpty(format.DefaultUnit) ? [] : [new(format.DefaultUnit, 0)];
        if (!useScript) ScriptSource = noScriptSource;
        else if (Runtime is not { } runtime) FallbackReason = "script_unavailable";
        else if (!TryAdoptScript(runtime)) FallbackReason = "no_usable_script";
    }

    /// <summary>For an SDK that sets the floors itself.</summary>
    /// <returns>What had to be trimmed; null if nothing.</returns>
    public string? PinToPrimaryUnitUnfloored()
    {
        List<string> trimmed = [];
        foreach (var format in formats.Where(format => format.Slots.Count > 1))
        {
            trimmed.Add($"{format.Name}_slots={format.Slots.Count}");
            (format.Slots, format.Cursor) = ([format.Slots[0]], 0);
        }

        if (SdkControls) trimmed.Add("sdk_controls");
        (m_controlsScope, SdkControls, m_floorsDisabled) = (null, false, true);
        return AdText.NullIfEmpty(string.Join(',', trimmed));
    }

    public List<string> ControlledUnits() =>
        [.. formats.SelectMany(format => format.Slots.Where(slot => IsControlled(format, slot)))
            .Select(slot => slot.AdUnit).Distinct()];

    public bool IsControlled(AdFormat format, AdSlot slot) =>
        SdkControls && (m_controlsScope?[format.Name].Contains(slot.Index) ?? true);

    public FloorAnswer ResolveFloor(AdFormat format, AdSlot slot)
    {
        if (!useScript || m_floorsDisabled || Runtime?.GetEngine() is not { } script) return default;
        object? answer;
        try { answer = ReadFloor(Call(script, format.FloorFunction, slot.Index, slot.Trial)); }
        catch (Exception exception)
        {
            trace("FLOOR_THREW", $"format={format.Name} slot={slot.Index} error={exception.Message} action=unfloored");
            return DisableFloors("threw");
        }

        if (answer is FloorAnswer rest) return rest;
        if (answer is double floor && double.IsFinite(floor) && floor < ImpossibleFloor) return new(floor < 0 ? null : floor);

        string fault = answer switch
        {
            double.NaN => "nan",
            double.PositiveInfinity or double.NegativeInfinity => "infinity",
            double => "impossible_value_gte_10000",
            IDictionary<string, object?> => "object_without_keepEmpty_true",
            _ => "non_numeric",
        };
        trace("FLOOR_INVALID", $"format={format.Name} slot={slot.Index} trial={slot.Trial} reason={fault} action=unfloored");
        return DisableFloors(fault);
    }

    /// <summary>For the log.</summary>
    public string Describe() => $"variant={Variant} source={ScriptSource} use_script={useScript} sdk_controls={SdkControls} "
        + $"controls_scope={(m_controlsScope == null ? "<blanket>" : "scoped")} strict_escalation={StrictEscalation} "
        + $"controlled_units=[{string.Join(',', ControlledUnits())}] fallback={AdText.NullIfEmpty(FallbackReason) ?? "<none>"} "
        + $"fingerprint={ScriptFingerprint}";

    static T? ReadGlobal<T>(Jint.Engine script, string name, Func<JsValue, T> read)
    {
        try { return read(script.GetValue(name)); }
        catch (Exception)
        {
            // An optional global whose getter throws counts as missing.
            return default;
        }
    }

    static bool IsTrue(JsValue value) => value.ToObject() is true;

    static string? FindFault(object? answer)
    {
        if (answer is not object?[] { Length: > 0 } units) return "not_a_nonempty_array";
        if (units.Length > MaxSlots) return "too_many_slots";
        HashSet<string> seen = [];
        foreach (object? each in units)
        {
            if (each is not string { Length: <= MaxUnitLength } unit || string.IsNullOrWhiteSpace(unit)) return "invalid_unit";
            if (!unit.All(char.IsLetterOrDigit)) return "invalid_unit_charset";
            if (!seen.Add(unit)) return "duplicate_unit";
        }

        return null;
    }

    static HashSet<int> ReadIndexes(JsValue list) =>
        [.. (list.ToObject() as object?[] ?? []).OfType<double>().Where(index => index >= 0 && double.IsInteger(index))
            .Select(index => (int)index)];

    static object? ReadFloor(JsValue answer) => answer is JsObject wish && IsTrue(wish.Get("keepEmpty"))
        ? new FloorAnswer(null, KeepEmpty: true,
            wish.Get("retrySec").ToObject() is double wait and > 0 && double.IsFinite(wait) ? wait : null)
        : answer.ToObject();

    Dictionary<string, HashSet<int>>? ReadScope(JsValue scope) => scope is JsObject indexes
        ? formats.ToDictionary(format => format.Name, format => ReadIndexes(indexes.Get(format.Name)))
        : null;

    bool TryAdoptScript(LaunchScopedJsRuntime runtime)
    {
        for (int i = 0; i < MaxSourcesTried && runtime.GetEngine() is { } script; i++)
        {
            if (TryInstallSlots(script) is { } fault)
            {
                trace("POLICY_REJECTED", $"source={runtime.Origin} reason={fault} action=next_source");
                runtime.RetireActive(fault);
                continue;
            }

            SdkControls = ReadGlobal(script, "ADMON_ECPM_SDK_CONTROLS", IsTrue);
            StrictEscalation = ReadGlobal(script, "ADMON_ECPM_STRICT_ESCALATION", IsTrue);
            m_controlsScope = ReadGlobal(script, "ADMON_ECPM_SDK_CONTROLS_SCOPE", ReadScope);
            Variant = AdText.NullIfEmpty(runtime.Identity) ?? "A";
            (ScriptSource, ScriptFingerprint) = (runtime.Origin ?? "unknown", runtime.Fingerprint ?? "");
            return true;
        }

        return false;
    }

    /// <returns>Why neither list was installed; null if both were.</returns>
    string? TryInstallSlots(Jint.Engine script)
    {
        List<List<AdSlot>> lists = [];
        foreach (var format in formats)
        {
            object? answer;
            try { answer = Call(script, format.SlotsFunction).ToObject(); }
            catch (Exception exception) { return "slots_threw:" + exception.Message; }
            if (FindFault(answer) is { } fault) return fault;
            lists.Add([.. ((object[])answer!).Select((unit, index) => new AdSlot((string)unit, index))]);
        }

        foreach (var (format, slots) in formats.Zip(lists)) format.Slots = slots;
        return null;
    }

    FloorAnswer DisableFloors(string reason)
    {
        (m_floorsDisabled, FallbackReason) = (true, "floors_disabled:" + reason);
        return default;
    }

    JsValue Call(Jint.Engine script, string function, params object[] more)
    {
        bool wasInCall = IsCalling;
        IsCalling = true;
        try
        {
            return script.Invoke(function, [buildContext?.Invoke(), .. more]);
        }
        finally { IsCalling = wasInCall; }
    }
}

/// <summary>What the script wants of the next load: a floor, none, or that the slot stays empty for a while.</summary>
readonly record struct FloorAnswer(double? Floor, bool KeepEmpty = false, double? RetrySeconds = null);
