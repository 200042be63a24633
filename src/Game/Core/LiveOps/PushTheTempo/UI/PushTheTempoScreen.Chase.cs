using Core.UI;
using Engine.Maths;
using Foundation.Audio;

namespace Core.LiveOps.PushTheTempo;

/// <summary>Presents the wins one by one: a light runs round the wheel, slows down and lands.</summary>
public sealed partial class PushTheTempoScreen
{
    [Authored] PushTheTempoCharacterAnimController m_characterAnimController = null!;
    [Authored] PushTheTempoMusicController m_musicController = null!;

    /// <summary>A chase takes about this many times as many steps as the board has tiles.</summary>
    [Authored] int m_minLaps = 3;

    [Authored] float m_startStepDelay = 0.05f, m_endStepDelay = 0.45f;

    /// <summary>Maps the fraction of steps done to the fraction of the slowdown.</summary>
    [Authored] Curve m_stepDelayCurve = null!;

    [Authored] int m_landBlinkCount = 4;
    [Authored] float m_landBlinkInterval = 0.1f;
    [Authored] float m_allWonCloseDelaySeconds = 1;

    /// <summary>Delay before replaying a spin that the player didn't just ask for.</summary>
    [Authored] float m_replayStartDelay = 0.4f;

    [Authored] SfxAsset? m_spinStartSfx, m_tickSfx, m_tickSlowSfx, m_landSfx;

    /// <summary>Steps that take this long have the slow tick.</summary>
    [Authored] float m_slowTickThreshold = 0.2f;

    bool m_chaseRunning;
    int m_lastLandedTile = -1, m_chaseTargetTile = -1;

    static void PlaySfx(SfxAsset? sfx) => SfxPlayer.Instance.PlaySfx(sfx, volumeScale: 1);

    void Present(float initialDelay)
    {
        m_chaseRunning = true;
        RefreshSpinButton();
        RunGuarded(() => DrainPresentationsAsync(Showing, initialDelay));
    }

    /// <returns>Whether the screen is still there.</returns>
    async Promise<bool> WaitAsync(float seconds, int showing)
    {
        await Promise.Wait(seconds);
        return IsStillShowing(showing);
    }

    async Promise DrainPresentationsAsync(int showing, float initialDelay)
    {
        // The shop's confirmation opens after the delivery, and has to be answered before input is blocked.
        do await Promise.YieldBeforeLateUpdate();
        while (IsStillShowing(showing) && Hub.PurchaseCompletedUI.IsShown);
        if (!IsStillShowing(showing)) return;

        using var block = UIInputBlocker.Instance.Block();
        if (initialDelay > 0 && !await WaitAsync(initialDelay, showing)) return;
        while (Feature.HasPendingPresentation)
        {
            await PlayChaseAsync(Feature.PeekPendingPresentationTile(), showing);
            if (!IsStillShowing(showing)) return;
            m_chaseTargetTile = -1;
            Feature.ConsumePendingPresentation();
            RefreshBoard();
        }

        if (Feature.AreAllTilesWon)
        {
            Feature.TryFinalizeEvent();
            if (!await WaitAsync(m_allWonCloseDelaySeconds, showing)) return;
            OnCloseClicked();
        }

        m_chaseRunning = false;
        RefreshSpinButton();
    }

    async Promise PlayChaseAsync(int target, int showing)
    {
        int boardCount = Math.Min(Feature.TileCount, m_tiles.Count);
        var ring = Enumerable.Range(0, boardCount).Where(index => index == target || !IsShownAsWon(index)).ToList();
        if (!ring.Contains(target))
        {
            Log.Error($"{LogTag} won tile {target} has no view — skipping its chase.");
            return;
        }

        m_chaseTargetTile = target;
        m_characterAnimController.SetForSpinStart();
        PlaySfx(m_spinStartSfx);
        m_musicController.PlaySpin();

        int[] lights = PushTheTempoChase.Plan(ring, target, m_lastLandedTile, m_minLaps * boardCount);
        for (int step = 0; step < lights.Length - 1; step++)
        {
            float delay = DelayAt(step / (lights.Length - 1f));
            m_tiles[lights[step]].SetLit(true);
            PlaySfx(delay >= m_slowTickThreshold && m_tickSlowSfx != null ? m_tickSlowSfx : m_tickSfx);
            if (!await WaitAsync(delay, showing)) return;
            m_tiles[lights[step]].SetLit(false);
        }

        m_lastLandedTile = target;
        await LandAsync(m_tiles[target], showing);
    }

    float DelayAt(float progress) => float.Lerp(MathF.Min(m_startStepDelay, m_endStepDelay),
        MathF.Max(m_startStepDelay, m_endStepDelay), Math.Clamp(m_stepDelayCurve.Evaluate(progress), 0, 1));

    async Promise LandAsync(PushTheTempoTileView view, int showing)
    {
        view.SetLit(true);
        for (int i = 0; i < m_landBlinkCount * 2; i++)
        {
            if (!await WaitAsync(m_landBlinkInterval, showing)) return;
            view.SetLit(!view.IsLit);
            if (view.IsLit) PlaySfx(m_tickSfx);
        }

        PlaySfx(m_landSfx);
        m_characterAnimController.SetForSpinEnd();
        await view.PlayLandingPopAsync();
        if (!IsStillShowing(showing)) return;
        view.SetLit(false);
        view.SetWon(true, animate: true);
        await Promise.Wait(view.WonRevealDuration);
    }

    /// <summary>A chase that is cut short counts as presented. Tiles and character come to rest as they are switched off.</summary>
    void SnapChaseToFinal()
    {
        if (m_chaseTargetTile >= 0 && Feature.PeekPendingPresentationTile() == m_chaseTargetTile)
            Feature.ConsumePendingPresentation();
        (m_chaseRunning, m_chaseTargetTile) = (false, -1);
    }
}
