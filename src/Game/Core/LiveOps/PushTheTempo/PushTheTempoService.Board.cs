using Engine.Maths;

namespace Core.LiveOps.PushTheTempo;

/// <summary>The tiles, the draw, and the wins that the screen has yet to present.</summary>
public sealed partial class PushTheTempoService
{
    public IReadOnlyList<PushTheTempoTileDto> Tiles => State.Board;

    public int TileCount => Tiles.Count;

    public int SpinCount => State.WonTileIndices.Count;

    public int NextSpinStage => SpinCount;

    public int RemainingTileCount
    {
        get
        {
            int count = 0;
            for (int i = 0; i < TileCount; i++) count += IsDrawable(i) ? 1 : 0;
            return count;
        }
    }

    public bool AreAllTilesWon => TileCount > 0 && RemainingTileCount == 0;

    public int PendingPresentationCount => SpinCount - State.PresentedCount;

    public bool HasPendingPresentation => PendingPresentationCount > 0;

    public int PendingPresentationWinIndex => HasPendingPresentation ? State.PresentedCount : -1;

    public PushTheTempoTileDto? GetTile(int index) => index >= 0 && index < TileCount ? Tiles[index] : null;

    public bool IsTileWon(int index) => State.WonTileIndices.Contains(index);

    public bool IsTileAwaitingPresentation(int index) => State.WonTileIndices.IndexOf(index) >= State.PresentedCount;

    public int PeekPendingPresentationTile() => HasPendingPresentation ? State.WonTileIndices[State.PresentedCount] : -1;

    public void ConsumePendingPresentation()
    {
        if (!HasPendingPresentation) return;
        State.PresentedCount++;
        SaveAndNotify();
    }

    /// <summary>
    /// Each tile's share of the next spin: both the draw and the odds that the player reads come from here. If all that are left
    /// weigh nothing, they are equally likely.
    /// </summary>
    public long[] GetNextSpinWeights()
    {
        bool isUniform = !HasWeightedTile;
        return [.. Tiles.Select((tile, i) => !IsDrawable(i) ? 0L : isUniform ? 1 : tile.WeightAt(NextSpinStage))];
    }

    bool HasWeightedTile => Tiles.Where((tile, i) => IsDrawable(i) && tile.WeightAt(NextSpinStage) > 0).Any();

    bool IsDrawable(int index) => Tiles[index].IsValid && !IsTileWon(index);

    /// <summary>At least one tile must be left.</summary>
    int ResolveNextTileIndex()
    {
        if (!HasWeightedTile)
            Log.Warning($"{LogTag} every remaining tile has weight 0 at spin {NextSpinStage} — drawing uniformly.");
        long[] weights = GetNextSpinWeights();
        long roll = Rng.Shared.Below(weights.Sum());
        return Array.FindIndex(weights, weight => (roll -= weight) < 0);
    }
}
