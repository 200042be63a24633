using Core.LiveOps;
using Core.LiveOps.PushTheTempo;

namespace Core.Options;

/// <summary>Resets the spin board, and shows its windows.</summary>
sealed class PushTheTempoOptions : DebugOptions
{
    const string Tempo = "Push the Tempo";

    [Option(Tempo)] public bool AB_PushTheTempo_Enabled => PushTheTempoFeature.Enabled;

    [Option(Tempo)] public int Tempo_Unlock_Level => PushTheTempoConfig.UnlockLevel;

    [Option(Tempo)]
    public int Tempo_Pending_Presentations => PushTheTempoService.Instance.PendingPresentationCount;

    [Option(Tempo, "Offer Windows (UTC)")]
    public string Tempo_Offer_Windows =>
        $"{DescribeTempoSlot("weekday", PushTheTempoConfig.Get(0))}\n{DescribeTempoSlot("weekend", PushTheTempoConfig.Get(1))}";

    [Option(Tempo)]
    static IEnumerable<OptionRow> TempoRows() => new LiveOpsRows<PushTheTempoService>("Push_The_Tempo")
    {
        Reset = static board => board.DebugResetEvent(),
        ResetName = "Reset_Push_The_Tempo",
    }.Build();

    static string DescribeTempoSlot(string label, PushTheTempoSlotConfig slot) => StatusText.WeeklyWindow(
        $"{label} (slot {slot.SlotNumber}){(slot.HasSource ? "" : " (no document, no asset: defaults)")}",
        ((int)slot.StartDay, slot.StartHour, slot.StartMinute), ((int)slot.EndDay, slot.EndHour, slot.EndMinute));
}
