/*
 * Keeps the registered players in one shared list and steps them in two passes per frame, which
 * the static constructor hooks into the frame loop. The main pass advances every player by its
 * delta time; the later one catches those still marked as just begun.
 */
using Engine.Logging;
using Engine.Loop;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>Advances all animation players once a frame.</summary>
static class AnimationLoop
{
    /// <summary>After everything that can still switch objects on before the frame is drawn.</summary>
    const int LastPosesOrder = -50;

    static readonly ComponentList s_players = new();

    static AnimationLoop()
    {
        FrameLoop.Add(FrameStep.Animation, 0, AdvanceAll);
        FrameLoop.Add(FrameStep.Effects, LastPosesOrder, PoseLatecomers);
    }

    public static void Add(AnimationPlayer player) => s_players.Add(player);

    public static void Remove(AnimationPlayer player) => s_players.Remove(player);

    static void AdvanceAll()
    {
        foreach (var component in s_players.Snapshot())
        {
            var player = (AnimationPlayer)component;
            Advance(player, player.HasJustBegun ? 0 : player.UsesUnscaledTime ? Time.UnscaledDelta : Time.Delta);
        }
    }

    static void PoseLatecomers()
    {
        // Advance clears HasJustBegun, so a player that the main pass reached isn't posed again
        // here.
        foreach (var component in s_players.Snapshot())
        {
            if (((AnimationPlayer)component).HasJustBegun) Advance((AnimationPlayer)component, 0);
        }
    }

    static void Advance(AnimationPlayer player, float seconds)
    {
        // The list is a snapshot, so an earlier player's callbacks may have stopped or destroyed
        // this one.
        if (!player.IsRunning || player.IsDestroyed) return;
        try { player.Advance(seconds); }
        catch (Exception e) { EngineLog.CallbackFailed(player, nameof(AnimationPlayer.Advance), e); }
    }
}
