using System.Numerics;
using Core.Gameplay;
using Engine.Animation;

namespace Core.Boosters;

/// <summary>The wand in the scene, and its cast.</summary>
public sealed partial class FairyDustBooster
{
    static readonly int s_applyTrigger = Animator.HashOf("Apply");

    static SceneObject? Wand => BoosterManager.Instance != null ? BoosterManager.Instance.FairyDustWand : null;

    /// <summary>Switched off first, so that its entrance plays again.</summary>
    static void ShowWand()
    {
        HideWand();
        if (Wand != null) Wand.SetActive(true);
    }

    static void HideWand()
    {
        if (Wand != null) Wand.SetActive(false);
    }

    /// <summary>Hides the wand and restores the normal cannon, unless another booster has switched cannons meanwhile.</summary>
    static void PutWandAway(BallController? cannon)
    {
        HideWand();
        if (cannon != null && cannon.Variants != null && cannon.Variants.Current == CannonVariant.None)
            cannon.SetCannonVariant(CannonVariant.Normal);
    }

    /// <summary>Runs concurrently with the rest of the show.</summary>
    async Promise PlayIntroAsync(Show show)
    {
        if (m_introSeconds > 0 && Wand != null)
        {
            Wand.SetActive(true);
            var animator = Wand.GetBelow<Animator>(includeInactive: true);
            if (animator != null) animator.SetTrigger(s_applyTrigger);
            await Promise.Wait(m_introSeconds);
        }

        // After the show the wand may already be out for the next one.
        if (!show.IsOver) HideWand();
    }

    SceneObject? TrailOrigin()
    {
        if (Wand == null || m_trail.OriginName.Length == 0) return Wand;
        var origin = Wand.FindBelow(m_trail.OriginName);
        if (origin != null) return origin;
        Log.Warning($"[FairyDust] No '{m_trail.OriginName}' under the wand — the hit trails leave from its root.");
        return Wand;
    }

    /// <returns>Where the wand's tip is then; null without a wand.</returns>
    async Promise<Vector3?> WaitForCastAsync(Show show)
    {
        var origin = TrailOrigin();
        var events = FairyDustWandEvents.Attach(Wand);
        if (events != null) events.Arm(origin);
        PlayIntroAsync(show).Forget();
        m_castFeedback?.Play();
        await show.WaitUntil(() => events != null && events.CastLanded, m_castSeconds);
        if (!show.Holds || events == null || origin == null) return null;
        if (events.CastLanded) return events.LandedAt;
        Log.Warning($"[FairyDust] The wand never reported {FairyDustWandEvents.CastLandedFunction} within "
            + $"{m_castSeconds:0.##} s of Use — cast taken as landed on the fallback timer.");
        return FairyDustWandEvents.PointOf(origin);
    }
}
