using Core.Economy;
using Core.Shop;

namespace Core.LiveOps.PushTheTempo;

/// <summary>Finds the mistakes in boards, products and windows. None of them stops the event.</summary>
static class PushTheTempoAuthoring
{
    const int GondolaCount = 14;

    public static IEnumerable<string> CheckSlot(PushTheTempoSlotConfig slot)
    {
        if (slot.Tuning != null && slot.Tuning.Slot != slot.Slot)
        {
            yield return $"tuning asset '{slot.Tuning.Name}' says slot {slot.Tuning.SlotNumber} "
                + $"but is assigned as slot {slot.SlotNumber}.";
        }

        if (!slot.HasSource) yield break;
        string label = $"slot {slot.SlotNumber} {(slot.HasDoc ? "bundle" : "tuning asset")}";
        foreach (string problem in ValidateBoard(slot.AuthoredTiles, label).Concat(ValidateProducts(slot.RoundProductIds, label)))
            yield return problem;
    }

    public static IEnumerable<string> CheckPair(PushTheTempoSlotConfig a, PushTheTempoSlotConfig b, long nowMs)
    {
        if (!a.HasSource || !b.HasSource) yield break;
        if (IsOpenAt(a, b.GetWindow(nowMs).StartMs) || IsOpenAt(b, a.GetWindow(nowMs).StartMs))
        {
            yield return $"slot {a.SlotNumber} ({a.DescribeSchedule()}) and slot {b.SlotNumber} ({b.DescribeSchedule()}) overlap — "
                + "the earlier start wins and the other occurrence is skipped.";
        }

        if (a.UnlockLevel != b.UnlockLevel)
        {
            yield return $"slot {a.SlotNumber} unlocks at {a.UnlockLevel} but slot {b.SlotNumber} at {b.UnlockLevel} — "
                + "the feature (button) opens at the lower one; the other slot is not joined below its own.";
        }
    }

    public static IEnumerable<string> ValidateProducts(IReadOnlyList<string?> ids, string label)
    {
        if (ids.Count == 0) yield return $"{label} has no round product ids — no spin after the free one can be bought.";
        HashSet<string> examined = [];
        foreach (var (index, id) in ids.Index())
        {
            if (string.IsNullOrEmpty(id))
                yield return $"{label} round product {index} is empty — that spin can never be purchased.";
            else if (examined.Add(id))
            {
                foreach (string problem in CheckProduct(id, label)) yield return problem;
            }
        }
    }

    static bool IsOpenAt(PushTheTempoSlotConfig slot, long ms) => slot.GetWindow(ms).IsActiveAt(ms);

    static IEnumerable<string> CheckProduct(string id, string label)
    {
        if (ShopProductRegistrar.FindRow(id) is not { IsPushTheTempo: true } row)
        {
            yield return $"{label} product '{id}' has no IsPushTheTempo entry in the shop manifest. "
                + "It won't be registered with IAPService, so Buy() will fail immediately.";
            yield break;
        }

        if (row.Rewards.Count > 0)
        {
            yield return $"manifest entry '{id}' has {row.Rewards.Count} reward(s). Push the Tempo entries must have an "
                + "EMPTY reward list — the spin's reward is granted by PushTheTempoService, so these would be paid out a "
                + "second time.";
        }

        if (!row.Consumable)
        {
            yield return $"manifest entry '{id}' is non-consumable. "
                + "Spin SKUs are sold again every round, so they must be Consumable.";
        }
    }

    static IEnumerable<string> ValidateBoard(IReadOnlyList<PushTheTempoTileDto?>? tiles, string label)
    {
        if (tiles == null)
        {
            yield return $"{label} has no tiles — the baked default board will be used.";
            yield break;
        }

        if (tiles.Count != GondolaCount)
        {
            yield return $"{label} has {tiles.Count} tiles; the canvas is built for {GondolaCount}. "
                + "Extra tiles are hidden, missing ones leave empty slots.";
        }

        foreach (var (index, tile) in tiles.Index())
        {
            foreach (string problem in CheckTile(tile ?? new(), tiles.Count)) yield return $"{label} tile {index} {problem}";
        }

        for (int spin = 0; spin < tiles.Count; spin++)
        {
            if (!tiles.Any(tile => tile is { IsValid: true } && tile.WeightAt(spin) > 0))
                yield return $"{label}: every tile has weight 0 at spin {spin} — that spin would draw uniformly.";
        }
    }

    static IEnumerable<string> CheckTile(PushTheTempoTileDto tile, int spins)
    {
        if (!tile.IsValid) yield return $"has no valid reward (type {tile.Type}, amount {tile.Amount}) — it can never be won.";
        else if (!EconomyService.Instance.IsRegistered(tile.ResourceType))
            yield return $"pays {tile.ResourceType}, which is not registered on EconomyService — it can't be granted.";
        if (tile.Weights is { Count: > 0 and var count } && count != spins)
            yield return $"has {count} per-spin weights for a {spins}-spin board — the last one repeats past the end.";
        if (!tile.HasAnyWeight) yield return "has weight 0 at every spin — it can never be drawn.";
    }
}
