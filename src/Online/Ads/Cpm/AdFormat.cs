namespace DorvoBrumo.Ads;

/// <summary>What the engine holds in stock, and is loading or showing, of one kind of ad.</summary>
sealed class AdFormat(AdKind kind, string slotsFunction, string floorFunction, string? defaultUnit)
{
    public AdKind Kind => kind;
    public string Name => AdText.TypeOf(kind);
    public string SlotsFunction => slotsFunction;
    public string FloorFunction => floorFunction;
    public string? DefaultUnit => defaultUnit;

    /// <summary>In order of priority.</summary>
    public List<AdSlot> Slots { get; set; } = [];

    /// <summary>The slot that the loader looks at first.</summary>
    public int Cursor { get; set; }

    /// <summary>The unit being shown; nothing of this format loads meanwhile.</summary>
    public string? ShowingUnit { get; set; }

    public MaxCpmImpression? PendingImpression { get; set; }
    public CpmJourney Journey { get; set; } = new(0);

    /// <summary>The moments, in milliseconds, for which a refill is scheduled.</summary>
    public HashSet<long> ScheduledRefills { get; } = [];

    /// <summary>From the slot after the cursor once around.</summary>
    public IEnumerable<AdSlot> AfterCursor => Slots.Skip(Cursor + 1).Concat(Slots.Take(Cursor + 1));

    public AdSlot? Find(string? unit) => Slots.Find(slot => slot.AdUnit == unit);
}

/// <summary>One ad unit of a format, with the ad that it holds.</summary>
sealed class AdSlot(string adUnit, int index)
{
    public const string AdoptedFloor = "adopted_floor";
    public const string AdoptedUnknown = "adopted_unknown";

    public string AdUnit => adUnit;
    public int Index => index;
    public AdSlotState State { get; set; }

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

    public bool HasAd => State is AdSlotState.Ready or AdSlotState.Showing;
    public bool IsEstimated => Precision is AdoptedFloor or AdoptedUnknown;

    public void Empty() => (State, LoadedEcpm) = (AdSlotState.Idle, 0);
}

enum AdSlotState
{
    Idle,
    Loading,
    Ready,
    Showing,
}
