namespace Core.LiveOps.PushTheTempo;

/// <summary>The remote documents of the slots.</summary>
public static class PushTheTempoBundle
{
    static readonly LiveOpsDocument<PushTheTempoBundleDto>[] s_slots = [DocumentOf(0), DocumentOf(1)];

    public static string KeyForSlot(int slot) => $"push_the_tempo_config_{slot + 1}";

    public static LiveOpsDocument<PushTheTempoBundleDto> Get(int slot) => s_slots[PushTheTempoConfig.Checked(slot)];

    public static void ClearAllCaches()
    {
        foreach (var document in s_slots) document.ClearCache();
    }

    static LiveOpsDocument<PushTheTempoBundleDto> DocumentOf(int slot) =>
        new(KeyForSlot(slot), PushTheTempoService.LogTag) { MayBePacked = true };
}
