namespace DorvoBrumo.Ads;

/// <summary>
/// Keeps interstitials and rewarded ads in stock. Each format has a list of slots, one ad unit each, which are loaded one at a
/// time at the price floors that a script chooses; a show gets the best ad that is ready. Main thread only.
/// </summary>
public sealed partial class MaxCpmEngine
{
    const double MeasureTimeoutSeconds = 15;

    readonly Func<LaunchScopedJsRuntime?>? m_runtimeProvider;
    readonly Func<object?>? m_buildContext;
    readonly IAdSdk m_sdk;
    readonly Func<double> m_now;
    readonly Action<double, Action> m_schedule;
    readonly Action<Exception>? m_logException;
    readonly Action<string, string>? m_trace;
    readonly bool m_useScript;
    readonly string m_noScriptSource;

    /// <summary>In the order of <see cref="AdKind"/>.</summary>
    readonly AdFormat[] m_formats;

    bool m_active;

    /// <summary>Called with the eCPM, network and unit of the first interstitial that was loaded without a floor.</summary>
    Action<double, string, string>? m_reportFirstEcpm;

    bool m_holdForFirstLoad;

    /// <param name="sdk">Only the mediation SDK takes floors and other parameters.</param>
    /// <param name="now">Seconds on a clock that never goes back.</param>
    /// <param name="noScriptSource">What <see cref="ScriptSource"/> says when no script is used.</param>
    public MaxCpmEngine(
        Func<LaunchScopedJsRuntime?>? runtime, bool useScript, Func<object?>? buildContext, string? interstitialUnit,
        string? rewardedUnit, IAdSdk sdk, Func<double> now, Action<double, Action> schedule,
        Action<Exception>? logException = null, Action<string, string>? trace = null, string noScriptSource = "disabled")
    {
        (m_runtimeProvider, m_useScript, m_buildContext, m_sdk) = (runtime, useScript, buildContext, sdk);
        (m_now, m_schedule, m_logException, m_trace, m_noScriptSource) = (now, schedule, logException, trace, noScriptSource);
        m_formats =
        [
            new(AdKind.Interstitial, "intrSlots", "intrDynFlr", interstitialUnit),
            new(AdKind.Rewarded, "rwdSlots", "rwdDynFlr", rewardedUnit),
        ];
    }

    enum SlotState
    {
        Idle,
        Loading,
        Ready,
        Showing,
    }

    public void Start()
    {
        m_active = true;
        EnsurePolicyResolved();
        foreach (var format in m_formats)
        {
            format.Journey = new CpmJourney(m_now());
            foreach (var slot in format.Slots.Where(slot => IsControlled(format, slot)))
                TrySetParameter(format, slot.AdUnit, "disable_auto_retries", "true");
        }

        Trace("START", $"variant={Variant} source={ScriptSource} use_script={m_useScript} sdk_controls={SdkControls} "
            + $"controls_scope={(m_controlsScope == null ? "<blanket>" : "scoped")} strict_escalation={StrictEscalation} "
            + $"controlled_units=[{string.Join(',', ControlledUnits())}] fallback={AdText.NullIfEmpty(FallbackReason) ?? "<none>"} "
            + $"fingerprint={ScriptFingerprint} inter_units=[{Units(AdKind.Interstitial)}] rwd_units=[{Units(AdKind.Rewarded)}]");
        foreach (var format in m_formats) Refill(format);
        if (m_holdForFirstLoad && Format(AdKind.Interstitial).Slots.Count > 0)
            m_schedule(MeasureTimeoutSeconds, EndMeasurementOnTimeout);

        string Units(AdKind kind) => string.Join(',', Format(kind).Slots.Select(slot => slot.AdUnit));
    }

    /// <summary>Stops loading; callbacks and queries still work.</summary>
    public void Stop() => m_active = false;

    /// <summary>Until the first interstitial slot has an answer, it loads alone and without a floor.</summary>
    public void MeasureFirstInterstitial(Action<double, string, string> report) =>
        (m_reportFirstEcpm, m_holdForFirstLoad) = (report, true);

    public bool Owns(AdKind kind, string? unit) => Format(kind).Find(unit) != null;

    /// <summary>
    /// Such as "show|0:Sh|1:Ld3|2:Bk4": each slot's state, with the seconds that it has loaded or still has to wait.
    /// </summary>
    public string Describe(AdKind kind)
    {
        double now = m_now();
        var format = Format(kind);
        string slots = string.Join('|', format.Slots.Select(slot => $"{slot.Index}:{StateOf(slot)}"));
        return format.ShowingUnit != null ? "show|" + slots : slots;

        string StateOf(Slot slot) => slot.State switch
        {
            SlotState.Showing => "Sh",
            SlotState.Ready => "Rd",
            SlotState.Loading => $"Ld{Seconds(now - slot.LoadStartedAt)}",
            _ when slot.RetryAt > now => $"{(slot.ParkedKeepEmpty ? "Pk" : "Bk")}{Seconds(slot.RetryAt - now)}",
            _ => "Id",
        };

        static int Seconds(double span) => (int)Math.Min(span, 999);
    }

    AdFormat Format(AdKind kind) => m_formats[(int)kind];

    void OnBaseUnitResult(AdFormat format, Slot slot, double revenue)
    {
        if (format.Kind != AdKind.Interstitial || slot.Index != 0) return;
        m_holdForFirstLoad = false;
        if (m_reportFirstEcpm is not { } report || revenue <= 0 || !double.IsFinite(revenue) || slot.FloorRequested) return;
        m_reportFirstEcpm = null;
        report(revenue * 1000, slot.Network, slot.AdUnit);
    }

    void EndMeasurementOnTimeout()
    {
        if (!m_active || !m_holdForFirstLoad) return;
        m_holdForFirstLoad = false;
        Refill(AdKind.Interstitial);
    }

    void Trace(string step, string detail) => m_trace?.Invoke(step, detail);

    void Trace(string step, AdFormat format, string? unit, string? more = null) =>
        Trace(step, $"format={format.Name} unit={unit ?? "<null>"}{(more == null ? "" : " ")}{more}");

    sealed class AdFormat(AdKind kind, string slotsFunction, string floorFunction, string? defaultUnit)
    {
        public AdKind Kind => kind;
        public string Name => AdText.TypeOf(kind);
        public string SlotsFunction => slotsFunction;
        public string FloorFunction => floorFunction;
        public string? DefaultUnit => defaultUnit;

        /// <summary>In order of priority.</summary>
        public List<Slot> Slots { get; set; } = [];

        /// <summary>The slot that the loader looks at first.</summary>
        public int Cursor { get; set; }

        /// <summary>The unit being shown; nothing of this format loads meanwhile.</summary>
        public string? ShowingUnit { get; set; }

        public MaxCpmImpression? PendingImpression { get; set; }
        public CpmJourney Journey { get; set; } = new(0);

        /// <summary>The moments, in milliseconds, for which a refill is scheduled.</summary>
        public HashSet<long> ScheduledRefills { get; } = [];

        /// <summary>From the slot after the cursor once around.</summary>
        public IEnumerable<Slot> AfterCursor => Slots.Skip(Cursor + 1).Concat(Slots.Take(Cursor + 1));

        public Slot? Find(string? unit) => Slots.Find(slot => slot.AdUnit == unit);
    }

    sealed class Slot(string adUnit, int index)
    {
        public const string AdoptedFloor = "adopted_floor";
        public const string AdoptedUnknown = "adopted_unknown";

        public string AdUnit => adUnit;
        public int Index => index;
        public SlotState State { get; set; }

        /// <summary>Consecutive floors that no network would pay.</summary>
        public int Trial { get; set; }

        /// <summary>Consecutive loads that failed for other reasons.</summary>
        public int Failures { get; set; }

        public double RetryAt { get; set; }
        public double LoadStartedAt { get; set; }
        public bool ParkedKeepEmpty { get; set; }
        public bool FloorRequested { get; set; }
        public double FloorEcpm { get; set; }

        /// <summary>The SDK still has a floor for the unit.</summary>
        public bool FloorWasSet { get; set; }

        public double LoadedEcpm { get; set; }
        public string Precision { get; set; } = "";
        public string Network { get; set; } = "";
        public string CreativeId { get; set; } = "";

        public bool HasAd => State is SlotState.Ready or SlotState.Showing;
        public bool IsEstimated => Precision is AdoptedFloor or AdoptedUnknown;

        public void Empty() => (State, LoadedEcpm) = (SlotState.Idle, 0);
    }
}
